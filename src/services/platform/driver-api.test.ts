/*
 * Checks how the driver's client sends its requests and how strictly it reads the answers, against
 * a scripted server, scripted tokens and a virtual clock. An exchange ends in a parsed answer or
 * in an error, whose outcome says whether the work should be tried again, held or given up. The
 * cases go from tokens, server time and time limits to words unknown to this build, and then to
 * receipts that don't match what was sent. A receipt has to be exact because it tells which stored
 * records have arrived.
 */
import { type DriverDutyBatch } from "@tarvo/domain/delivery/duty";
import { TripEventSchema } from "@tarvo/domain/delivery/events";
import { id, stop, trip } from "@tarvo/domain/delivery/testing/trip";
import { type TripDetail } from "@tarvo/domain/delivery/trips";
import { createVirtualClock } from "../../device/simulated/virtual-clock";
import { createDriverApi, DutyHeldError, NoticeAckMismatch } from "./driver-api";
import { DriverApiError } from "./outcomes";
import { parseAnswer } from "./read-answer";
import { TripsAnswerSchema } from "./trips-answer";

/**
 * Both ids contain letters, so the same id in capitals is a different string, as some answers
 * below need.
 */
const ID = "0b9f7c1e-3a52-4c8e-9d57-2f6a1b3c4d5e";
const OTHER = "7d1e2f3a-4b5c-4d6e-8f70-8192a3b4c5d6";
/**
 * The virtual clock of each `createClient` starts here, so the offsets expected below are the
 * `Date` header minus this moment.
 */
const AT = "2026-03-02T05:00:00.000Z";

type Exchange = (request: Request) => Response | Promise<Response>;
/**
 * `Response` labels a string as plain text, so these answers must be read as JSON without a header
 * that says so.
 */
const json = (body: unknown, status = 200, headers: Record<string, string> = {}) =>
  new Response(JSON.stringify(body), { status, headers });

/** A client whose requests are answered in turn; the last answer stays. */
function createClient(answers: Exchange[], tokens: (string | null)[] = ["one", "two"]) {
  const clock = createVirtualClock(Date.parse(AT));
  const requests: Request[] = [];
  const asked: unknown[] = [];
  const offsets: number[] = [];
  const api = createDriverApi({
    baseUrl: "https://api.test",
    clock,
    // `push` returns the new length, so the first call gets `tokens[0]`. A call beyond the end of
    // the list gets null, which means signed out.
    getToken: async (...ask) => tokens[asked.push(ask) - 1] ?? null,
    fetchImpl: async (address, init) => {
      const request = new Request(address, init);
      // With two answers, requests one, two and three get the first, the second and the second
      // again.
      const answer = answers[Math.min(requests.push(request), answers.length) - 1]!(request);
      // Stands for what a real `fetch` does on an abort. Without it a request to a silent server
      // would never end, and the time limits could not be seen.
      const aborted = new Promise<never>((_resolve, reject) =>
        request.signal.addEventListener("abort", () => reject(new TypeError("Aborted"))),
      );
      return Promise.race([answer, aborted]);
    },
    onServerOffset: (offset) => offsets.push(offset),
  });
  return { api, clock, requests, asked, offsets };
}

/**
 * It never settles, so only the abort of its request's signal can end the exchange.
 */
const silence: Exchange = () => new Promise<Response>(() => undefined);
/**
 * Gives kind, status and message of a failure. A success must not slip through: it leaves `error`
 * null and throws "It did not fail". An error of another class is thrown on as it is, so that a
 * bug doesn't pass for an expected outcome.
 */
const failureOf = async (work: Promise<unknown>) => {
  const error: unknown = await work.then(
    () => null,
    (reason: unknown) => reason,
  );
  if (!(error instanceof DriverApiError)) throw error ?? new Error("It did not fail");
  return [error.outcome.kind, error.status, error.message];
};

