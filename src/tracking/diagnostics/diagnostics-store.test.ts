/*
 * Runs the store's SQL against a database opened anew before each test, and checks its size
 * limits, the trigger on the duty queue, the pruning and the sending of queued reports. Time is
 * passed in as an argument, so a test moves the clock by handing over another number instead of
 * waiting. Rows are mostly counted straight from the tables, since the reading functions show one
 * driver only and hide what was trimmed or left of others.
 */
import { type DriverDiagnostic } from "@tarvo/domain/delivery/diagnostics";
import { type Database } from "../../device/database";
import { createSimulatedPhone } from "../../device/simulated/phone";
import { DriverApiError, type DriverApiFailure, NO_ANSWER } from "../../services/platform/outcomes";
import { UNKNOWN_DEVICE } from "./diagnostic-device";
import {
  diagnosticErrors,
  diagnosticLifetimeMs,
  diagnosticTransitions,
  drainDiagnosticQueue,
  enqueueDiagnostic,
  pruneDiagnostics,
  storeFieldError,
} from "./diagnostics-store";
import { openDiagnosticsDatabase } from "./testing/diagnostics-database";

const NOW = Date.UTC(2026, 2, 2, 5);
/**
 * All reports draw their ids from this one source, so each has its own; the queue would drop a
 * repeated id of the same driver.
 */
const random = createSimulatedPhone().restart().random;
const report = (occurredAt = NOW): DriverDiagnostic => ({
  ...UNKNOWN_DEVICE,
  reportId: random.uuid(),
  occurredAt: new Date(occurredAt).toISOString(),
  kind: "manual",
  reason: null,
  dutyId: null,
  tripId: null,
  transitions: [],
  errors: [],
});

let db: Database;
beforeEach(async () => {
  db = await openDiagnosticsDatabase(createSimulatedPhone().restart());
});
const setKv = (key: string, value: string) => db.run("INSERT INTO kv VALUES (?, ?)", [key, value]);
const rows = async (table: string) =>
  (await db.first<{ rows: number }>(`SELECT count(*) AS rows FROM ${table}`))?.rows;

test("the newest errors stay: 50 of a driver, 256 of all", async () => {
  await storeFieldError(db, "a", "rebooted", NOW);
  // These make 51 rows for the driver, so the trim drops the lowest seq, which is the "rebooted"
  // stored first.
  for (let nr = 0; nr < 50; nr += 1) await storeFieldError(db, "a", "upload_failed", NOW + nr);
  expect(await diagnosticErrors(db, "a", NOW + 100)).toEqual(Array(50).fill("upload_failed"));
  // 50 and 250 make 300 rows. The overall limit drops the oldest 44, all of them driver a's, which
  // leaves that driver 6.
  for (let nr = 0; nr < 250; nr += 1) await storeFieldError(db, `driver ${nr}`, "unknown", NOW);
  expect(await rows("driver_diagnostic_errors")).toBe(256);
  expect(await diagnosticErrors(db, "a", NOW + 100)).toHaveLength(6);
  // The cast only gets past the compiler; the rejection comes from the check at run time.
  await expect(storeFieldError(db, "a", "made_up" as "unknown", NOW)).rejects.toThrow();
});

test("a pilot driver's duty transitions are noted with the duty itself, until the session ends", async () => {
  const duty = (subject: string, kind: string, payload: object) =>
    db.run("INSERT INTO driver_duty_queue (subject, kind, payload) VALUES (?, ?, ?)", [
      subject,
      kind,
      JSON.stringify({ recordedAt: new Date(NOW).toISOString(), ...payload }),
    ]);
  await setKv("driver:duty-pilot:a", "pilot:1");
  // This value doesn't match the pilot pattern and driver c has no entry at all, so the trigger
  // notes nothing for either.
  await setKv("driver:duty-pilot:b", "legacy:1");
  for (const subject of ["a", "b", "c"]) await duty(subject, "transition", { kind: "start" });
  await duty("a", "position", { lat: 1 });
  // An unlisted kind is passed over by the trigger, and the duty row itself is still inserted.
  await duty("a", "transition", { kind: "new_kind" });
  await duty("a", "transition", { kind: "trip_finish" });
  expect(await diagnosticTransitions(db, "a", NOW)).toEqual(["duty_started", "trip_ended"]);
  expect(await rows("driver_diagnostic_transitions")).toBe(2);
  // With the two noted before, these make 21 transitions, one over the driver's limit, so
  // "duty_started" falls out.
  for (let nr = 0; nr < 19; nr += 1) await duty("a", "transition", { kind: "tracking_on" });
  expect(await diagnosticTransitions(db, "a", NOW)).toEqual([
    "trip_ended",
    ...Array(19).fill("tracking_started"),
  ]);

  await setKv("driver:duty-session-ended:a", "1");
  await duty("a", "transition", { kind: "end" });
  expect(await diagnosticTransitions(db, "a", NOW)).not.toContain("duty_ended");
  // The transitions are dated NOW and thus not too old, so only leaving the pilot can explain that
  // pruning removes them.
  await db.run("DELETE FROM kv WHERE key = 'driver:duty-pilot:a'");
  await pruneDiagnostics(db, NOW);
  expect(await rows("driver_diagnostic_transitions")).toBe(0);
});

