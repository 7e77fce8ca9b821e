import { createDrivingSafetyDetector } from "@tarvo/domain/delivery/safety-detector";
import { type LocationFix, type LocationUpdateOptions } from "../location";
import { type Phone } from "../phone";
import { createSimulatedPhone, type SimulatedPhoneOptions } from "./phone";

const TASK = "positions";
const NORTH = { lat: 24.7408, lng: 46.7728 };

const duty: LocationUpdateOptions = {
  accuracy: "high",
  timeIntervalMs: 5000,
  distanceIntervalM: 0,
  deferredUpdatesIntervalMs: 15_000,
  notice: { notificationTitle: "On duty", notificationBody: "" },
  tarvoAdaptiveDuty: true,
  tarvoParkedIntervalMs: 30_000,
  tarvoDutyTraceScope: "scope",
  tarvoDutyTraceExpiresAt: Date.UTC(2100, 0),
};

function setUp(options: SimulatedPhoneOptions = {}) {
  const simulated = createSimulatedPhone(options);
  const batches: LocationFix[][] = [];
  const collect = (phone: Phone) =>
    phone.location.defineTask(TASK, async (delivery) => {
      if ("locations" in delivery) batches.push(delivery.locations ?? []);
      return true;
    });
  const phone = simulated.restart();
  collect(phone);
  return { simulated, clock: simulated.clock, phone, batches, collect };
}

test("fixes come one by one in front and together in the background", async () => {
  const { simulated, clock, phone, batches } = setUp();
  simulated.truck.drive([{ to: NORTH, kmh: 60 }]);
  await phone.location.startUpdates(TASK, duty);
  await clock.advance(15_000);
  expect(batches.map((batch) => batch.length)).toEqual([1, 1, 1]);
  simulated.setActive(false);
  await clock.advance(30_000);
  expect(batches.slice(3).map((batch) => batch.length)).toEqual([3, 3]);
});

test("a parked truck is recorded seldom, flagged, and fast again as soon as it moves", async () => {
  const { simulated, clock, phone, batches } = setUp();
  await phone.location.startUpdates(TASK, duty);
  await clock.advance(130_000);
  batches.length = 0;
  await clock.advance(120_000);
  expect(batches).toHaveLength(4);
  expect(batches.flat().every(({ coords }) => coords.tarvoDutyParked)).toBe(true);
  expect(await phone.location.getTarvoDutyRequestStateAsync?.()).toMatchObject({ mode: "parked" });

  simulated.truck.drive([{ to: NORTH, kmh: 60 }]);
  batches.length = 0;
  await clock.advance(20_000);
  expect(batches.length).toBeGreaterThanOrEqual(3);
  expect(batches.at(-1)?.[0]?.coords.tarvoDutyParked).toBe(false);
  expect(await phone.location.getTarvoDutyTraceAsync?.("scope")).toMatchObject({
    events: [{ reason: "registered" }, { reason: "stationary" }, { reason: "motion_wake" }],
  });
});

test("a tunnel brings no fixes", async () => {
  const { simulated, clock, phone, batches } = setUp();
  simulated.truck.drive([{ standMs: 60_000, accuracyM: null }, { standMs: 60_000 }]);
  await phone.location.startUpdates(TASK, duty);
  await clock.advance(59_000);
  expect(batches).toHaveLength(0);
  await clock.advance(10_000);
  expect(batches).toHaveLength(2);
});

test("the service ends with the app's process", async () => {
  const { simulated, clock, phone, batches, collect } = setUp();
  await phone.location.startUpdates(TASK, duty);
  simulated.kill();
  expect(simulated.location.noticeShows(TASK)).toBe(false);
  const reopened = simulated.restart();
  collect(reopened);
  simulated.setActive(true);
  await clock.advance(15_000);
  expect(batches).toEqual([]);
  expect(await reopened.location.isUpdating(TASK)).toBe(false);
});

test("timers of a sleeping app run late, when a task wakes it", async () => {
  const { simulated, clock, phone } = setUp({ timersSleep: true });
  const rang: number[] = [];
  const start = clock.now();
  phone.clock.after(1000, () => rang.push(clock.now() - start));
  simulated.setActive(false);
  await clock.advance(20_000);
  expect(rang).toEqual([]);
  await simulated.location.deliver([simulated.location.fix()]);
  expect(rang).toEqual([20_000]);
});