test("a request carries the token and its record, and tells the server's time", async () => {
  // The id comes back in capitals and must still count as the photo's. The header is two minutes
  // ahead of the clock, hence the offset of 120,000 ms.
  const answer = json({ clientId: ID.toUpperCase(), confirmedAt: AT }, 200, {
    Date: "Mon, 02 Mar 2026 05:02:00 GMT",
  });
  const { api, requests, offsets } = createClient([() => answer], ["dev:driver"]);
  await api.photoComplete(ID);
  const [request] = requests;
  expect(request?.url).toBe(`https://api.test/v1/me/photos/${ID}/complete`);
  expect([request?.method, request?.headers.get("Content-Type")]).toEqual(["POST", null]);
  expect(request?.headers.get("Authorization")).toBe("Bearer dev:driver@delivery");
  expect(offsets).toEqual([120_000]);
});

test("the server's time is taken from failures too, but not from a cached answer", async () => {
  // This name hides the global `Date` within the test, so that `{ Date }` can serve as the header.
  // The time is one minute behind the clock, hence -60,000.
  const Date = "Mon, 02 Mar 2026 04:59:00 GMT";
  // The `Age` header marks the second answer as four seconds old in some cache, so its date must
  // add no second offset.
  const { api, offsets } = createClient(
    [() => json(null, 500, { Date }), () => json(null, 200, { Date, Age: "4" })],
    ["a", "a"],
  );
  await expect(api.testDriver("a")).rejects.toThrow("HTTP 500 for /v1/me");
  expect(await api.testDriver("a")).toBe(false);
  expect(offsets).toEqual([-60_000]);
});

test("an answer that lay waiting while the phone slept does not tell the time", async () => {
  const { api, clock, offsets } = createClient([
    () => {
      // The clock jumps eight hours between request and answer. The date in the answer fits the
      // time of sending, so taken as the present it would put the server almost eight hours behind
      // the phone.
      clock.setBy(8 * 3_600_000);
      return json(null, 200, { Date: "Mon, 02 Mar 2026 05:00:01 GMT" });
    },
  ]);
  expect(await api.testDriver("a")).toBe(false);
  expect(offsets).toEqual([]);
});

test.each([
  { name: "is sent again with a renewed token", tokens: ["old", "new"], sent: 2, failure: null },
  {
    name: "is not sent again with the same token",
    tokens: ["old", "old"],
    sent: 1,
    failure: ["hold", 401, "HTTP 401 for /v1/me"],
  },
  {
    name: "ends without a new token",
    tokens: ["old", null],
    sent: 1,
    failure: ["hold", null, "Not signed in"],
  },
])("a request answered 401 $name", async ({ tokens, sent, failure }) => {
  const { api, requests, asked } = createClient([() => json(null, 401), () => json({})], tokens);
  const result = api.testDriver("a");
  if (failure) expect(await failureOf(result)).toEqual(failure);
  else expect(await result).toBe(false);
  expect(requests).toHaveLength(sent);
  // In all three cases the source is asked twice, first plainly and then for a renewal. What
  // differs is whether the renewed token is worth a second request.
  expect(asked).toEqual([[], [{ renew: true }]]);
});

test("each try has 15 seconds, and the caller may give up earlier", async () => {
  // The 401 comes at once and takes no virtual time, so the second try begins at zero and its
  // signal must abort at 15,000 ms, not a millisecond earlier.
  const { api, clock, requests } = createClient([() => json(null, 401), silence]);
  const slow = failureOf(api.testDriver("a"));
  await clock.advance(14_999);
  expect(requests[1]?.signal.aborted).toBe(false);
  await clock.advance(1);
  expect(requests[1]?.signal.aborted).toBe(true);
  expect((await slow).slice(0, 2)).toEqual(["retry", null]);

  const caller = new AbortController();
  const duty = createClient([silence], ["one", "one"]);
  const upload = failureOf(duty.api.postDuty(batch, caller.signal));
  // Lets the request reach the server before the caller gives up. Otherwise the abort would come
  // before there was anything to cut off.
  await duty.clock.settle();
  caller.abort();
  expect((await upload).slice(0, 2)).toEqual(["retry", null]);
  // The signal is aborted before this call begins. It must fail without sending, which is why the
  // count below stays at one.
  expect(await failureOf(duty.api.postDuty(batch, caller.signal))).toEqual([
    "retry",
    null,
    "Upload timed out",
  ]);
  expect(duty.requests).toHaveLength(1);
});

