/*
 * Runs policy sessions against a simulated phone whose server answers from a prepared list, one
 * answer per request. Sessions opened from the same reader share its services and therefore the
 * remembered acceptance, so a new session stands for a later start of the app. The order of the
 * answers must match the order of the requests, and waiting is done by advancing the simulated
 * clock.
 */
import { config } from "../../../../standin/testing/connected-phone";
import { createCore } from "../../../core/create";
import { createSimulatedPhone } from "../../../device/simulated/phone";
import { SignInUnreachableError } from "../../../services/sign-in/sign-in-unreachable";
import { testToken } from "../../../services/sign-in/testing/token";
import { bindPolicySession } from "./policy-binding";
import { type PolicyState } from "./policy-session";
import { TERMS_VERSION } from "./policy-text";

/**
 * The server's full record of an acceptance. Tests spread it and change one field, such as
 * `acceptedAt: null` for terms not accepted.
 */
const accepted = {
  version: TERMS_VERSION,
  acceptedAt: "2026-03-01T08:00:00Z",
  workflowMetrics: true,
  pilotFeedback: false,
};

/**
 * An Error makes the fetch itself fail, and a promise keeps the request waiting until it resolves.
 */
type Answer = Response | Error | Promise<Response>;

/** One phone, whose server gives the next of `answers` to each request. */
async function createReader(...answers: Answer[]) {
  const requests: Request[] = [];
  const simulated = createSimulatedPhone({
    fetch: async (address, init) => {
      requests.push(new Request(address, init));
      // A request beyond the prepared answers gets a 500, so it can't pass for an acceptance.
      const answer = answers.shift() ?? new Response(null, { status: 500 });
      if (answer instanceof Error) throw answer;
      return answer;
    },
  });
  const { services } = createCore(simulated.restart(), config, async () => undefined);
  // Held in an object and looked up at each call, so that a test can replace the token source
  // while sessions stay bound to it.
  const signIn = { accessToken: async (): Promise<string | null> => testToken({ sub: "driver" }) };
  const open = (subject: string | null = "driver") =>
    bindPolicySession(subject, TERMS_VERSION, { ...services, accessToken: () => signIn.accessToken() });
  return { simulated, requests, signIn, open };
}

test("an acceptance and a choice are sent in the language shown and confirmed by the server's record", async () => {
  const { open, requests } = await createReader(
    Response.json({ ...accepted, workflowMetrics: false, more: 1 }),
    Response.json(accepted),
  );
  const session = open();
  const changes: Partial<PolicyState>[] = [];
  session.subscribe(() => changes.push(session.getState()));
  // A session counts as busy before its first run.
  expect(session.getState().busy).toBe(true);
  const accepting = session.run("accept", "ar");
  // Asked for while the acceptance is still under way, this read sends nothing: the requests
  // checked below are the acceptance and the choice alone.
  await session.run("read", "ar");
  await accepting;
  expect(changes).toMatchObject([
    { busy: true, accepted: true, saved: true },
    { busy: false, accepted: true, saved: true },
  ]);
  await session.run({ purpose: "workflowMetrics", allowed: true }, "en");
  expect(session.getState()).toMatchObject({ accepted: true, workflowMetrics: true, saved: true });
  const sent = requests.map(async (request) => [request.method, request.url, await request.json()]);
  expect(await Promise.all(sent)).toEqual([
    [
      "POST",
      `${config.apiBaseUrl}/v1/me/policy/accept`,
      { version: TERMS_VERSION, language: "ar", accepted: true },
    ],
    [
      "PUT",
      `${config.apiBaseUrl}/v1/me/policy/choice`,
      { version: TERMS_VERSION, language: "en", purpose: "workflowMetrics", allowed: true },
    ],
  ]);
});

/** The error with which Android's fetch fails, which is no TypeError. */
const noNetwork = () => new Error("fetch failed: Unable to resolve host");

