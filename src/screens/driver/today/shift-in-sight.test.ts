/*
 * Checks `mustSeeShift` against what was told of the shift last and three states of a trip with
 * two stops.
 */
import { stop, trip } from "@tarvo/domain/delivery/testing/trip";
import { mustSeeShift } from "./shift-in-sight";

const planned = trip({ stops: [stop(1), stop(2)] });
const departed = trip({ status: "in_progress", stops: [stop(1), stop(2)] });
const underWay = trip({ status: "in_progress", stops: [stop(1, { status: "delivered" }), stop(2)] });

// With `driver.duty.off` the trip decides: `departed` has no stop done and gives true, `underWay`
// has one delivered and gives false, and `planned` isn't in progress.
test.each([
  ["a shift that isn't tracked", "driver.duty.trackingOff", underWay, true],
  ["a shift that the departure may have started", "driver.duty.off", departed, true],
  ["a shift that the driver has ended on the road", "driver.duty.off", underWay, false],
  ["no shift before the departure", "driver.duty.off", planned, false],
  ["a tracked shift", "driver.duty.on", departed, false],
  ["a driver without shifts", false, departed, false],
] as const)("%s: stays in sight: %4$s", (_name, told, one, expected) => {
  expect(mustSeeShift(told, one)).toBe(expected);
});
