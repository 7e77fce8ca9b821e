/*
 * Runs the joined native calls against a simulated phone whose clock, faults, permissions and
 * module the tests set by hand. Time limits and expiry are checked by moving that clock instead of
 * waiting. Most tests start from `setUp`, change the simulated phone, then compare what the native
 * calls return with what the phone was asked or what the guard reported.
 */
import { createSimulatedPhone, type SimulatedPhoneOptions } from "../../device/simulated/phone";
import { type SimulatedPermissions } from "../../device/simulated/simulated-permissions";
import { createSqliteKv, KV_TABLE_SQL } from "../../services/sql/key-value";
import { dutyTables } from "../base/duty-tables";
import { DUTY_KEY } from "../base/keys";
import { type WatchdogOrder, type WatchdogTexts } from "../base/native-contract";
import { createTrackingNative } from "./create";

const DRIVER = "driver-1";
const DUTY = "7a5e8f0e-6f7e-4a52-8d7a-0d1f3f0f7a11";

/**
 * `simulated` is the handle for setting faults and permissions, `phone` is what the code under
 * test sees, and `failures` lists the subjects reported by the guard in order.
 */
function setUp(options?: SimulatedPhoneOptions) {
  const simulated = createSimulatedPhone(options);
  const phone = simulated.restart();
  const failures: string[] = [];
  const native = createTrackingNative({
    phone,
    onWatchdogFailure: async (subject) => void failures.push(subject),
  });
  return { simulated, clock: simulated.clock, phone, native, failures };
}

describe("a guarded call", () => {
  test("that hangs gives nothing when its time is up; a slow one may take as long as it was given", async () => {
    const { simulated, clock, native, failures } = setUp();
    simulated.faults.set("inspectWatchdog", "hang");
    simulated.faults.set("clearWatchdog", { lateMs: 3000 });
    const answers: unknown[] = [];
    void native.safeWatchdog(DRIVER, () => native.inspectWatchdog(DRIVER)).then((a) => answers.push(a));
    // Returns true so that a call that finished can be told from one that was cut off, which gives
    // undefined.
    const clear = async () => {
      await native.clearWatchdog(DRIVER);
      return true;
    };
    // The answer comes after 3000 ms. The default limit of 1000 ms would cut it off, but 3500 ms
    // leaves room.
    void native.safeWatchdog(DRIVER, clear, 3500).then((answer) => answers.push(answer));
    await clock.advance(999);
    expect(answers).toEqual([]);
    await clock.advance(1);
    expect(answers).toEqual([undefined]);
    await clock.advance(2000);
    expect(answers).toEqual([undefined, true]);
    // The hanging call is the single failure; the slow one that answered within its limit is not
    // reported.
    expect(failures).toEqual([DRIVER]);
  });

  test("reports a driver's failures once a minute, also after the clock was set back", async () => {
    const { clock, native, failures } = setUp();
    const fail = async (subject: string | null) => {
      await native.safeWatchdog(subject, () => Promise.reject(new Error("dead")));
      // The guard doesn't wait for its report, so pending promises must run before `failures` is
      // looked at.
      await clock.settle();
    };
    await fail(DRIVER);
    await clock.advance(59_999);
    await fail(DRIVER);
    // A failure without a subject is swallowed but not reported, as there is no driver to note it
    // for.
    await fail(null);
    expect(failures).toEqual([DRIVER]);
    await fail("driver-2");
    // The guard remembers just the last subject it reported, so driver-2 in between lets this
    // driver through again within the same minute.
    await fail(DRIVER);
    expect(failures).toEqual([DRIVER, "driver-2", DRIVER]);
    // The next report was due a minute ahead; after an hour's step back it lies 61 minutes ahead.
    // A wait longer than the interval must count as due, or the driver's failures would go
    // unreported for that hour.
    clock.setBy(-3_600_000);
    await fail(DRIVER);
    expect(failures).toHaveLength(4);
  });
});

