/*
 * Plays two working days against a simulated phone and server. The first follows one duty through
 * a dead network, a killed app, a reopening and an end that comes by itself, then compares the
 * server's records with the clock. The second leaves a driver's records on the phone while a
 * colleague is signed in, and checks that they go out only when he is back.
 */
import { type TrackingGrant } from "./base/grant";
import { queueTripPosition } from "./base/trip-position-queue";
import { createWorkDay, imran, MINUTE, NORTH, salem, YARD } from "./testing/work-day";

const times = (records: { recordedAt: string }[]) => records.map(({ recordedAt }) => Date.parse(recordedAt));
/**
 * Expects ascending times and compares each with the one before: 0, 15,000 and 45,000 give 30,000.
 */
const longestGap = (at: number[]) => Math.max(...at.slice(1).map((time, index) => time - at[index]!));

test("a whole shift reaches the server, through a dead network and an app that Android has ended", async () => {
  const day = createWorkDay(salem);
  const { clock, phone, subject, until, duties } = day;
  const { tracking, loadTrips } = await day.openApp();
  await loadTrips();
  await until(tracking.recordDutyNoticeChoice(subject, "en", "read"));
  await clock.advance(MINUTE);

  const trip = day.depart();
  await until(tracking.startDriverDuty(subject, trip.id, clock.now()));
  const isTracked = { active: true, tracking: true, noticeRead: true };
  expect(await until(tracking.dutyStatus(subject))).toEqual(isTracked);
  phone.truck.drive([{ to: NORTH, kmh: 60 }, { standMs: 6 * MINUTE }, { to: YARD, kmh: 70 }]);
  phone.setActive(false);
  await clock.advance(3 * MINUTE);
  phone.setOnline(false);
  await clock.advance(5 * MINUTE);
  phone.setOnline(true);
  await clock.advance(2 * MINUTE);
  const [duty] = duties();
  // Three minutes online, five offline and two online make 600 seconds, which is 40 positions at
  // one every 15 seconds. Nothing from the dead network is missing.
  expect(duty!.positions).toHaveLength(40);
  expect(longestGap(times(duty!.positions))).toBe(15_000);

  phone.kill();
  await clock.advance(2 * MINUTE);
  expect(phone.notices.showing()).toMatchObject([
    { title: "Tracking interrupted", body: expect.stringContaining("Open Tarvo to resume sharing") },
  ]);
  expect(phone.location.updates()).toBeNull();

  const reopened = await day.openApp();
  await until(reopened.tracking.reconcileTrackingState(subject));
  expect(await until(reopened.tracking.dutyStatus(subject))).toEqual(isTracked);
  expect(phone.notices.showing()).toEqual([]);
  await clock.advance(MINUTE);
  await until(reopened.tracking.finishDriverDutyTrip(subject, trip.id));
  phone.setActive(false);
  // One minute more than the half hour after which the shift ends by itself once its trip is
  // finished.
  await clock.advance(31 * MINUTE);
  expect(phone.location.updates()).toBeNull();
  expect(phone.secure.has("tarvo.driver.tripLocationConsent")).toBe(false);

  phone.setActive(true);
  await until(reopened.tracking.flushTripPositions(subject));
  expect(duties()).toHaveLength(1);
  // The app is killed at 05:11, but the gap is noted at 05:13, when it is opened again. The trip
  // is finished at 05:14 and the end follows at 05:44, thirty minutes later, although the clock
  // has run on to 05:45.
  expect(duty!.transitions.map(({ kind, recordedAt }) => `${recordedAt.slice(11, 19)} ${kind}`)).toEqual([
    "05:01:00 start",
    "05:01:00 tracking_off",
    "05:01:00 trip_start",
    "05:01:00 tracking_on",
    "05:13:00 tracking_off",
    "05:13:00 tracking_on",
    "05:14:00 trip_finish",
    "05:14:00 tracking_off",
    "05:14:00 tracking_on",
    "05:44:00 end",
  ]);
  expect(duty!.retired.size).toBe(0);
  expect(await until(reopened.tracking.dutyStatus(subject))).toEqual({
    ...isTracked,
    active: false,
    tracking: false,
    endedByItself: true,
  });
});

test("what a driver leaves unsent on the phone waits for him, whoever signs in meanwhile", async () => {
  const { clock, phone, subject, until, duties, platform, requests, openApp, depart } = createWorkDay(salem);
  const { tracking, loadTrips, db, services } = await openApp();
  await loadTrips();
  await until(tracking.recordDutyNoticeChoice(subject, "en", "read"));
  await clock.advance(MINUTE);
  const trip = depart();
  await loadTrips();
  phone.truck.drive([{ to: NORTH, kmh: 60 }]);
  await clock.advance(MINUTE);
  // From here on nothing can leave the phone, so a crash, the end of the duty and a position
  // shared for the trip alone all stay behind.
  phone.setOnline(false);
  phone.crash();
  await clock.advance(MINUTE);
  const sharedAlone = { subject, tripId: trip.id } as TrackingGrant;
  const fix = { recordedAt: clock.now(), lat: 24.7, lng: 46.7, accuracyMeters: 8 };
  await queueTripPosition(db, sharedAlone, services.phone.random.uuid(), fix);
  await until(tracking.endDriverDutySession(subject));

  const other = await openApp({ signedIn: imran });
  phone.setOnline(true);
  // Only requests made after the colleague has signed in count. Three passes a minute apart give
  // leftovers several chances to slip out.
  const before = requests.length;
  for (let pass = 0; pass < 3; pass += 1) {
    await until(other.tracking.flushTripPositions(imran.sub));
    await clock.advance(MINUTE);
  }
  const bodies = requests.slice(before).map(({ path, body }) => path + body);
  expect(bodies.filter((body) => body.includes(trip.id) || body.includes("dutyId"))).toEqual([]);

  const back = await openApp();
  await until(back.tracking.flushTripPositions(subject));
  expect(duties()[0]!.transitions.at(-1)?.kind).toBe("end");
  // The duty's end, the crash and the single trip position have all arrived under their own
  // driver.
  expect([platform.data.crashes.size, platform.data.tripPositions.size]).toEqual([1, 1]);
});