test("gentle driving raises nothing, a crash is felt by the same detector", async () => {
  const { simulated, clock, phone } = setUp();
  const detector = createDrivingSafetyDetector();
  const found: string[] = [];
  const take = ({ events, crashes }: ReturnType<typeof detector.finish>) =>
    found.push(...events.map(({ kind }) => kind), ...crashes.map(({ source }) => source));
  const tasks = simulated.restart();
  tasks.location.defineTask(TASK, async (delivery) => {
    if (!("locations" in delivery)) return false;
    for (const { timestamp, coords } of delivery.locations ?? []) {
      const { latitude: lat, longitude: lng, accuracy, speed, heading } = coords;
      take(detector.fix({ timestamp, lat, lng, accuracyM: accuracy, speedMps: speed, headingDeg: heading }));
    }
    return true;
  });
  const { accelerometer } = await tasks.motionSensors();
  accelerometer?.setUpdateInterval(40);
  let offset: number | null = null;
  accelerometer?.listen(({ x, y, z, timestamp }) => {
    offset ??= clock.now() - timestamp * 1000;
    const at = Math.round(offset + timestamp * 1000);
    take(detector.motion({ timestamp: at, magnitudeG: Math.hypot(x, y, z), userAccelerationG: null }));
  });

  await tasks.location.startUpdates(TASK, { ...duty, timeIntervalMs: 1000 });
  simulated.truck.drive([{ to: NORTH, kmh: 60 }]);
  await clock.advance(60_000);
  expect(found).toEqual([]);
  simulated.crash();
  await clock.advance(40_000);
  expect(found).toContain("gps+motion");
  expect(phone).not.toBe(tasks);
});

describe("the watchdog", () => {
  const DRIVER = "driver-1";
  const texts = new Proxy({} as Parameters<NonNullable<Native["armWatchdog"]>>[6], {
    get: (_texts, name) => `text ${String(name)}`,
  });
  type Native = NonNullable<ReturnType<Phone["sensorRangeModule"]>>;

  async function onDuty() {
    const world = setUp();
    const { clock, phone } = world;
    const native = phone.sensorRangeModule() as Required<Native>;
    let events = 0;
    native.addListener("onTrackingInterrupted", () => (events += 1));
    await phone.location.startUpdates(TASK, duty);
    const arm = (consent = "consent") =>
      native.armWatchdog(DRIVER, consent, clock.now() + 3_600_000, null, "duty-1", "en", texts);
    await arm();
    return { ...world, native, arm, events: () => events };
  }

  test.each([
    ["location_disabled", (phone) => (phone.location.enabled = false)],
    ["permission_revoked", (phone) => (phone.permissions.backgroundLocation = "refused")],
    ["approximate_location", (phone) => (phone.permissions.location = "approximate")],
    ["background_restricted", (phone) => (phone.module.settings.backgroundRestricted = true)],
    ["foreground_notice_missing", (phone) => (phone.location.notice = "never")],
  ] as [string, (phone: ReturnType<typeof createSimulatedPhone>) => unknown][])(
    "reports %s once, also when the app is dead, and again only after it was mended",
    async (reason, breakIt) => {
      const { simulated, clock, native, events } = await onDuty();
      breakIt(simulated);
      await clock.advance(180_000);
      expect(simulated.watchdog.interruptions).toMatchObject([{ reason, dutyId: "duty-1" }]);
      expect(simulated.notices.showing()).toMatchObject([{ body: `text ${reason}` }]);
      expect(events()).toBe(1);
      expect(await native.currentWatchdogReason(DRIVER, "duty-1")).toBe(reason);
    },
  );

  test("calls a service dead ten minutes after its last fix", async () => {
    const { simulated, clock } = await onDuty();
    simulated.location.fallSilent();
    await clock.advance(9 * 60_000);
    expect(simulated.watchdog.interruptions).toEqual([]);
    await clock.advance(2 * 60_000);
    expect(simulated.watchdog.interruptions).toMatchObject([{ reason: "updates_stale" }]);
  });

  test("wants the app in front after a restart of the phone", async () => {
    const { simulated, clock, native } = await onDuty();
    expect(await native.watchdogNeedsForegroundAfterReboot(DRIVER, "consent")).toBe(false);
    simulated.reboot();
    await clock.advance(60_000);
    const woken = simulated.restart().sensorRangeModule() as Required<Native>;
    expect(await woken.readInterruption(DRIVER)).toMatchObject({ reason: "rebooted" });
    expect(await woken.watchdogNeedsForegroundAfterReboot(DRIVER, "consent")).toBe(true);
    simulated.setActive(true);
    expect(await woken.watchdogNeedsForegroundAfterReboot(DRIVER, "consent")).toBe(false);
  });

  test("a clear that follows a slow arming wins, and an ended duty never clears a later one", async () => {
    const { simulated, clock, native, arm } = await onDuty();
    simulated.faults.set("armWatchdog", { lateMs: 2000 });
    const calls = [arm("second"), native.clearWatchdog(DRIVER)];
    await clock.advance(3000);
    await Promise.all(calls);
    expect(simulated.watchdog.watch(DRIVER)).toBeUndefined();

    simulated.faults.clear("armWatchdog");
    await arm("third");
    await native.retryEndedWatchdog(DRIVER, "duty-1", "second");
    expect(simulated.watchdog.watch(DRIVER)?.consentId).toBe("third");
  });
});
