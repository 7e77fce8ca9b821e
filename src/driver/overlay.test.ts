/*
 * Checks how a driver's waiting steps and the server's answers change a trip. `steps` parses plain
 * bodies with the real event schema and numbers them by position, so an expected `time(n)` points
 * at the step with index n in the same call. Results go through `applyPending`, `settleEvent` or
 * `settleDays`. Where nothing may change, the tests compare with `toBe`, since returning the very
 * same object is part of what they check.
 */
import { type TripEventInput, TripEventSchema } from "@tarvo/domain/delivery/events";
import { id, stop, trip } from "@tarvo/domain/delivery/testing/trip";
import { type TripDetail, type TripStop } from "@tarvo/domain/delivery/trips";
import { type EventAnswer } from "../services/platform/outcomes";
import { settleDays } from "./days";
import { applyPending, settleEvent } from "./overlay";
import { type StepBody } from "./steps";

/** Steps of trip 900, one minute apart from 08:00. */
const steps = (...bodies: StepBody[]) =>
  bodies.map((body, index) =>
    TripEventSchema.parse({ clientId: id(500 + index), occurredAt: time(index), ...body } as TripEventInput),
  );
/**
 * Padding keeps the text a valid time for minutes 0 to 59: `time(2)` is 08:02.
 */
const time = (minute: number) => `2026-03-01T08:${String(minute).padStart(2, "0")}:00.000Z`;
/**
 * Has to be the id that `trip()` gives by default, since a step with another trip id is ignored.
 */
const tripId = id(900);
const at = (number: number) => ({ tripId, stopId: id(number) });
/**
 * `partial` is true and the receiver is named so that a test can see both carried over to the
 * stop.
 */
const delivered = (number: number): StepBody => ({
  type: "stop.delivered",
  ...at(number),
  receiverName: "Saad",
  noSignatureReason: "other",
  noPhotoReason: "other",
  partial: true,
});

// Some steps are there to be ignored: the waiver at 1, since the stop is loaded already; the
// second departure at 5, since the driver has arrived; the failure at 7, since stop 1 is
// delivered; and the loading at 10, since the trip was completed at 9.
test("a whole day of waiting steps shows as if the server had taken them", () => {
  const planned = trip({ stops: [stop(1), stop(2), stop(3, { status: "skipped" })] });
  const shown = applyPending(
    planned,
    steps(
      { type: "stop.loaded", ...at(1) },
      { type: "stop.load_waived", ...at(1), reason: "other" },
      { type: "trip.started", tripId },
      { type: "stop.en_route", ...at(1) },
      { type: "stop.arrived", ...at(1) },
      { type: "stop.en_route", ...at(1) },
      delivered(1),
      { type: "stop.failed", ...at(1), reason: "refused" },
      { type: "stop.failed", ...at(2), reason: "damaged", note: "Wet" },
      { type: "trip.completed", tripId },
      { type: "stop.loaded", ...at(2) },
    ),
  );
  // Each time is the index of the step that took effect: start 2, arrival 4, delivery 6, failure
  // 8, completion 9. Only one stop counts as loaded, because stop 2 was loaded after the trip had
  // closed.
  expect(shown).toEqual({
    ...planned,
    status: "completed",
    startedAt: time(2),
    completedAt: time(9),
    stops: [
      stop(1, {
        status: "delivered",
        loadedAt: time(0),
        arrivedAt: time(4),
        completedAt: time(6),
        partial: true,
        receivedBy: "Saad",
      }),
      stop(2, { status: "failed", completedAt: time(8), failureReason: "damaged", failureNote: "Wet" }),
      stop(3, { status: "skipped" }),
    ],
    counts: { stops: 3, pending: 0, delivered: 1, failed: 1, skipped: 1, loaded: 1, unpinned: 0 },
  });
});

/**
 * A trip already under way, so that no step can change it merely by starting it.
 */
const moving = { status: "in_progress", startedAt: time(0) } as const;
// The cases leave by different ways: the checks at the top of `applyEvent`, a stop that isn't
// found, a stop that is closed or stays as it was, and a load issue on a trip without a gate.
test.each<{ name: string; from?: Partial<TripDetail>; step: StepBody }>([
  { name: "a step of another trip", step: { type: "trip.started", tripId: id(901) } },
  { name: "a stop that left the trip", step: delivered(7) },
  {
    name: "a stop that the server has closed",
    from: { stops: [stop(1, { status: "failed" })] },
    step: delivered(1),
  },
  {
    name: "a departure to where the driver has arrived",
    from: { ...moving, stops: [stop(1, { status: "arrived" })] },
    step: { type: "stop.en_route", ...at(1) },
  },
  { name: "a cancelled trip", from: { status: "cancelled" }, step: { type: "trip.completed", tripId } },
  { name: "a delivery behind the loading gate", from: { loadingGate: "ready" }, step: delivered(1) },
  {
    name: "a load issue without a gate",
    step: { type: "trip.load_issue", tripId, kind: "extra", item: "Sand" },
  },
])("$name leaves the very same trip", ({ from, step }) => {
  // `toEqual` would also pass for a copy with equal counts; `toBe` proves that no new object was
  // made.
  const before = trip(from);
  expect(applyPending(before, steps(step))).toBe(before);
});

