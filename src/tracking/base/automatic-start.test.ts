/*
 * Checks the two decisions behind a duty that starts by itself: whether a given trip may start
 * one, and which trip of today or yesterday the driver is on. Times are offsets from a fixed
 * `NOW`, and stored trips and ends go through the same functions that the app uses.
 */
import { id, trip } from "@tarvo/domain/delivery/testing/trip";
import { type DriverTrips, type TripDetail } from "@tarvo/domain/delivery/trips";
import { writeTrips } from "../../services/platform/trips-cache";
import { activeAssignedTrip, blockAutomaticStartsThrough, canAutoStart } from "./automatic-start";
import { lastDutyTripKey } from "./keys";
import { openTrackingDatabase } from "./testing/database";

const NOW = Date.parse("2026-03-02T09:00:00Z");
const HOUR = 3_600_000;
/**
 * Record times and the phone's clock agree here, so starts need no conversion.
 */
const phone = { now: NOW, phoneTime: (at: number) => at };

test("a trip starts a duty by itself once, and never one from before the last end", async () => {
  const { db, kv } = await openTrackingDatabase();
  // The present lies three hours after loading, because a stored end later than `now` would be
  // ignored.
  const later = { loadedAt: NOW, now: NOW + 3 * HOUR };
  const may = (tripStartedAt: number, hasDuty = false) =>
    canAutoStart(db, { subject: "driver", trip: "t", tripStartedAt, hasDuty, ...later });
  // With no end stored, the load time decides: a start 1 ms before it is refused unless a duty is
  // already open.
  expect([await may(NOW), await may(NOW - 1), await may(NOW - 1, true)]).toEqual([true, false, true]);

  await blockAutomaticStartsThrough(db, "driver", NOW + HOUR, later.now);
  // The earlier end must not pull the limit back from `NOW + HOUR`. A start exactly at the limit
  // stays blocked, even with an open duty, and 1 ms later is allowed.
  await blockAutomaticStartsThrough(db, "driver", NOW, later.now);
  expect([await may(NOW + HOUR, true), await may(NOW + HOUR + 1)]).toEqual([false, true]);
  await kv.set(lastDutyTripKey("driver"), "t");
  // This start is past the limit, so only the trip's earlier duty can refuse it.
  expect(await may(NOW + 2 * HOUR, true)).toBe(false);
});

const running = (number: number, hoursAgo = 1, changes: Partial<TripDetail> = {}) =>
  trip({
    id: id(number),
    date: "2026-03-02",
    status: "in_progress",
    startedAt: new Date(NOW - hoursAgo * HOUR).toISOString(),
    ...changes,
  });
const today = (trips: TripDetail[], changes: Partial<DriverTrips> = {}): DriverTrips => ({
  date: "2026-03-02",
  dispatchPhone: null,
  trips,
  ...changes,
});
const yesterdays = { date: "2026-03-01" };

// The 15-hour and 12-hour cases rely on `DRIVER_DUTY.maxMs` lying above 12 and at most at 15
// hours. A start in the future voids the whole answer, as does a trip listed on both days,
// although one good candidate is left.
test.each([
  { name: "the only one", answer: today([running(1), trip({ date: "2026-03-02" })]), found: id(1) },
  { name: "one of two", answer: today([running(1), running(2)]), found: null },
  { name: "one beside a forgotten one", answer: today([running(1, 15), running(2)]), found: id(2) },
  { name: "one not yet published", answer: today([running(1, 1, { publishedAt: null })]), found: null },
  { name: "one that starts later", answer: today([running(1), running(2, -1)]), found: null },
  {
    name: "one of a legacy driver",
    answer: today([running(1)], { dispatchDutyRequired: false }),
    found: null,
  },
  { name: "yesterday's", answer: today([]), before: [running(3, 12, yesterdays)], found: id(3) },
  { name: "one on both days", answer: today([running(3)]), before: [running(3, 1, yesterdays)], found: null },
])("the trip a driver is on: $name", async ({ answer, before, found }) => {
  const { db, kv } = await openTrackingDatabase();
  if (before) {
    await writeTrips(kv, "driver", yesterdays.date, today(before, yesterdays), NOW);
  }
  // The answer is passed in before it is cached, then read back from the cache, and both ways must
  // find the same trip.
  expect((await activeAssignedTrip(db, "driver", phone, answer))?.id ?? null).toBe(found);
  await writeTrips(kv, "driver", "2026-03-02", answer, NOW);
  expect((await activeAssignedTrip(db, "driver", phone))?.id ?? null).toBe(found);
});