test("a build without the module is harmless; only what must not be taken for done fails", async () => {
  const { simulated, native } = setUp();
  simulated.module.present = false;
  const order = { subject: DRIVER, consentId: "c", texts: {} as WatchdogTexts } as WatchdogOrder;
  await expect(native.armWatchdog(order)).rejects.toThrow("Android tracking watchdog unavailable");
  await expect(native.retryEndedWatchdog(DRIVER, DUTY, "c")).rejects.toThrow("recovery unavailable");
  // Needs no expectation, since a rejection here would fail the test.
  await native.clearWatchdog(null);
  expect(await native.watchdogNeedsForegroundAfterReboot(DRIVER, "c")).toBe(false);
  expect(await native.readTrackingInterruption(DRIVER)).toBeNull();
  expect(native.onTrackingInterrupted(() => undefined)).toBeNull();
  expect(await native.hasTripServiceNotice("task")).toBeNull();
  expect(native.getAndroidBackgroundSettings()).toBeNull();
  expect(await native.openBatterySettings()).toBeNull();
  expect(await native.keepScreenOn({}, true)).toBe(false);
});

describe("what keeps a duty from being tracked", () => {
  type Setting = Partial<Pick<SimulatedPermissions, "location" | "backgroundLocation" | "notifications">>;
  // The columns are the expected issue, the API level, the changed permissions and whether
  // location services are on. Order matters: with services off and location refused, the services
  // are named first. Refused background location counts at level 29 but not at 28, where no such
  // permission exists. Blocked notifications count at 28 too, because that general setting is read
  // on all levels that get so far.
  test.each<[string | null, number, Setting, boolean?]>([
    [null, 34, {}],
    ["foreground_notice_missing", 25, {}],
    ["location_disabled", 34, { location: "refused" }, false],
    ["permission_lost", 34, { location: "refused" }],
    ["approximate_location", 34, { location: "approximate" }],
    ["permission_lost", 29, { backgroundLocation: "refused" }],
    [null, 28, { backgroundLocation: "refused" }],
    ["notification_denied", 28, { notifications: "refused" }],
  ])("%s on level %i with %j", async (issue, apiLevel, consents, enabled = true) => {
    const { simulated, native } = setUp({ about: { apiLevel } });
    Object.assign(simulated.permissions, consents);
    simulated.location.enabled = enabled;
    expect(await native.trackingPermissionIssue()).toBe(issue);
    // Looking for an issue must not put a question to the driver, whatever is missing.
    expect(simulated.permissions.asked).toEqual([]);
  });

  test("a phone that fails to answer is no reason to go on", async () => {
    const { simulated, native } = setUp();
    // Makes reading a permission throw. The issue then becomes "unknown" instead of null, because
    // null would mean that nothing stands in the way.
    simulated.faults.set("read", "fail");
    expect(await native.trackingPermissionIssue()).toBe("unknown");
    expect(await native.trackingPermissions({ mayPrompt: false })).toBe(false);
  });
});

test("sharing a trip asks neither for a precise position nor for one all the time", async () => {
  const { simulated, native } = setUp();
  const { permissions } = simulated;
  Object.assign(permissions, {
    location: "notAsked",
    backgroundLocation: "notAsked",
    notifications: "notAsked",
  });
  // An approximate position is enough here, because the needs passed below leave out `fine`.
  permissions.answer = "approximate";
  // Out of sight nothing may be asked even with `mayPrompt` set, so the missing permission simply
  // makes the answer false.
  simulated.setActive(false);
  expect(await native.trackingPermissions({ mayPrompt: true })).toBe(false);
  expect(permissions.asked).toEqual([]);

  simulated.setActive(true);
  expect(await native.trackingPermissions({ mayPrompt: true })).toBe(true);
  expect(permissions.asked).toEqual(["location", "postNotifications"]);
  // Location is granted by now, but the background permission was never asked for, and without a
  // prompt it stays missing.
  expect(await native.trackingPermissions({ mayPrompt: false, background: true })).toBe(false);
});

