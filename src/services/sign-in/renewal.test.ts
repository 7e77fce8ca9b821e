/*
 * Checks how `createRenewal` hands out, renews and gives up tokens, on a simulated phone whose
 * clock the tests move by hand. `signedIn` stores a token set, wires the renewal to the phone's
 * store, clock and network, and records requests and events, while `answerWith` swaps what the
 * sign-in service says next. A test then asks for a token, moves the time or the network, and
 * compares what the caller got with the store, the requests and the events. Two groups deal with
 * silence from the service and with a sign-out in the middle of an exchange.
 */
import { people } from "../../../standin/people";
import { createWholeApp } from "../../core/testing/whole-app";
import { createSimulatedPhone } from "../../device/simulated/phone";
import { createRenewal, type RenewalEvent } from "./renewal";
import { createSecure, type TokenSet } from "./secure";
import { SignInUnreachableError } from "./sign-in-unreachable";
import { testToken } from "./testing/token";

/** A signed-in phone and a sign-in service whose next answers are given by the test. */
async function signedIn(options: { left?: number; refreshToken?: string | null } = {}) {
  const requests: { address: string; body: string }[] = [];
  // `renewed` is declared further down, which works because this runs only when a request arrives.
  let answer: () => Response | Promise<Response> = () => renewed();
  const phone = createSimulatedPhone({
    fetch: async (address, init) => {
      requests.push({ address: String(address), body: String(init?.body) });
      return answer();
    },
  });
  const { clock } = phone;
  // Numbers the tokens, so that two made within the same second still differ and `not.toBe` can
  // tell them apart.
  let issued = 0;
  const accessToken = (seconds: number, claims = {}) => {
    const now = Math.floor(clock.now() / 1000);
    return testToken({ sub: "driver-1", iat: now, exp: now + seconds, nr: (issued += 1), ...claims });
  };
  const renewed = (body = {}) => Response.json({ access_token: accessToken(3600), ...body });

  const device = phone.restart();
  const secure = createSecure(device.secureStore);
  // With 30 s left by default, the token is already within the 60 s margin, so the first ask sends
  // a request. A `refreshToken` of null is a case of its own, hence the check for undefined
  // instead of `??`.
  const tokens: TokenSet = {
    accessToken: accessToken(options.left ?? 30),
    idToken: "id",
    refreshToken: options.refreshToken === undefined ? "refresh 1" : options.refreshToken,
  };
  await secure.writeTokens(tokens);
  const renewal = createRenewal({
    read: secure.readTokens,
    write: secure.writeTokens,
    // Both addresses must pass `isSecureAddress`; otherwise the exchange would count as
    // unreachable without sending anything.
    endpoints: async () => ({ token: "https://login/token", revocation: "https://login/revoke" }),
    clientId: "field app",
    clock,
    network: device.network,
    fetchImpl: device.fetch,
  });
  const events: RenewalEvent[] = [];
  // Subscribed before the recording listener, so each event that a test sees has also got past a
  // listener that throws.
  renewal.subscribe(() => {
    throw new Error("a broken listener");
  });
  renewal.subscribe((event) => void events.push(event));
  return {
    phone,
    clock,
    secure,
    renewal,
    tokens,
    events,
    requests,
    accessToken,
    renewed,
    answerWith: (next: typeof answer) => void (answer = next),
  };
}

/**
 * The renewal counts only changes that end online. Such a change also lifts the wait after a
 * failed request.
 */
function reconnect({ phone }: World): void {
  phone.setOnline(false);
  phone.setOnline(true);
}

/**
 * Returns a function that builds a new `Response` for each request, since a body can be read only
 * once.
 */
const refusal =
  (error: string, status = 400) =>
  () =>
    Response.json({ error }, { status });
const refused = refusal("invalid_grant");

test("a token is renewed in its last minute, once for all who ask", async () => {
  // 61 s is more than the margin of 60 s, so the stored token is good. One second later no more
  // than 60 s are left, and the same ask renews.
  const { renewal, tokens, requests, clock, events, secure } = await signedIn({ left: 61 });
  expect(await renewal.accessToken()).toBe(tokens.accessToken);
  expect(requests).toEqual([]);
  await clock.advance(1_000);
  // The callers find the exchange of the same refresh token in flight and wait for its outcome, so
  // one request serves all ten.
  const given = await Promise.all(Array.from({ length: 10 }, () => renewal.accessToken()));
  const stored = await secure.readTokens();
  expect(new Set(given)).toEqual(new Set([stored?.accessToken]));
  expect(stored).toMatchObject({ idToken: "id", refreshToken: "refresh 1" });
  expect(stored?.accessToken).not.toBe(tokens.accessToken);
  expect(events).toEqual([{ type: "renewed", tokens: stored }]);
  expect(requests).toEqual([
    {
      address: "https://login/token",
      body: "grant_type=refresh_token&client_id=field%20app&refresh_token=refresh%201",
    },
  ]);
});