test("an answer cut off half way and a failing token source are no answer", async () => {
  // The status has arrived, so the failure carries 200, but the outcome is still a retry because
  // half a day's trips can't be used.
  const cut = createClient([() => new Response('{"date":"2026-03-02","tri')]);
  expect(await failureOf(cut.api.trips("2026-03-02"))).toEqual(["retry", 200, "Unreadable trips answer"]);
  // The token source fails before anything is sent, so there is no status, and the source's own
  // message is kept.
  const locked = createDriverApi({
    baseUrl: "",
    clock: createVirtualClock(),
    getToken: async () => {
      throw new Error("The store is locked");
    },
    fetchImpl: fetch,
  });
  expect(await failureOf(locked.trips("2026-03-02"))).toEqual(["retry", null, "The store is locked"]);
});

describe("a word that came after this build", () => {
  const contact = { id: id(50), name: "سالم", role: "guard", mobile: null, canSign: true } as const;
  const earlier = {
    stopId: id(9),
    date: "2026-03-01",
    status: "failed",
    failureReason: null,
    tripCancelled: false,
  } as const;
  // The receiver is also in the contacts, so a changed role turns up in both places.
  const planned = trip({
    loadingGate: "ready",
    stops: [stop(1, { receiver: contact, contacts: [contact], replannedFrom: earlier })],
  });
  // The unknown word is put into the JSON text, since the types would not allow it in a trip.
  // `replaceAll` changes each place where the known text occurs.
  const load = (trips: TripDetail[], ...newer: [string, string]) => {
    const answer = JSON.stringify({ date: "2026-03-02", trips, dispatchPhone: null }).replaceAll(...newer);
    return createClient([() => new Response(answer)]).api.trips("2026-03-02");
  };

  test.each([
    ["a contact's role", '"guard"', '"site_guard"', { receiver: { ...contact, role: "other" } }],
    ["a class of trucks", '"truck_6m"', '"truck_9m"', {}],
    ["a proof item", '"items":{', '"items":{"seal":"done",', {}],
    ["a state of proof", '"loading":"missing"', '"loading":"disputed"', {}],
    ["the state of an earlier stop", '"status":"failed"', '"status":"returned"', {}],
  ])("leaves the day whole where it is %s", async (_where, known, unknown, seen) => {
    const { trips } = await load([planned], known, unknown);
    // A word that only informs may be lost or replaced, such as "site_guard" read as "other", but
    // the trip, its stop and the evidence must come through.
    expect(trips).toMatchObject([
      { id: planned.id, stops: [{ id: id(1), evidence: planned.stops[0]?.evidence, ...seen }] },
    ]);
  });

  test("keeps the truck from leaving where it is what the departure waits for", async () => {
    const { trips } = await load([planned], '"ready"', '"weighing"');
    // The unknown gate is read as the state that makes the truck wait. Taking it for "ready" would
    // let the truck go without its loader's word.
    expect(trips).toMatchObject([{ loadingGate: "awaiting_loader" }]);
  });

  test("costs the day where it is a stop's state, without which tracking would end", async () => {
    // Here no other word may stand in, so the whole answer is refused and can be asked for again.
    const failure = await failureOf(load([planned], '"pending"', '"on_hold"'));
    expect(failure).toEqual(["retry", 200, "Unreadable trips answer"]);
  });
});

test("null in a field that may be absent or for an empty list costs no day and holds no truck back", async () => {
  const stops = [{ ...stop(1), contacts: null, invoiceNumbers: null }];
  const odd = { loadingGate: null, loadingCheck: null, loadingTiming: null, stops };
  const answer = { date: "2026-03-02", dispatchPhone: null, dutyEnded: null, dispatchDutyRequired: null };
  const { api } = createClient([() => Response.json({ ...answer, trips: [{ ...trip(), ...odd }] })]);
  // `toEqual` takes undefined for absent but not null, so each null must be gone. The stop must
  // have its lists as in the plain `trip()`.
  expect(await api.trips("2026-03-02")).toEqual({
    date: "2026-03-02",
    dispatchPhone: null,
    trips: [trip()],
  });
});

