import { faults } from "../../standin/misbehaviour";
import { readDuty } from "../tracking/base/duty-record";
import { createWorkDay, HOUR, imran, MINUTE, NORTH, salem } from "../tracking/testing/work-day";
import { makeEvent, type StepBody } from "./steps";
import { isFor } from "./testing/open-day";

const SECOND = 1000;

type Day = Awaited<ReturnType<typeof openDay>>;

/** The driver of a shift on a phone whose clock runs ahead, with trips that may leave. */
async function openDay(aheadMs = 0) {
  const day = createWorkDay(salem);
  const { clock, subject, until } = day;
  for (const trip of day.trips) {
    Object.assign(trip, { loading: null, loadingGate: undefined, loadingCheck: undefined });
  }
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
    return Date.parse(event.occurredAt);
  };
  return { ...day, tracking, runtime, db, take };
}

test.each([
  [0, "with a network"],
  [575 * SECOND, "with a network"],
  [HOUR, "with a network"],
  [575 * SECOND, "without one"],
  [HOUR, "without one"],
])("%i ms ahead, a trip that departs %s keeps all its positions", async (aheadMs, network) => {
  const day = await openDay(aheadMs);
  const { clock, phone, take, duties } = day;
  const tripId = day.trips[0]!.id;
  phone.setOnline(network === "with a network");
  await take({ type: "trip.started", tripId, odometer: null });
  phone.truck.drive([{ to: NORTH, kmh: 60 }]);
  await clock.advance(9 * MINUTE);
  phone.setOnline(true);
  await clock.advance(2 * MINUTE);
  const [duty] = duties();
  expect([duty!.positions.length, [...duty!.retired.values()]]).toEqual([44, []]);
});

test.each([0, 575 * SECOND, HOUR])(
  "%i ms ahead, a trip whose driver just sets off starts a shift by itself, and the next one goes on with it",
  async (aheadMs) => {
    const { clock, db, trips, take } = await openDay(aheadMs);
    const [first, second] = trips;
    const setsOff = ({ id: tripId }: { id: string }) =>
      take({ type: "trip.started", tripId, odometer: null });
    const started = await setsOff(first!);
    await clock.advance(MINUTE);
    expect(await readDuty(db)).toMatchObject({ trip: first!.id, tracking: true, started });

    await take({ type: "trip.completed", tripId: first!.id, odometer: null });
    await clock.advance(MINUTE);
    await setsOff(second!);
    await clock.advance(MINUTE);
    expect(await readDuty(db)).toMatchObject({ trip: second!.id, tracking: true, started });
  },
);

test.each<[string, (day: Day) => unknown]>([
  ["has not heard of the departure", ({ phone }) => phone.setOnline(false)],
  [
    "has told nothing since the departure",
    ({ platform }) =>
      platform.misbehave(faults.unreachable, { when: ({ url }) => url.includes("/v1/me/trips?") }),
  ],
])(
  "a shift that is ended and started again on the way watches its trip, also when the server %s",
  async (_what, goDark) => {
    const day = await openDay();
    const { clock, subject, until, tracking, take, db, trips } = day;
    const tripId = trips[0]!.id;
    await goDark(day);
    await take({ type: "trip.started", tripId, odometer: null });
    await clock.advance(5 * MINUTE);
    await until(tracking.stopDriverDuty(subject));
    await clock.advance(MINUTE);
    await until(tracking.startDriverDuty(subject, tripId));
    expect(await readDuty(db)).toMatchObject({ trip: tripId, tracking: true });
  },
);

test.each([
  ["completed", "his trip", "goes on", [0]],
  ["cancelled", "his trip", "has ended", [0]],
  ["completed", "his trip and he never finished the one before", "goes on", [0, 1]],
  ["cancelled", "his trip and he never finished the one before", "has ended", [0, 1]],
  ["completed", "his trip of tomorrow", "goes on", [2]],
  ["cancelled", "his trip of tomorrow", "has ended", [2]],
])(
  "a driver with the phone in his pocket is recorded for five minutes at most once the office has %s %s, and it hears that his shift %s",
  async (status, _which, shift, departures) => {
    const { clock, phone, take, trips, duties } = await openDay();
    for (const number of departures) {
      await take({ type: "trip.started", tripId: trips[number]!.id, odometer: null });
      await clock.advance(SECOND);
    }
    phone.truck.drive([{ to: NORTH, kmh: 60 }]);
    phone.setActive(false);
    await clock.advance(7 * MINUTE);
    expect(phone.location.updates()).not.toBeNull();
    const completedAt = status === "completed" ? new Date(clock.now()).toISOString() : null;
    Object.assign(trips[departures.at(-1)!]!, { status, completedAt });
    await clock.advance(5 * MINUTE);
    expect(phone.location.updates()).toBeNull();
    const hasEnded = duties()[0]!.transitions.some(({ kind }) => kind === "end");
    expect(hasEnded).toBe(shift === "has ended");
  },
);

test("a driver who puts the phone away just after the office has cancelled his trip is recorded for five minutes at most", async () => {
  const { clock, phone, take, trips } = await openDay();
  await take({ type: "trip.started", tripId: trips[0]!.id, odometer: null });
  phone.truck.drive([{ to: NORTH, kmh: 60 }]);
  await clock.advance(7 * MINUTE);
  trips[0]!.status = "cancelled";
  await clock.advance(2 * MINUTE);
  expect(phone.location.updates()).not.toBeNull();
  phone.setActive(false);
  await clock.advance(3 * MINUTE);
  expect(phone.location.updates()).toBeNull();
});