test("a token that the server turned away is renewed at most every 30 s, also after the clock was set back", async () => {
  const { renewal, requests, clock } = await signedIn();
  const first = await renewal.accessToken();
  await clock.advance(10_000);
  // Only 10 s have passed since the renewal, less than the 30 s in `RENEW_AGAIN_AFTER_MS`, so the
  // wish for a new token is ignored. At 40 s it is granted.
  expect(await renewal.accessToken({ renew: true })).toBe(first);
  await clock.advance(30_000);
  expect(await renewal.accessToken({ renew: true })).not.toBe(first);
  expect(requests).toHaveLength(2);
  // Now the last renewal lies almost an hour in the future. The negative time since then doesn't
  // count as recent; otherwise renewals would be blocked until the clock had caught up.
  clock.setBy(-3_600_000);
  await renewal.accessToken({ renew: true });
  expect(requests).toHaveLength(3);
});

test("a refused refresh token ends the sign-in when the access token runs out, and says so once", async () => {
  const { renewal, answerWith, secure, tokens, events, clock, requests } = await signedIn();
  answerWith(refused);
  expect(await renewal.accessToken()).toBe(tokens.accessToken);
  // Storing null in place of the refused refresh token is what keeps later asks from sending it
  // again, so one request is all there is at the end.
  expect(await secure.readTokens()).toEqual({ ...tokens, refreshToken: null });
  await clock.advance(29_000);
  expect(events).toEqual([]);
  // Nobody asks at this moment: the timer set when the refusal came fires at 30 s and announces
  // the end. The two asks below find the same ended token and stay silent.
  await clock.advance(1_000);
  expect(events).toEqual([{ type: "ended" }]);
  expect([await renewal.accessToken(), await renewal.accessToken()]).toEqual([null, null]);
  expect(events).toHaveLength(1);
  expect(requests).toHaveLength(1);
});

// Unlike in the test above, the caller says that the server turned the token away, so the sign-in
// ends at once although 3000 s are left. In the last case the refresh token is already null, which
// counts as refused without a request.
test.each([
  ["refused", "refresh 1", refused],
  ["refused in the words of other services", "refresh 1", refusal("invalid_request")],
  ["refused before the app's last start", null, refused],
])("whoever asks for a renewal that is %s gets nothing", async (_when, refreshToken, answer) => {
  const { renewal, answerWith, events } = await signedIn({ left: 3000, refreshToken });
  answerWith(answer);
  expect(await renewal.accessToken({ renew: true })).toBeNull();
  expect(events).toEqual([{ type: "ended" }]);
});

type World = Awaited<ReturnType<typeof signedIn>>;
/**
 * Answers that say nothing about the refresh token. A 400 or 401 needs an `error` text that isn't
 * a refusal of the app itself, and a success needs a token with an `exp` and the old `sub`.
 * Anything else must come out as "unreachable", or a passing fault would sign the driver out.
 */
const unusable: [string, (world: World) => Response | Promise<Response>][] = [
  ["no network", () => Promise.reject(new TypeError("Network request failed"))],
  ["silence", () => new Promise(() => undefined)],
  ["a page instead of an answer", () => new Response("<html>", { status: 400 })],
  ["a refusal without a reason", () => Response.json({ message: "no" }, { status: 401 })],
  ["a failure of the service", refusal("server_error", 500)],
  ["an app that is switched off at the service", refusal("invalid_client", 401)],
  ["an app that may not renew", refusal("unauthorized_client")],
  [
    "another user's token",
    ({ renewed, accessToken }) => renewed({ access_token: accessToken(99, { sub: "x" }) }),
  ],
  ["a token without an end", ({ renewed }) => renewed({ access_token: testToken({ sub: "driver-1" }) })],
  ["no token", ({ renewed }) => renewed({ access_token: "" })],
];

test.each(unusable)("%s leaves the sign-in as it is", async (_name, answer) => {
  const world = await signedIn();
  const { renewal, clock, tokens, secure, events } = world;
  world.answerWith(() => answer(world));
  const results: unknown[] = [];
  const note = (result: unknown) => results.push(result);
  const ask = () => void renewal.accessToken().then(note, note);
  ask();
  // Long enough for the time limit to end the silent request. The caller then gets the old token,
  // which still has 20 s left.
  await clock.advance(10_000);
  expect(results).toEqual([tokens.accessToken]);
  await clock.advance(20_000);
  // The token's 30 s are over and the wait since the last failure has passed, so this asks the
  // service again. With no live token to fall back on, the caller gets an error instead of null,
  // which would mean signed out.
  ask();
  await clock.advance(10_000);
  expect(results[1]).toBeInstanceOf(SignInUnreachableError);
  expect(await secure.readTokens()).toEqual(tokens);
  expect(events).toEqual([]);
});