test.each([
  [["trips"], { trips: null }],
  [["trips", 1], { trips: [trip(), { ...trip(), stops: null }] }],
])(
  "a day of null passes for no empty one, which would end the position sharing, and %j is named: %j",
  async (path, odd) => {
    const answer = { date: "2026-03-02", dispatchPhone: null, ...odd };
    const { api } = createClient([() => json(answer)]);
    expect(await failureOf(api.trips("2026-03-02"))).toEqual(["retry", 200, "Unreadable trips answer"]);
    // The client's error only says that the answer is unreadable, so the parser is called directly
    // to see the place. For a trip without stops the path ends at the trip's index, 1 for the
    // second.
    expect(() => parseAnswer(TripsAnswerSchema, answer)).toThrow(
      expect.objectContaining({ issues: [expect.objectContaining({ path })] }),
    );
  },
);

/**
 * Two records, so that a receipt can name one and forget the other.
 */
const batch: DriverDutyBatch = {
  dutyId: ID,
  startedAt: AT,
  transitions: [
    { clientId: ID, recordedAt: AT, kind: "start", tripId: null },
    { clientId: OTHER, recordedAt: AT, kind: "end", tripId: null },
  ],
  positions: [],
};
const positions = {
  tripId: ID,
  positions: [ID, OTHER].map((clientId) => ({
    clientId,
    recordedAt: AT,
    lat: 24,
    lng: 46,
    accuracyMeters: 5,
  })),
};
const photo = {
  clientId: ID,
  stopId: OTHER,
  stage: "delivery",
  bytes: 9,
  capturedAt: null,
  lat: null,
  lng: null,
  accuracyM: null,
} as const;
/**
 * The clientId is in capitals on purpose: rows below use it both as a good answer and as the base
 * of a wrong one.
 */
const photoUpload = {
  clientId: ID.toUpperCase(),
  key: "k",
  url: "https://storage.test/k",
  contentType: "image/jpeg",
  expiresInSeconds: 60,
  confirmed: true,
};
const arrival = TripEventSchema.parse({
  type: "stop.arrived",
  clientId: ID,
  occurredAt: AT,
  tripId: ID,
  stopId: OTHER,
});
type Api = ReturnType<typeof createDriverApi>;

// Null in the last column means that the answer must be accepted. Positions may be confirmed in
// part, but each id only once, and a discarded one must be among the accepted. A duty receipt must
// account for each record of the batch and for no other: with only ID held, OTHER is forgotten and
// the receipt is refused. All failures here are retries, so the work isn't taken for delivered.
test.each<[string, (api: Api) => Promise<unknown>, unknown, (string | number | null)[] | null]>([
  [
    "the other availability",
    (api) => api.setAvailability("2026-03-02", true),
    { date: "2026-03-02", available: false },
    ["retry", null, "Missing availability confirmation"],
  ],
  [
    "a position accepted twice",
    (api) => api.postPositions(positions),
    { accepted: [ID, ID], discarded: [] },
    ["retry", 200, "Unreadable trip position answer"],
  ],
  [
    "a discarded position that was not accepted",
    (api) => api.postPositions(positions),
    { accepted: [ID], discarded: [OTHER] },
    ["retry", 200, "Unreadable trip position answer"],
  ],
  ["some of the positions", (api) => api.postPositions(positions), { accepted: [ID], discarded: [ID] }, null],
  [
    "word of another step",
    (api) => api.postEvent(arrival),
    { clientId: OTHER, applied: true },
    ["retry", 200, "Unreadable event answer"],
  ],
  [
    "a photo of another id",
    (api) => api.photoComplete(ID),
    { clientId: OTHER, confirmedAt: AT },
    ["retry", 200, "Unreadable confirm answer"],
  ],
  [
    "word of another photo",
    (api) => api.photoUploadUrl(photo),
    { ...photoUpload, clientId: OTHER },
    ["retry", 200, "Unreadable upload answer"],
  ],
  ["the photo's id in capitals", (api) => api.photoUploadUrl(photo), photoUpload, null],
  [
    "null for no discarded position",
    (api) => api.postPositions(positions),
    { accepted: [ID, OTHER], discarded: null },
    null,
  ],
  ["a duty receipt for all", (api) => api.postDuty(batch), { accepted: [ID, OTHER] }, null],
  [
    "a duty receipt with null for what is absent",
    (api) => api.postDuty(batch),
    {
      accepted: [ID, OTHER],
      recorded: null,
      retired: null,
      held: null,
      stored: null,
      discarded: null,
      deferred: null,
      dropped: null,
      serverTripId: null,
    },
    null,
  ],
  [
    "a duty receipt that forgets a held record",
    (api) => api.postDuty(batch),
    { accepted: [], recorded: [], retired: [], held: [ID] },
    ["retry", 200, "Unmatched duty answer"],
  ],
  [
    "a duty receipt for a strange id",
    (api) => api.postDuty(batch),
    { accepted: ["5c1e2f3a-4b5c-4d6e-8f70-8192a3b4c5d6"] },
    ["retry", 200, "Unmatched duty answer"],
  ],
])("an answer with %s", async (_name, ask, answer, failure) => {
  const { api } = createClient([() => json(answer)]);
  // Without an expected failure the call is simply awaited, and a refusal would fail the test by
  // its own error.
  if (failure) expect(await failureOf(ask(api))).toEqual(failure);
  else await ask(api);
});