test("whoever accepted earlier goes on without a network, on a silent one, while sign-ins are refused or once his session has ended, but not after any answer that says less", async () => {
  const { simulated, signIn, open } = await createReader(
    Response.json(accepted),
    noNetwork(),
    noNetwork(),
    Response.json({}, { status: 503 }),
    Response.json({ version: TERMS_VERSION }),
    new Promise(() => undefined),
    Response.json({}, { status: 401 }),
    noNetwork(),
    Response.json({ ...accepted, acceptedAt: null }),
  );
  const first = open();
  await first.run("read", "ar", true);
  expect(first.getState()).toMatchObject({ accepted: true, saved: false });

  // Opens a new session each time, so that an acceptance can only come from the server or from
  // what an earlier session remembered.
  const read = async (allowCached = true, subject = "driver") => {
    const session = open(subject);
    const reading = session.run("read", "ar", allowCached);
    // As long as the request's timeout, so that even the request that is never answered ends and
    // the read can finish.
    await simulated.clock.advance(20_000);
    await reading;
    const { accepted: goesOn, problem } = session.getState();
    return goesOn && problem === null;
  };
  expect(await read()).toBe(true);
  expect(await read(false)).toBe(false);
  // The 503 and the record without an acceptance are answers, so the remembered acceptance doesn't
  // count.
  expect([await read(), await read()]).toEqual([false, false]);
  // The silent network and the 401 in turn; both leave the remembered acceptance in force.
  expect([await read(), await read()]).toEqual([true, true]);

  // From here the token fails before a request is made, so these two reads use up none of the
  // prepared answers.
  signIn.accessToken = () => Promise.reject(new SignInUnreachableError());
  expect(await read()).toBe(true);
  signIn.accessToken = async () => null;
  expect(await read()).toBe(true);
  signIn.accessToken = async () => testToken({ sub: "other" });
  // The cache key contains the subject, so the other user finds nothing remembered without a
  // network, and his own record then shows no acceptance.
  expect([await read(true, "other"), await read(true, "other")]).toEqual([false, false]);
});

test("whoever accepted earlier begins to work while a slow answer is awaited, which then counts", async () => {
  // A placeholder until the promise below puts its resolver here, which happens at once.
  let answerLate = (_answer: Response) => {};
  const late = new Promise<Response>((resolve) => (answerLate = resolve));
  const { simulated, open } = await createReader(Response.json(accepted), late);
  await open().run("read", "ar", true);

  const session = open();
  const reading = session.run("read", "ar", true);
  await simulated.clock.advance(2_000);
  expect(session.getState()).toMatchObject({ accepted: false, busy: true });
  // Together 3 seconds, the patience after which the remembered acceptance opens the gate, though
  // the request is still running.
  await simulated.clock.advance(1_000);
  expect(session.getState()).toMatchObject({ accepted: true, busy: true });
  // The late answer overrules the remembered acceptance and shuts the gate again.
  answerLate(Response.json({ ...accepted, acceptedAt: null }));
  await reading;
  expect(session.getState()).toMatchObject({ accepted: false, problem: null });
});

test("a record about other terms shuts the gate, also for later days without a network", async () => {
  const { open } = await createReader(
    Response.json(accepted),
    Response.json({ ...accepted, version: null }),
    noNetwork(),
  );
  const session = open();
  await session.run("read", "ar", true);
  await session.run("read", "ar", true);
  // The choices of the record are still shown, although its version no longer fits.
  expect(session.getState()).toMatchObject({ accepted: false, problem: "changed", workflowMetrics: true });
  await session.run("read", "ar", true);
  // The second read also made the phone forget the acceptance, so the failed third one has nothing
  // to fall back on.
  expect(session.getState()).toMatchObject({ accepted: false, problem: "error" });
});

test("nothing goes out in another user's name", async () => {
  const { open, requests } = await createReader();
  // The token belongs to "driver", so it fits neither of these subjects.
  for (const subject of ["other", null]) {
    const session = open(subject);
    await session.run("accept", "en");
    expect(session.getState()).toMatchObject({ accepted: false, problem: "error", busy: false });
  }
  // A failed request could leave the same state as above; only the empty list shows that nothing
  // was sent.
  expect(requests).toEqual([]);
});