test("of the queued reports of all drivers the newest 128 stay, each once", async () => {
  const first = report();
  await enqueueDiagnostic(db, "a", first);
  await enqueueDiagnostic(db, "a", first);
  expect(await rows("driver_diagnostic_queue")).toBe(1);
  // The 129th row pushes out the oldest one, even though it is the only report of driver a.
  for (let nr = 0; nr < 128; nr += 1) await enqueueDiagnostic(db, "b", report());
  expect(await rows("driver_diagnostic_queue")).toBe(128);
  expect(await db.first("SELECT 1 FROM driver_diagnostic_queue WHERE subject = 'a'")).toBeNull();
  // A crash with neither duty nor trip fails the schema before anything is written, so the count
  // stays at 128.
  await expect(enqueueDiagnostic(db, "a", { ...report(), kind: "crash" })).rejects.toThrow();
  expect(await rows("driver_diagnostic_queue")).toBe(128);
});

test("a drain sends four of the driver's due reports and forgets what is old or unreadable", async () => {
  // A report exactly as old as the lifetime already counts as too old.
  const old = report(NOW - diagnosticLifetimeMs);
  const reports = Array.from({ length: 4 }, () => report());
  for (const queued of [old, report(), ...reports]) await enqueueDiagnostic(db, "a", queued);
  await enqueueDiagnostic(db, "b", report());
  // Rows are numbered from 1 in the order of queueing: 1 is the old report, 2 becomes unreadable,
  // 3 to 6 are the expected ones and 7 is driver b's.
  await db.run("UPDATE driver_diagnostic_queue SET payload = '{' WHERE seq = 2");
  const sent: DriverDiagnostic[] = [];
  const post = async (next: DriverDiagnostic) => void sent.push(next);
  await pruneDiagnostics(db, NOW);
  await drainDiagnosticQueue(db, "a", NOW, post);
  // The unreadable row takes one of the four places and is deleted, so the first drain posts only
  // three reports.
  expect(sent).toEqual(reports.slice(0, 3));
  await drainDiagnosticQueue(db, "a", NOW, post);
  expect(sent).toEqual(reports);
  expect(await rows("driver_diagnostic_queue")).toBe(1);
});

test("failures back off up to an hour; only refusals count, and the third gives the report up", async () => {
  await enqueueDiagnostic(db, "a", report());
  const refusal: DriverApiFailure = { kind: "rejected", code: "invalid", message: "no" };
  const forbidden: DriverApiFailure = { kind: "retry", retryAfterMs: null, waking: false, forbidden: true };
  let now = NOW;
  const waits: number[] = [];
  // Only the first two outcomes count as refusals, so the report outlives all eight failures.
  for (const outcome of [refusal, forbidden, ...Array<DriverApiFailure>(6).fill(NO_ANSWER)]) {
    await drainDiagnosticQueue(db, "a", now, () => Promise.reject(new DriverApiError(outcome, 400, "no")));
    const retry = await db.first<{ retry_at: number }>("SELECT retry_at FROM driver_diagnostic_queue");
    waits.push((retry!.retry_at - now) / 60_000);
    const early = jest.fn();
    // One millisecond before its retry time the report is not due yet.
    await drainDiagnosticQueue(db, "a", retry!.retry_at - 1, early);
    expect(early).not.toHaveBeenCalled();
    now = retry!.retry_at;
  }
  // The wait doubles with every failure, whatever its cause; the seventh would be 64 minutes and
  // is cut to 60.
  expect(waits).toEqual([1, 2, 4, 8, 16, 32, 60, 60]);
  // The phone's clock was a day ahead until now.
  now -= 86_400_000;
  // The stored retry time is now a day ahead, beyond the longest wait, so the report is tried at
  // once. This third refusal deletes it from the queue, and that deletion clears its refusal
  // count.
  await drainDiagnosticQueue(db, "a", now, () => Promise.reject(new DriverApiError(refusal, 400, "no")));
  expect([await rows("driver_diagnostic_queue"), await rows("driver_diagnostic_refusals")]).toEqual([0, 0]);
});
