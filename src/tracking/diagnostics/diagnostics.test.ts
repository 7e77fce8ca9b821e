/*
 * Checks which drivers may report and what a report contains, from the call down to the posted
 * result. The setup joins the real diagnostics code and a real store to a simulated phone, and
 * replaces the platform and the watchdog with plain arrays. Reports land in one array when posted;
 * interruptions wait in the other until they are acknowledged. A test changes single dependencies
 * through overrides, which win over the defaults.
 */
import { type DriverDiagnostic } from "@tarvo/domain/delivery/diagnostics";
import { type Database } from "../../device/database";
import { createSimulatedPhone } from "../../device/simulated/phone";
import { UNKNOWN_DEVICE } from "./diagnostic-device";
import { createDiagnostics, type DiagnosticsDeps, type TrackingInterruption } from "./diagnostics";
import { openDiagnosticsDatabase } from "./testing/diagnostics-database";

const DRIVER = "driver-1";
const DAY_MS = 86_400_000;

async function setUp(options: { pilot?: boolean; overrides?: Partial<DiagnosticsDeps> } = {}) {
  const simulated = createSimulatedPhone();
  const phone = simulated.restart();
  const db: Database = await openDiagnosticsDatabase(phone);
  // Without this row the driver is outside the pilot, so errors are not noted and interruptions
  // stay where they are.
  if (options.pilot ?? true)
    await db.run("INSERT INTO kv VALUES (?, ?)", [`driver:duty-pilot:${DRIVER}`, "pilot:1"]);
  const sent: DriverDiagnostic[] = [];
  const interruptions: TrackingInterruption[] = [];
  const diagnostics = createDiagnostics({
    clock: phone.clock,
    random: phone.random,
    getDb: async () => db,
    // Only this driver is ever signed in; calls for any other subject show how a foreign driver is
    // treated.
    storedDriver: async () => ({ subject: DRIVER }),
    scopedApi: () => ({
      postDiagnostic: async (report) => void sent.push(report),
      testDriver: async () => false,
    }),
    // A model that differs from the unknown device shows whether a report carries the gathered
    // device or the fallback.
    diagnosticDevice: () => ({ ...UNKNOWN_DEVICE, model: "pixel" }),
    ageTime: phone.clock.now,
    diagnosticFleetCounts: async () => ({ sent: 3, stored: 2, recorded: 2, retired: 0, held: 1 }),
    // Reading only looks at the first interruption and acknowledging removes it, so one drain
    // deals with one interruption.
    readTrackingInterruption: async () => interruptions[0] ?? null,
    acknowledgeTrackingInterruption: async () => void interruptions.shift(),
    diagnosticReason: { updates_stale: "location_stale" },
    ...options.overrides,
  });
  // The default has a duty, because an interruption with neither duty nor trip makes no valid
  // report.
  const interruption = (changes: Partial<TrackingInterruption> = {}): TrackingInterruption => ({
    id: phone.random.uuid(),
    atMs: phone.clock.now(),
    reason: "updates_stale",
    dutyId: phone.random.uuid(),
    tripId: null,
    ...changes,
  });
  return { simulated, phone, db, sent, interruptions, interruption, diagnostics };
}

test("a report sent by hand tells what went wrong before it", async () => {
  const { diagnostics, sent, simulated } = await setUp();
  await diagnostics.recordFieldError(DRIVER, "power_save_location");
  // This driver isn't signed in, so the error is dropped and must not show up in the report below.
  await diagnostics.recordFieldError("driver-2", "rebooted");
  await diagnostics.sendFieldDiagnostics(DRIVER, "manual");
  // Sending by hand queues the report and returns without waiting for the drain, so the test lets
  // the background work finish first.
  await simulated.clock.settle();
  expect(sent).toEqual([
    expect.objectContaining({
      kind: "manual",
      model: "pixel",
      errors: ["power_save_location"],
      fleet: { sent: 3, stored: 2, recorded: 2, retired: 0, held: 1 },
    }),
  ]);
});

test("only the signed-in driver reports, and only one of the pilot or a test driver", async () => {
  const sent: DriverDiagnostic[] = [];
  // The fake API reads this variable at each call, so the same driver can become a test driver
  // halfway through.
  let isTest = false;
  const scopedApi: DiagnosticsDeps["scopedApi"] = () => ({
    postDiagnostic: async (report) => void sent.push(report),
    testDriver: async () => isTest,
  });
  // Failing counts must not stop a report; it goes out without the fleet property.
  const diagnosticFleetCounts = () => Promise.reject(new Error("no such table"));
  const world = await setUp({ pilot: false, overrides: { scopedApi, diagnosticFleetCounts } });
  const { diagnostics, simulated, interruptions, interruption } = world;
  await expect(diagnostics.sendFieldDiagnostics("driver-2", "manual")).rejects.toThrow(
    "Driver session unavailable",
  );
  await expect(diagnostics.sendFieldDiagnostics(DRIVER, "manual")).rejects.toThrow("Sandbox driver only");
  // A test driver may send by hand, but interruptions are handled for pilot drivers only, so this
  // one is still waiting at the end.
  interruptions.push(interruption());
  isTest = true;
  // Noting an error also needs a pilot driver; being a test driver is not enough, so the report's
  // errors stay empty.
  await diagnostics.recordFieldError(DRIVER, "rebooted");
  await diagnostics.sendFieldDiagnostics(DRIVER, "manual");
  await simulated.clock.settle();
  expect(sent).toEqual([expect.objectContaining({ kind: "manual", errors: [] })]);
  expect(sent[0]).not.toHaveProperty("fleet");
  expect(interruptions).toHaveLength(1);
});

