import { type LocationFix, type LocationUpdateOptions } from "./location";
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
  const fixes: LocationFix[] = [];
  const phone = simulated.restart();
  phone.location.defineTask(TASK, async (delivery) => {
    if ("locations" in delivery) fixes.push(...(delivery.locations ?? []));
    return true;
  });
  return { simulated, clock, service: location, fixes, phone };
}

test("a start while the app is not in front fails and leaves nothing running", async () => {
  const { simulated, phone } = setUp();
  simulated.setActive(false);
  await expect(phone.location.startUpdates(TASK, everySecond)).rejects.toThrow("in front");
  expect(simulated.location.updates()).toBeNull();
});

test("a service that stays silent counts as stopped, but only where it can be started again", async () => {
  const { simulated, clock, service, fixes, phone } = setUp();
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
  fixes.length = 0;
  await phone.location.startUpdates(TASK, everySecond);
  await clock.advance(2000);
  expect(fixes).toHaveLength(2);
  service.fallSilent();
  await clock.advance(11 * 60_000);
  await phone.location.stopUpdates(TASK);
  expect(service.updates()).toBeNull();
});
