/*
 * Pins down how server answers and errors are turned into decisions: the outcome of a status, the
 * delay before a retry, the instruction for the sync queue, and whether an event or photo answer
 * counts. Everything runs on plain values with a fixed time, so no network or real clock is
 * involved.
 */
import { SyncSendError } from "../sql/sync-queue";
import {
  classifyResponse,
  confirmsPhoto,
  DriverApiError,
  notApplied,
  readEventAnswer,
  rejectionCode,
  rejectionText,
  retryAfterMs,
  toSendError,
} from "./outcomes";

/**
 * Months count from zero, so the first 2 is March. The HTTP dates in the Retry-After table are
 * measured from this moment.
 */
const NOW = Date.UTC(2026, 2, 2, 5);
/**
 * `more` lands inside `error`, beside the code, which is where `readServerError` looks for
 * `details`.
 */
const failure = (code: string, more: object = {}) => ({ error: { code, message: "no", ...more } });
const retry = (retryAfterMs: number | null, more: object = {}) => ({
  kind: "retry",
  retryAfterMs,
  waking: false,
  ...more,
});

// Columns are status, body, Retry-After and outcome. A 401 holds whatever the header says, and a
// 403 counts as forbidden only with a readable code. For a waking database the header's 3 s beats
// the body's 12 s, and 5 s applies when neither is given; the same code under a 500 is no sign of
// waking.
test.each([
  [204, null, null, { kind: "ok" }],
  [401, failure("expired"), "3", { kind: "hold" }],
  [403, failure("not_yours"), null, retry(null, { forbidden: true })],
  [403, null, "3", retry(3_000)],
  [409, failure("duty_batch_held"), null, { kind: "rejected", code: "duty_batch_held", message: "no" }],
  [400, { error: { code: "bad" } }, null, { kind: "rejected", code: "bad", message: "HTTP 400" }],
  [404, "<html>", null, retry(null)],
  [429, failure("slow_down"), "120", retry(120_000)],
  [500, failure("broken"), null, retry(null)],
  [
    503,
    failure("database_waking", { details: { retryAfterSeconds: 12 } }),
    null,
    retry(12_000, { waking: true }),
  ],
  [
    503,
    failure("database_waking", { details: { retryAfterSeconds: 12 } }),
    "3",
    retry(3_000, { waking: true }),
  ],
  [503, failure("database_waking"), null, retry(5_000, { waking: true })],
  [500, failure("database_waking"), null, retry(null)],
])("status %i with %j and Retry-After %j", (status, body, retryAfter, outcome) => {
  expect(classifyResponse(status, body, retryAfter, NOW)).toEqual(outcome);
});

// 900 s would be 900,000 ms and is cut to the limit of 600,000. A date already past gives 0,
// meaning retry at once, whereas text that is neither seconds nor a date gives null, meaning no
// delay was asked for.
test.each([
  [" 1.5 ", 1_500],
  ["900", 600_000],
  ["Mon, 02 Mar 2026 05:00:30 GMT", 30_000],
  ["Mon, 02 Mar 2026 04:00:00 GMT", 0],
  ["-5", null],
  ["soon", null],
  ["", null],
  [null, null],
])("Retry-After %j asks for %j ms", (header, delay) => {
  expect(retryAfterMs(header, NOW)).toBe(delay);
});

test("a failed request tells the queue to hold, to stop the pass or to park the operation", () => {
  // Picks the four fields the queue steers by, leaving out the `cause` that a rejection also
  // carries.
  const steer = (error: unknown) => {
    const { outcome, message, retryAfterMs, stopsPass } = toSendError(error);
    return { outcome, message, retryAfterMs, stopsPass };
  };
  const free = { retryAfterMs: null, stopsPass: false };
  const given = new SyncSendError("hold", "wait");
  // `toBe` checks identity: an error already meant for the queue must pass through unwrapped.
  expect(toSendError(given)).toBe(given);
  expect(steer(new Error("odd"))).toEqual({ outcome: "retry", message: "odd", ...free });
  expect(steer(new DriverApiError({ kind: "hold" }, 401, "out"))).toEqual({
    outcome: "hold",
    message: "out",
    ...free,
  });
  expect(steer(new DriverApiError({ kind: "retry", retryAfterMs: 7, waking: true }, 500, "down"))).toEqual({
    outcome: "retry",
    message: "down",
    retryAfterMs: 7,
    stopsPass: true,
  });
  // The stored text comes from the outcome's message, cut from 300 to 200 characters, and not from
  // the error's own "x". The code in front is not counted in the 200.
  const refused = new DriverApiError(
    { kind: "rejected", code: "too_late", message: "x".repeat(300) },
    409,
    "x",
  );
  expect(steer(refused)).toEqual({ outcome: "rejected", message: `too_late: ${"x".repeat(200)}`, ...free });
});

test("the code of a stored refusal can be read back", () => {
  // Only lower-case letters and underscores before a colon and space are read as a code, so
  // ordinary messages give null.
  expect(rejectionCode(rejectionText("not_applied", "trip_closed"))).toBe("not_applied");
  expect(rejectionCode("Not signed in")).toBeNull();
  expect(rejectionText("", "plain")).toBe("plain");
});

describe("an answer to a trip event", () => {
  const answer = {
    clientId: "AB",
    applied: false,
    reason: null,
    tripStatus: "in_progress",
    stopStatus: "arrived",
    clockSkew: true,
  };

  test("counts when it names the event, with what is unknown left out", () => {
    // The ids match despite their case, and the result carries the phone's spelling.
    expect(readEventAnswer(answer, "ab")).toEqual({ ...answer, clientId: "ab" });
    expect(
      readEventAnswer({ clientId: "ab", applied: true, stopStatus: "lost", clockSkew: 1 }, "ab"),
    ).toEqual({
      clientId: "ab",
      applied: true,
      reason: null,
      tripStatus: null,
      stopStatus: null,
      clockSkew: false,
    });
    // `clientId` and `applied` have no fallback, so a fault in either makes the whole answer null.
    for (const odd of [null, [], { ...answer, clientId: "cd" }, { ...answer, applied: "true" }]) {
      expect(readEventAnswer(odd, "ab")).toBeNull();
    }
  });

  // The changes are laid over an unapplied answer with the stop at "arrived". A stop already in
  // the state the event asks for counts as done, even when `applied` is false.
  test.each([
    ["stop.delivered", {}, "unknown"],
    ["stop.delivered", { reason: "trip_closed" }, "trip_closed"],
    ["stop.delivered", { stopStatus: "delivered" }, null],
    ["stop.failed", { stopStatus: "delivered" }, "unknown"],
    ["stop.failed", { applied: true }, null],
    ["stop.arrived", {}, null],
  ] as const)("%s with %j did not take effect for the reason %j", (type, changes, reason) => {
    const read = readEventAnswer({ ...answer, ...changes }, "ab");
    expect(read && notApplied({ type }, read)).toBe(reason);
  });
});

test("a photo is confirmed only by its own id and a time", () => {
  expect(confirmsPhoto({ clientId: "AB", confirmedAt: "2026" }, "ab")).toBe(true);
  expect(confirmsPhoto({ clientId: "ab", confirmedAt: "" }, "ab")).toBe(false);
  expect(confirmsPhoto({ confirmedAt: "2026" }, "ab")).toBe(false);
});