test("an interruption is reported once, also when it could not be acknowledged at first", async () => {
  let locked = true;
  const acknowledged: string[] = [];
  const acknowledgeTrackingInterruption = async (_subject: string, id: string) => {
    if (locked) throw new Error("busy");
    acknowledged.push(id);
  };
  const { diagnostics, sent, interruptions, interruption } = await setUp({
    overrides: { acknowledgeTrackingInterruption },
  });
  const stopped = interruption();
  interruptions.push(stopped);
  // By now the report is queued, but the failed acknowledgement ends the drain before anything is
  // posted.
  await expect(diagnostics.drainFieldDiagnostics(DRIVER)).rejects.toThrow("busy");
  expect(sent).toEqual([]);
  locked = false;
  // The interruption is read and queued a second time under the same id, which the queue ignores.
  // This acknowledgement leaves it in the array, so a second run would acknowledge it again; the
  // single entry shows that both calls shared one run.
  await Promise.all([diagnostics.drainFieldDiagnostics(DRIVER), diagnostics.drainFieldDiagnostics(DRIVER)]);
  expect(acknowledged).toEqual([stopped.id]);
  // The watchdog's "updates_stale" becomes "location_stale", which is also added to the errors,
  // along with a stop to the transitions, though neither was stored beforehand.
  expect(sent).toEqual([
    expect.objectContaining({
      reportId: stopped.id,
      kind: "tracking_interrupted",
      reason: "location_stale",
      transitions: ["tracking_stopped"],
      errors: ["location_stale"],
    }),
  ]);
});

// An invalid device leads to the bare report with the unknown device, and an unmapped reason
// becomes "unknown". Without duty and trip even the bare report is invalid and is dropped, while
// one of eight days ago is past the lifetime and is never queued.
test.each<[string, Partial<TrackingInterruption>, object[]]>([
  ["an unreadable phone", { device: { ...UNKNOWN_DEVICE, osVersion: "Upside Down" } }, [{ osVersion: "0" }]],
  ["a reason from a newer watchdog", { reason: "solar_flare" }, [{ reason: "unknown" }]],
  ["neither duty nor trip", { dutyId: null }, []],
  ["a time long past", { atMs: Date.UTC(2026, 2, 2, 5) - 8 * DAY_MS }, []],
])("an interruption with %s does not hold up the reports behind it", async (_name, changes, expected) => {
  const { diagnostics, sent, interruptions, interruption } = await setUp();
  interruptions.push(interruption(changes));
  await diagnostics.drainFieldDiagnostics(DRIVER);
  // In all four cases the interruption is acknowledged, whether or not it led to a report.
  expect(interruptions).toEqual([]);
  expect(sent).toEqual(expected.map((report) => expect.objectContaining(report)));
});

test("a crash is reported in its own transaction, if need be without the phone's story", async () => {
  // This version fails the schema, so the full report can't be queued and the bare one takes its
  // place.
  const overrides: Partial<DiagnosticsDeps> = {
    diagnosticDevice: () => ({ ...UNKNOWN_DEVICE, appVersion: "next" }),
  };
  const { diagnostics, db, sent, phone } = await setUp({ overrides });
  const crash = {
    reportId: phone.random.uuid(),
    occurredAt: new Date(phone.clock.now()).toISOString(),
    kind: "crash" as const,
    reason: null,
    dutyId: phone.random.uuid(),
    tripId: null,
  };
  // The report is written in the caller's transaction, so the error thrown after it undoes the
  // report as well.
  const undone = db.exclusive(async (tx) => {
    await diagnostics.persistCrashDiagnostic(tx, DRIVER, crash);
    throw new Error("capture failed");
  });
  await expect(undone).rejects.toThrow("capture failed");
  await diagnostics.drainFieldDiagnostics(DRIVER);
  expect(sent).toEqual([]);
  // The same id is accepted now, because the rollback left no row that it could collide with.
  await db.exclusive((tx) => diagnostics.persistCrashDiagnostic(tx, DRIVER, crash));
  await diagnostics.drainFieldDiagnostics(DRIVER);
  // The whole report is compared: the unknown device, the crash itself, empty lists and no fleet
  // counts.
  expect(sent).toEqual([{ ...UNKNOWN_DEVICE, ...crash, transitions: [], errors: [] }]);
});