test.each([
  ["uploads wait 20 s", "uploadToken", 3],
  ["who presses a button asks at once, but a nervous thumb does so every 3 s at most", "accessToken", 20],
] as const)(
  "while the service can't be reached, %s; once the network is back, it is asked again",
  async (_what, source, asked) => {
    const { renewal, requests, clock, phone, answerWith, renewed } = await signedIn({ left: 0 });
    const unreachable = () => Promise.reject(new TypeError("Network request failed"));
    const ask = () => renewal[source]().catch(() => null);
    answerWith(unreachable);
    // One ask per second from 0 to 59. Uploads get through at 0, 20 and 40, which makes 3
    // requests; a button press at 0, 3, 6 and so on up to 57, which makes 20.
    for (let second = 0; second < 60; second += 1) {
      expect(await ask()).toBeNull();
      await clock.advance(1_000);
    }
    expect(requests).toHaveLength(asked);
    // At 60 s both waits have just run out, so this ask fails anew and starts another. Without it,
    // the last ask would succeed through the passing of time and prove nothing about the network
    // change.
    await ask();
    phone.setOnline(false);
    phone.setOnline(true);
    answerWith(renewed);
    expect(await ask()).not.toBeNull();
  },
);

describe("a renewal that gets no answer", () => {
  /** When the requests leave, in seconds, and when the caller hears of their failure. */
  async function askInSilence(world: World) {
    const { renewal, clock, answerWith } = world;
    const sentAt: number[] = [];
    const heardAt: number[] = [];
    const seconds = () => clock.elapsed() / 1000;
    answerWith(() => {
      sentAt.push(seconds());
      return new Promise(() => undefined);
    });
    const ask = () => void renewal.uploadToken().catch(() => heardAt.push(seconds()));
    ask();
    // Stops halfway through the 10 s limit, so that what a test does next happens while the first
    // request is still open.
    await clock.advance(5_000);
    return { ask, sentAt, heardAt };
  }

  // A change at 5 s lets the exchange go on when the first try fails at 10 s, up to `MAX_TRIES`.
  // After a sign-out the epoch differs, so the first failure is also the last.
  test.each<[string, number[], (world: World) => void]>([
    ["once while the network stays as it is", [0], () => {}],
    ["three times after a change, one after the other", [0, 10, 20], reconnect],
    ["no more after a sign-out", [0], (world) => [reconnect(world), world.renewal.reset()]],
  ])("is sent %s", async (_case, times, happen) => {
    const world = await signedIn({ left: 0 });
    const { sentAt, heardAt } = await askInSilence(world);
    happen(world);
    await world.clock.advance(60_000);
    // The caller hears once, 10 s after the last request left: at 30 s in the case with three
    // tries.
    expect([sentAt, heardAt]).toEqual([times, [times.at(-1)! + 10]]);
  });

  test("keeps nobody from asking again when the network has changed since", async () => {
    const world = await signedIn({ left: 0 });
    const { ask, sentAt, heardAt } = await askInSilence(world);
    reconnect(world);
    await world.clock.advance(20_000);
    // This change, at 25 s, falls into the third try, sent at 20 s. Its failure at 30 s therefore
    // says nothing about the present network and starts no wait, so the next ask goes out at once.
    reconnect(world);
    await world.clock.advance(5_000);
    expect(heardAt).toEqual([30]);
    ask();
    await world.clock.settle();
    expect(sentAt).toEqual([0, 10, 20, 30]);
  });

  test("in a dead zone holds up a driver's step for at most 10 s after it", async () => {
    const { startApp, signIn, clock, phone, platform } = createWholeApp();
    const app = startApp();
    const imran = people.find(({ nameEn }) => nameEn === "Imran Khan")!;
    await signIn(app, imran);
    const { enqueue, newId } = app.driver.driverRuntime(imran.sub);
    app.driver.retainDriverRuntime();
    await clock.advance(55 * 60_000);
    phone.setDeadZone(true);
    await clock.advance(10 * 60_000);
    const [trip] = platform.data.tripsOn(imran.employeeCode!, "2026-03-02");
    const ids = { clientId: newId(), tripId: trip!.id, stopId: trip!.stops[0]!.id };
    const place = { lat: null, lng: null, accuracyM: null };
    const occurredAt = new Date(clock.now()).toISOString();
    const body = { type: "stop.arrived" as const, ...ids, ...place, occurredAt };
    await enqueue({ events: [{ body, holdUntil: null }] });
    // The app tries every half minute, and has just begun to.
    await clock.advance(20 * 60_000 + 2_000);
    phone.setDeadZone(false);
    await clock.advance(10_000);
    // The many tries in the dead zone must also leave no more than one event behind.
    expect(platform.data.events.size).toBe(1);
  });
});

