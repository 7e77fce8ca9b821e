import { type LocationFix, type LocationUpdateOptions } from "./location";
import { type Phone } from "./phone";
import { createSimulatedPhone } from "./simulated/phone";

const TASK = "positions";
const everySecond: LocationUpdateOptions = {
  accuracy: "best",
  timeIntervalMs: 1000,
  distanceIntervalM: 0,
  notice: { notificationTitle: "On duty", notificationBody: "" },
};

function setUp() {
  const simulated = createSimulatedPhone();
  const { location, clock } = simulated;
  const fixes: { at: number; fix: LocationFix }[] = [];
  const open = (): Phone => {
    const phone = simulated.restart();
    phone.location.defineTask(TASK, async (delivery) => {
      if ("locations" in delivery)
        for (const fix of delivery.locations ?? []) fixes.push({ at: clock.now(), fix });
    });
    return phone;
  };
  return { simulated, clock, service: location, fixes, open, phone: open() };
}

describe("on a build without the extension, fixes carry the satellites' time", () => {
  test.each([
    { clockIs: "1.2 s slow", offBy: -1200, age: 0 },
    { clockIs: "right", offBy: 0, age: 0 },
    { clockIs: "an hour slow", offBy: -60 * 60_000, age: 0 },
    { clockIs: "12 s fast", offBy: 12_000, age: 12_000 },
    { clockIs: "12 s fast, as the server says, too", offBy: 12_000, serverOffset: -12_700, age: 0 },
    { clockIs: "right, though an answer came late", offBy: 0, serverOffset: -5000, age: 0 },
  ])("a phone whose clock is $clockIs", async ({ offBy, age, serverOffset = 0 }) => {
    const { clock, service, fixes, phone } = setUp();
    service.extended = false;
    clock.setBy(offBy);
    phone.location.setServerOffset(serverOffset);
    await phone.location.startUpdates(TASK, everySecond);
    await clock.advance(3000);
    expect(fixes.map(({ at, fix }) => at - fix.timestamp)).toEqual([age, age, age]);
  });

  test("late batches keep the spacing of their fixes, and a corrected clock ends the correction", async () => {
    const { clock, service, fixes, phone } = setUp();
    service.extended = false;
    clock.setBy(-60_000);
    await phone.location.startUpdates(TASK, everySecond);
    await clock.advance(1000);
    service.delivery.lateMs = 4300;
    await clock.advance(6300);
    const [first, second, third] = fixes.map(({ fix }) => fix.timestamp);
    expect([second! - first!, third! - second!]).toEqual([1000, 1000]);

    service.delivery.lateMs = 0;
    clock.setBy(60_000);
    await clock.advance(30_000);
    const last = fixes.at(-1)!;
    expect(last.at - last.fix.timestamp).toBe(0);
  });
});

test("a start while the app is not in front fails and leaves nothing running", async () => {
  const { simulated, phone } = setUp();
  simulated.setActive(false);
  await expect(phone.location.startUpdates(TASK, everySecond)).rejects.toThrow("in front");
  expect(simulated.location.updates()).toBeNull();
});

test("a service that an earlier process left behind is stopped before it is started", async () => {
  const { clock, service, fixes, phone, open } = setUp();
  await phone.location.startUpdates(TASK, everySecond);
  service.fallSilent();
  const next = open();
  await next.location.startUpdates(TASK, everySecond);
  await clock.advance(2000);
  expect(fixes).toHaveLength(2);
});

test("a service that stays silent counts as stopped, but only where it can be started again", async () => {
  const { simulated, clock, service, phone, open } = setUp();
  await phone.location.startUpdates(TASK, everySecond);
  await clock.advance(5000);
  service.fallSilent();
  await clock.advance(9 * 60_000);
  expect(await phone.location.isUpdating(TASK)).toBe(true);
  await clock.advance(2 * 60_000);
  expect(await phone.location.isUpdating(TASK)).toBe(false);
  simulated.setActive(false);
  expect(await phone.location.isUpdating(TASK)).toBe(true);

  simulated.setActive(true);
  const next = open();
  expect(await next.location.isUpdating(TASK)).toBe(true);
  await clock.advance(3 * 60_000);
  expect(await next.location.isUpdating(TASK)).toBe(false);
  await next.location.stopUpdates(TASK);
  expect(service.updates()).toBeNull();
});