/** How a driver comes to be recorded for a trip that his pages don't show as under way. */
const unseenTrips: Record<string, (day: Day) => Promise<unknown>> = {
  "whose departure was refused": refuseDeparture,
  "who has deleted his refused departure": async (day) => {
    await refuseDeparture(day);
    await day.until(day.runtime.discard(day.runtime.getSnapshot().rejected[0]!.id));
  },
  "whose departure was refused and who has a photo that never leaves": async (day) => {
    await refuseDeparture(day);
    const { platform, runtime, trips, until } = day;
    platform.misbehave(faults.failing(), { when: isFor("/v1/me/photos/upload-url") });
    const stop = { tripId: trips[0]!.id, stopId: trips[0]!.stops[0]!.id };
    const place = { lat: 24.7, lng: 46.7, accuracyM: null, capturedAt: null };
    const photo = { clientId: runtime.newId(), uri: "1.jpg", bytes: 9, stage: "loading" as const };
    await until(
      runtime.enqueue({ photos: [{ photo: { ...photo, ...stop, ...place }, holdUntil: null }], events: [] }),
    );
  },
  "whose trip was given away by mistake and taken back": async ({ clock, take, trips }) => {
    const trip = trips[0]!;
    const { driver } = trip;
    await take({ type: "trip.started", tripId: trip.id, odometer: null });
    trip.driver = { code: imran.employeeCode!, name: imran.nameAr, nameEn: imran.nameEn };
    await clock.advance(6 * MINUTE);
    trip.driver = driver;
  },
};

async function refuseDeparture({ clock, platform, take, trips }: Day): Promise<void> {
  platform.misbehave(faults.failing(422), { when: isFor("/v1/me/trip-events"), times: 1 });
  await take({ type: "trip.started", tripId: trips[0]!.id, odometer: null });
  await clock.advance(SECOND);
}

test.each(
  Object.entries(unseenTrips).flatMap(([who, depart]) => [
    { who, depart, where: "in his pocket", inFront: false },
    { who, depart, where: "open beside him", inFront: true },
  ]),
)(
  "a driver $who isn't recorded any more, with the phone $where, once the office has cancelled the trip",
  async ({ depart, inFront }) => {
    const day = await openDay();
    const { clock, phone, trips } = day;
    await depart(day);
    phone.truck.drive([{ to: NORTH, kmh: 60 }]);
    if (!inFront) phone.setActive(false);
    await clock.advance(7 * MINUTE);
    expect(phone.location.updates()).not.toBeNull();
    trips[0]!.status = "cancelled";
    await clock.advance(6 * MINUTE);
    expect(phone.location.updates()).toBeNull();
  },
);

test("a phone in the pocket asks for no trips between two of them, though it records", async () => {
  const { clock, phone, requests, take, trips } = await openDay();
  const tripId = trips[0]!.id;
  await take({ type: "trip.started", tripId, odometer: null });
  await clock.advance(MINUTE);
  await take({ type: "trip.completed", tripId, odometer: null });
  await clock.advance(MINUTE);
  phone.truck.drive([{ to: NORTH, kmh: 60 }]);
  phone.setActive(false);
  requests.length = 0;
  await clock.advance(20 * MINUTE);
  expect(phone.location.updates()).not.toBeNull();
  expect(requests.map(({ path }) => path)).not.toContain("/v1/me/trips");
});

test.each([
  ["who has no shift yet", 0],
  ["whose shift waits between two trips", 1],
])(
  "a driver %s reads in the pocket that he isn't recorded on a trip that the server says is under way",
  async (_who, done) => {
    const { clock, phone, take, trips } = await openDay();
    for (const { id: tripId } of trips.slice(0, done)) {
      await take({ type: "trip.started", tripId, odometer: null });
      await clock.advance(MINUTE);
      await take({ type: "trip.completed", tripId, odometer: null });
      await clock.advance(MINUTE);
    }
    phone.setActive(false);
    const startedAt = new Date(clock.now()).toISOString();
    Object.assign(trips[done]!, { status: "in_progress", startedAt });
    phone.setOnline(false);
    await clock.advance(SECOND);
    phone.setOnline(true);
    await clock.advance(MINUTE);
    expect(phone.notices.showing()).toMatchObject([{ title: "Tracking interrupted" }]);
  },
);

test("a shift begun by hand goes on in the pocket while the office tidies up, and takes its trip once the phone is out", async () => {
  const { clock, phone, subject, until, tracking, db, trips } = await openDay();
  const [forgotten, trip] = trips;
  const startedAt = new Date(clock.now()).toISOString();
  for (const one of [forgotten!, trip!]) Object.assign(one, { status: "in_progress", startedAt });
  await clock.advance(MINUTE);
  phone.setActive(false);
  phone.setActive(true);
  await clock.advance(MINUTE);
  await until(tracking.startDriverDuty(subject));
  phone.truck.drive([{ to: NORTH, kmh: 60 }]);
  phone.setActive(false);
  forgotten!.status = "cancelled";
  await clock.advance(6 * MINUTE);
  expect(phone.location.updates()).not.toBeNull();
  phone.setActive(true);
  await clock.advance(MINUTE);
  expect(await readDuty(db)).toMatchObject({ trip: trip!.id, tracking: true });
});

test("a shift started again while the phone trusts none of its saved trips watches the trip once it hears of it", async () => {
  const { clock, phone, subject, until, tracking, take, db, trips } = await openDay(2 * HOUR);
  const tripId = trips[0]!.id;
  await take({ type: "trip.started", tripId, odometer: null });
  phone.setOnline(false);
  clock.setBy(-2 * HOUR);
  await until(tracking.stopDriverDuty(subject));
  await clock.advance(MINUTE);
  await until(tracking.startDriverDuty(subject, tripId));
  phone.setOnline(true);
  await clock.advance(MINUTE);
  expect(await readDuty(db)).toMatchObject({ trip: tripId, tracking: true });
});