test("what the answer leaves out stays as it was", async () => {
  const { renewal, answerWith, renewed, secure } = await signedIn();
  // An empty text counts as left out, so the old `idToken` stays, while the new refresh token
  // replaces the old one.
  answerWith(() => renewed({ id_token: "", refresh_token: "refresh 2" }));
  await renewal.accessToken();
  expect(await secure.readTokens()).toMatchObject({ idToken: "id", refreshToken: "refresh 2" });
});

test("time left is measured on the service's clock once it is known", async () => {
  const { renewal, answerWith, requests, clock, accessToken } = await signedIn();
  const behind = Math.floor(clock.now() / 1000) - 300;
  // The phone is 300 s ahead of the service. By its own clock this token would last 10 s, but
  // `iat` reveals the difference, so it lasts 310 s. After 240 s there are 70 s left, still
  // outside the margin.
  answerWith(() => Response.json({ access_token: accessToken(0, { iat: behind, exp: behind + 310 }) }));
  const token = await renewal.accessToken();
  await clock.advance(240_000);
  expect(await renewal.accessToken()).toBe(token);
  expect(requests).toHaveLength(1);
});

test("a new token that lay waiting while the phone slept is judged by its age", async () => {
  const { renewal, answerWith, renewed, requests, clock } = await signedIn();
  answerWith(() => {
    const answer = renewed();
    // The answer now seems to have taken 8 hours, so its `iat` must not set the clock. Otherwise a
    // token that ran out 7 hours ago would pass for new.
    clock.setBy(8 * 3_600_000);
    return answer;
  });
  const old = await renewal.accessToken();
  answerWith(renewed);
  // The renewal was a moment ago, so `renew` alone has no effect here. The request is sent because
  // the token has run out.
  expect(await renewal.accessToken({ renew: true })).not.toBe(old);
  expect(requests).toHaveLength(2);
});

describe("a sign-out during a renewal", () => {
  // `reset` comes first so that an exchange under way loses its say before the tokens go, and
  // again afterwards for one that began in between.
  const signOut = async ({ renewal, secure }: World) => {
    renewal.reset();
    await secure.clearTokens();
    renewal.reset();
  };

  test.each(["renewed", "refused"])("holds at whatever moment it comes: %s", async (answer) => {
    let announcedFirst = false;
    // Signs out one microtask later in each round, with a new world, until the event comes before
    // the sign-out. This covers the steps of the exchange in between.
    for (let turns = 0; !announcedFirst; turns += 1) {
      const world = await signedIn();
      if (answer === "refused") world.answerWith(refused);
      const { renewal, secure, events } = world;
      const asked = renewal.accessToken({ renew: true }).catch(() => null);
      for (let turn = 0; turn < turns; turn += 1) await Promise.resolve();
      announcedFirst = events.length > 0;
      await signOut(world);
      await asked;
      const left = { turns, tokens: await secure.readTokens(), announced: events.length > 0 };
      // No tokens may come back, and no event may follow the sign-out. `turns` is compared only so
      // that a failure shows the moment.
      expect(left).toEqual({ turns, tokens: null, announced: announcedFirst });
      // Ends the loop with a failure if the event never comes.
      expect(turns).toBeLessThan(200);
    }
  });

  test("leaves the next driver's tokens alone", async () => {
    const world = await signedIn();
    const { renewal, secure, answerWith, renewed, accessToken, events } = world;
    const next = {
      accessToken: accessToken(3600, { sub: "driver-2" }),
      idToken: null,
      refreshToken: "other",
    };
    // The whole change of driver happens while the first driver's request is open, so its answer
    // belongs to an older epoch. It is neither stored nor announced, and the caller gets the token
    // that is stored by then.
    answerWith(async () => {
      await signOut(world);
      await secure.writeTokens(next);
      renewal.reset(next);
      return renewed();
    });
    expect(await renewal.accessToken()).toBe(next.accessToken);
    expect(await secure.readTokens()).toEqual(next);
    expect(events).toEqual([]);
  });
});

test("revoking names the token and never fails", async () => {
  const { renewal, requests, answerWith } = await signedIn();
  answerWith(() => Promise.reject(new TypeError("Network request failed")));
  await renewal.revoke("refresh 1");
  expect(requests).toEqual([
    { address: "https://login/revoke", body: "token=refresh%201&client_id=field%20app" },
  ]);
});