describe("the phone's adaptive request", () => {
  const request = {
    mode: "parked",
    changedAt: 1,
    reason: "stationary",
    fastReason: null,
    wakeArmed: true,
    wake: "gps_only",
    lastFixAt: 1,
    fastIntervalMs: 5000,
    parkedIntervalMs: 30_000,
  };
  // An unknown mode spoils the whole answer, whereas a senseless `wake` or an interval of 0 turns
  // to null and the rest is kept.
  test.each([
    ["none runs", null, { kind: "inactive" }],
    ["no object", "parked", { kind: "unavailable" }],
    ["unknown mode", { ...request, mode: "slow" }, { kind: "unavailable" }],
    ["complete", request, { kind: "request", ...request }],
    [
      "details that make no sense",
      { ...request, wake: "other", parkedIntervalMs: 0 },
      { kind: "request", ...request, wake: null, parkedIntervalMs: null },
    ],
  ])("%s", async (_case, answer, reading) => {
    const { phone } = setUp();
    phone.location.getTarvoDutyRequestStateAsync = async () => answer;
    const native = createTrackingNative({ phone, onWatchdogFailure: async () => undefined });
    expect(await native.readNativeDutyRequest()).toEqual(reading);
  });
});

describe("the trace of a duty's fixes", () => {
  // Leaves a duty whose trace holds three fixes, one for each second of the three that pass. The
  // scope has to be prepared first, because its options go into the call that starts the updates.
  // No duty is stored, so a test that needs an open one must write it.
  async function traced() {
    const world = setUp();
    const db = await world.phone.openDatabase("test.db");
    await db.script(KV_TABLE_SQL + dutyTables);
    const options = await world.native.prepareGpsTrace(db, DRIVER, DUTY, world.clock.now() + 60_000);
    await world.phone.location.startUpdates("task", {
      accuracy: "best",
      timeIntervalMs: 1000,
      distanceIntervalM: 0,
      notice: { notificationTitle: "", notificationBody: "" },
      tarvoAdaptiveDuty: true,
      ...options,
    });
    await world.clock.advance(3000);
    return { ...world, db };
  }

  test("can be read until it expires and is gone when the driver signs out", async () => {
    const { clock, phone, native, db } = await traced();
    expect(await native.readGpsTrace(db, DRIVER)).toMatchObject({ fixes: 3, within25: 3 });
    expect(await native.readGpsTrace(db, "driver-2")).toBeNull();
    // The trace expires 60,000 ms after it was prepared and 3000 have passed, so 57,000 more is
    // exactly the moment of expiry, which already counts as expired.
    expect(await native.readGpsTrace(db, DRIVER, clock.now() + 57_000)).toBeNull();
    // Kept from before the deletion, to ask the phone itself afterwards. The native read gives
    // null as soon as the row is gone, which wouldn't show that the phone dropped its trace.
    const row = await db.first<{ scope: string }>("SELECT scope FROM driver_gps_scope");
    await native.forgetGpsTrace(db, DRIVER);
    expect(await native.readGpsTrace(db, DRIVER)).toBeNull();
    expect(await phone.location.getTarvoDutyTraceAsync?.(row!.scope)).toBeNull();
  });

  test("counts only for the duty that is open, and only when it adds up", async () => {
    const { phone, native, db } = await traced();
    const duty = { id: DUTY, subject: DRIVER, started: 1, trip: null, finished: null, since: 1 };
    const stored = { ...duty, tracking: true, lastFix: null, stationarySince: null };
    const kv = createSqliteKv(db);
    // Same driver but a different duty id, so the prepared trace must not be taken for that of the
    // open duty.
    await kv.set(DUTY_KEY, JSON.stringify({ ...stored, id: "another" }));
    expect(await native.readGpsTrace(db, DRIVER)).toBeNull();
    await kv.set(DUTY_KEY, JSON.stringify(stored));
    const trace = await native.readGpsTrace(db, DRIVER);
    expect(trace).toMatchObject({ fixes: 3 });

    // Claims four fixes while the other figures still describe three, so the schema refuses the
    // trace and the reader gets null.
    phone.location.getTarvoDutyTraceAsync = async () => ({ ...trace, fixes: 4 });
    const doubting = createTrackingNative({ phone, onWatchdogFailure: async () => undefined });
    expect(await doubting.readGpsTrace(db, DRIVER)).toBeNull();
  });
});