test("any step at a stop but loading starts a planned trip", () => {
  // All three are built in one call, so the departure carries `time(2)` even when it is applied
  // alone below.
  const [loaded, waived, left] = steps(
    { type: "stop.loaded", ...at(1) },
    { type: "stop.load_waived", ...at(1), reason: "other" },
    { type: "stop.en_route", ...at(1) },
  );
  for (const step of [loaded!, waived!]) {
    // A waiver sets `loadedAt` just as loading does, and neither gives the trip a start.
    const shown = { status: "planned", startedAt: null, stops: [{ loadedAt: step.occurredAt }] };
    expect(applyPending(trip(), [step])).toMatchObject(shown);
  }
  const shown = { status: "in_progress", startedAt: time(2), stops: [{ status: "en_route" }] };
  expect(applyPending(trip(), [left!])).toMatchObject(shown);
});

test("a checked departure opens the loading gate for the steps behind it, a reported issue shuts it", () => {
  const loadingCheck = { manifestVersion: "a".repeat(64), revision: 4 };
  const gated = trip({ loadingGate: "ready", loadingCheck });
  const departure: StepBody = { type: "trip.started", tripId, loadingCheck };
  // The delivery counts only because the departure in front of it has put the trip under way; the
  // table above shows that the gate stops it alone.
  expect(applyPending(gated, steps(departure, delivered(1))).counts.delivered).toBe(1);
  const issue: StepBody = { type: "trip.load_issue", tripId, kind: "missing", item: "Cement" };
  // With the issue first, the gate is already "discrepancy" when the departure comes, so the trip
  // stays planned.
  expect(applyPending(gated, steps(issue, departure))).toMatchObject({
    status: "planned",
    loadingGate: "discrepancy",
  });
});

describe("the server's answer to a step", () => {
  // Says nothing about trip or stop, so each test overrides just the fields it is about.
  const answer: EventAnswer = {
    clientId: id(500),
    applied: true,
    reason: null,
    tripStatus: null,
    stopStatus: null,
    clockSkew: false,
  };
  const [event] = steps(delivered(1));
  const changed = (stops: TripStop[]) => stops.map(({ status, completedAt }) => [status, completedAt]);

  test("settles the step, and what it says of trip and stop holds even when it did not apply", () => {
    // The step closes the stop at `time(0)`, and the answer's status then agrees with it.
    const applied = settleEvent(trip(moving), event!, { ...answer, stopStatus: "delivered" });
    expect(changed(applied.stops)).toEqual([["delivered", time(0)]]);
    // The step itself isn't laid over the trip here, so the stop becomes skipped without a
    // completion time, while the counts still follow the new status.
    const refused = { ...answer, applied: false, tripStatus: "cancelled", stopStatus: "skipped" } as const;
    const forced = settleEvent(trip(moving), event!, refused);
    expect([forced.status, forced.counts.skipped, ...changed(forced.stops)]).toEqual([
      "cancelled",
      1,
      ["skipped", null],
    ]);
    // The stop is pending already and the answer names no trip status, so there is nothing to
    // copy.
    const same = trip(moving);
    expect(settleEvent(same, event!, { ...answer, applied: false, stopStatus: "pending" })).toBe(same);
  });

  test("settles a step that had arrived before, too", () => {
    const [loaded] = steps({ type: "stop.loaded", ...at(1) });
    // `applied` is false for a duplicate, yet the loading must show. The status "pending" fits a
    // loaded stop and takes nothing away from it.
    const again = { ...answer, applied: false, reason: "duplicate", stopStatus: "pending" } as const;
    expect(settleEvent(trip(), loaded!, again).counts.loaded).toBe(1);
  });

  test("changes that trip's day only", () => {
    const other = trip({ id: id(901) });
    const day = (...trips: TripDetail[]) => ({
      savedAt: 5,
      fresh: true,
      data: { date: "2026-03-01", trips, dispatchPhone: null },
    });
    // The empty day comes first and the other trip stands before the right one, so the search has
    // to pass both.
    const days = { "2026-02-28": day(), "2026-03-01": day(other, trip(moving)) };
    const settled = settleDays(days, event!, answer);
    expect(settled).toMatchObject({ date: "2026-03-01", day: { savedAt: 5 } });
    // The neighbour stays the same object, and the days handed in keep their old counts.
    expect(settled?.day.data.trips[0]).toBe(other);
    expect(settled?.day.data.trips[1]?.counts.delivered).toBe(1);
    expect(days["2026-03-01"].data.trips[1]?.counts.delivered).toBe(0);
    expect(settleDays({ "2026-02-28": day(other) }, event!, answer)).toBeNull();
  });
});
