/*
 * Runs whole working days on a phone whose clock is up to an hour ahead, to show that the wrong
 * time neither costs a trip its positions nor splits a shift. `openDay` sets the clock and opens
 * the app, and the steps then go through the runtime's queue.
 */
import { readDuty } from "../tracking/base/duty-record";
import { createWorkDay, HOUR, MINUTE, NORTH, salem } from "../tracking/testing/work-day";
import { makeEvent, type StepBody } from "./steps";

const SECOND = 1000;

/** The driver of a shift on a phone whose clock runs ahead, with trips that may leave. */
async function openDay(aheadMs: number) {
  const day = createWorkDay(salem);
  const { clock, subject, until } = day;
  for (const trip of day.trips) {
    // Clears the loading details, so that nothing about loading holds the trips back.
    Object.assign(trip, { loading: null, loadingGate: undefined, loadingCheck: undefined });
  }
  // The clock is set before the app opens, so the app starts with the wrong time.
  clock.setBy(aheadMs);
  const { tracking, delivering, db } = await day.openApp();
  const runtime = delivering.driverRuntime(subject);
  delivering.retainDriverRuntime();
  await clock.advance(SECOND);
  await until(tracking.recordDutyNoticeChoice(subject, "en", "read"));
  await clock.advance(MINUTE);
  const take = async (body: StepBody) => {
    const event = makeEvent(body, null, clock.now(), runtime.newId);
    await until(runtime.enqueue({ events: [{ body: event, holdUntil: null }] }));
    // Returns the time that the event itself carries, since the duty calls and expectations must
    // agree with it.
    return Date.parse(event.occurredAt);
  };
  return { ...day, tracking, db, take };
}

test.each([
  [0, "with a network"],
  [575 * SECOND, "with a network"],
  [HOUR, "with a network"],
  [575 * SECOND, "without one"],
  [HOUR, "without one"],
])("%i ms ahead, a trip that departs %s keeps all its positions", async (aheadMs, network) => {
  const day = await openDay(aheadMs);
  const { clock, phone, subject, until, tracking, take, duties } = day;
  const tripId = day.trips[0]!.id;
  // Set before the departure, so in the cases without a network the trip also starts offline.
  phone.setOnline(network === "with a network");
  const departedAt = await take({ type: "trip.started", tripId, odometer: null });
  await until(tracking.startDriverDuty(subject, tripId, departedAt));
  phone.truck.drive([{ to: NORTH, kmh: 60 }]);
  await clock.advance(9 * MINUTE);
  // The last two of the eleven minutes are online in every case, which gives an offline phone time
  // to send what it kept.
  phone.setOnline(true);
  await clock.advance(2 * MINUTE);
  const [duty] = duties();
  // The count is the same for every clock and network, and no position may have been retired.
  expect([duty!.positions.length, [...duty!.retired.values()]]).toEqual([44, []]);
});

test.each([0, 575 * SECOND, HOUR])(
  "%i ms ahead, a trip whose driver just sets off starts a shift by itself, and the next one goes on with it",
  async (aheadMs) => {
    const { clock, db, trips, take, tracking, until, subject } = await openDay(aheadMs);
    const [first, second] = trips;
    const setsOff = ({ id: tripId }: { id: string }) =>
      take({ type: "trip.started", tripId, odometer: null });
    // No duty is started by hand here, unlike in the test above: the step alone has to begin the
    // shift.
    const started = await setsOff(first!);
    await clock.advance(MINUTE);
    expect(await readDuty(db)).toMatchObject({ trip: first!.id, tracking: true, started });

    const end = await take({ type: "trip.completed", tripId: first!.id, odometer: null });
    await until(tracking.finishDriverDutyTrip(subject, first!.id, end));
    await clock.advance(MINUTE);
    await setsOff(second!);
    await clock.advance(MINUTE);
    // The trip has changed but `started` is still the first departure, so it is the same shift.
    expect(await readDuty(db)).toMatchObject({ trip: second!.id, tracking: true, started });
  },
);