test("a notice choice confirmed under another id is told apart", async () => {
  const choice = {
    clientId: ID,
    noticeVersion: "driver-duty-2026-12-05-v4",
    locale: "ur",
    choice: "read",
    occurredAt: AT,
  } as const;
  // Each call has its own client, so the answer to one id can't serve the other.
  const post = (clientId: string) => createClient([() => json({ clientId })]).api.postNoticeChoice(choice);
  await post(ID.toUpperCase());
  await expect(post(OTHER)).rejects.toThrow(NoticeAckMismatch);
});

test("a duty batch held as a whole comes back with its receipt", async () => {
  // Wraps a receipt as the details of a 409, the way the server refuses a batch without losing
  // track of its records.
  const refuse = (details: unknown) => {
    const error = { code: "duty_batch_held", message: "Later", details };
    return createClient([() => json({ error }, 409)]).api.postDuty(batch);
  };
  const receipt = { accepted: [], recorded: [], retired: [], held: [ID, OTHER] };
  const held = await refuse(receipt).catch((error: unknown) => error);
  expect(held).toBeInstanceOf(DutyHeldError);
  expect(held).toMatchObject({ receipt, status: 409, code: "duty_batch_held" });
  // With nothing held the receipt names neither record, so it can't be believed. What remains is a
  // plain 409, and the outcome is "rejected" instead of a held batch.
  expect(await failureOf(refuse({ ...receipt, held: [] }))).toEqual([
    "rejected",
    409,
    "HTTP 409 for /v1/me/driver-duty",
  ]);

  // Null lists must be read as empty ones, since the expected receipt has `[]` in their place.
  const withNulls = { accepted: null, recorded: null, retired: null, held: receipt.held, discarded: null };
  await expect(refuse(withNulls)).rejects.toMatchObject({ receipt });

  // A reason that this build doesn't know, or further fields beside the lists, must not turn a
  // held batch into a rejected one.
  const deferred = receipt.held.map((clientId) => ({ clientId, reason: "came after this build" }));
  const stored = { transitions: 0, positions: 0 };
  const explained = { ...receipt, stored, discarded: [], deferred, dropped: {}, serverTripId: OTHER };
  await expect(refuse(explained)).rejects.toMatchObject({ receipt });
});

// A test driver has tracked duty even without `dutyTracking`; others need it set to true. A null
// counts as absent. When the session is somebody else's, or an account viewed as the driver, the
// duty question fails while the test question just says false.
test.each([
  [{}, true, true],
  [{ isTest: false }, false, false],
  [{ isTest: false, dutyTracking: true }, true, false],
  [{ dutyTracking: null, closingShift: null, hidePosFinance: null, branchScope: null }, true, true],
  [{ viewingAs: { userId: ID, name: null, role: "driver" } }, "Invalid driver session", false],
  [{ sub: "other" }, "Invalid driver session", false],
])("an account with %j has tracked duty: %s, is a test driver: %s", async (changes, tracked, isTest) => {
  const me = {
    sub: "driver-1",
    email: null,
    name: null,
    role: "driver",
    branchScope: [],
    employeeCode: null,
    surface: "delivery",
    isTest: true,
    viewingAs: null,
    ...changes,
  };
  const ask = () => createClient([() => json(me)]).api;
  // The message takes the place of the answer, so that one column of the table can hold both
  // results and failures.
  const duty = await ask()
    .dispatchDutyRequired("driver-1")
    .catch((error: Error) => error.message);
  expect([duty, await ask().testDriver("driver-1")]).toEqual([tracked, isTest]);
});
