/*
 * Follows a driver's shift through the calls that the app makes, on a simulated phone, server and
 * clock. readyForDuty opens an app whose driver has read the notice, and onDuty lets a trip depart
 * so that a duty starts by itself. The tests then change the phone, the trip or the clock and
 * compare what the driver sees, what the phone has stored and what the server was told. Trips are
 * live objects of the server: a change to one reaches the phone only with loadTrips. Retries and
 * deadlines come due only as the clock is advanced.
 */
import { riyadhToday } from "@tarvo/domain/foundation/riyadh-time";
import { faults } from "../../standin/misbehaviour";
import { type Phone } from "../device/phone";
import { readDuty } from "./base/duty-record";
import { readDutyTrace } from "./base/duty-trace";
import { readGrant, type TrackingGrant } from "./base/grant";
import { dutyNoticeKey, pilotNoticeKey } from "./base/keys";
import { queueTripPosition } from "./base/trip-position-queue";
import { createWorkDay, HOUR, imran, MINUTE, NORTH, salem, type WorkApp, YARD } from "./testing/work-day";

/**
 * The order matters: the trips are loaded and the notice is read before anything departs, because
 * a trip that was under way earlier starts no duty. The phone can be replaced through the
 * argument, which has to happen before the app is opened.
 */
async function readyForDuty(changed?: (phone: Phone) => Phone) {
  const day = createWorkDay(salem);
  const app = await day.openApp({ changed });
  await app.loadTrips();
  await day.until(app.tracking.recordDutyNoticeChoice(day.subject, "en", "read"));
  // Puts a minute between the answer to the notice and whatever a test does next, so a departure
  // is clearly later.
  await day.clock.advance(MINUTE);
  const causes = async ({ db }: WorkApp = app) =>
    (await readDutyTrace(db, day.subject)).map(({ cause }) => cause);
  return { ...day, ...app, app, causes };
}

/**
 * Never calls startDriverDuty: the trip departs on the server, and loading the trips starts the
 * duty. The status is checked here, so a duty that doesn't start fails in the setup and not in a
 * later expectation. The trip it returns is the server's own record, which tests change to
 * complete or cancel it.
 */
async function onDuty(changed?: (phone: Phone) => Phone) {
  const world = await readyForDuty(changed);
  const { tracking, subject, until } = world;
  const trip = world.depart();
  await world.loadTrips();
  expect(await until(tracking.dutyStatus(subject))).toMatchObject({ active: true, tracking: true });
  return { ...world, trip };
}
type World = Awaited<ReturnType<typeof onDuty>>;

// Each row gives the reason, the text of the notice and the change that stops sharing. The text is
// null where notifications are refused, as the phone can't show one then.
test.each([
  ["location_disabled", "Location is off", (phone) => (phone.location.enabled = false)],
  ["permission_lost", "Allow location: All the time", (phone) => (phone.permissions.location = "refused")],
  [
    "approximate_location",
    "Precise location is off",
    (phone) => (phone.permissions.location = "approximate"),
  ],
  ["notification_denied", null, (phone) => (phone.permissions.notifications = "refused")],
  [
    "foreground_notice_missing",
    "Sharing notification is missing",
    (phone) => (phone.location.notice = "never"),
  ],
] as [string, string | null, (phone: ReturnType<typeof createWorkDay>["phone"]) => unknown][])(
  "when sharing stops for %s, the driver learns it and the server is told; it goes on once that is mended",
  async (reason, text, breakIt) => {
    const { clock, phone, tracking, subject, until, duties, platform } = await onDuty();
    // With the app in the background the driver can learn of it only through a notice.
    phone.setActive(false);
    breakIt(phone);
    await clock.advance(2 * MINUTE);
    if (text) expect(phone.notices.showing()).toMatchObject([{ body: expect.stringContaining(text) }]);

    phone.setActive(true);
    const status = await until(tracking.dutyStatus(subject));
    expect(status).toMatchObject({ active: true, tracking: false, interruptionReason: reason });
    await until(tracking.flushTripPositions(subject));
    // The minute between the two flushes gives records that the first one left behind another
    // chance to leave.
    await clock.advance(MINUTE);
    await until(tracking.flushTripPositions(subject));
    expect(duties()[0]?.transitions.at(-1)?.kind).toBe("tracking_off");
    expect([...platform.data.diagnostics.values()]).toMatchObject([{ kind: "tracking_interrupted", reason }]);

    // Mends everything that a row can have broken, so one step serves the whole table.
    Object.assign(phone.permissions, { location: "granted", notifications: "granted" });
    Object.assign(phone.location, { enabled: true, notice: 0 });
    await until(tracking.retryDriverDuty(subject));
    // Compares the whole status, so a reason left over from the interruption would fail here.
    expect(await until(tracking.dutyStatus(subject))).toEqual({
      active: true,
      tracking: true,
      noticeRead: true,
    });
    expect(phone.notices.showing()).toEqual([]);
  },
);

test.each<[string, string, (phone: World["phone"]) => unknown]>([
  ["location is off", "openLocation", (phone) => (phone.location.enabled = false)],
  [
    "the app may not ask any more",
    "openApp",
    (phone) => (phone.permissions.notifications = "refusedForGood"),
  ],
])("who resumes sharing while %s is led to the setting", async (_what, screen, breakIt) => {
  const { phone, tracking, subject, until } = await onDuty();
  breakIt(phone);
  // Resuming can't succeed by itself in either row: only the driver can switch location on, and a
  // permission refused for good brings up no more question. The call therefore opens the screen
  // where he can change it, once.
  await until(tracking.retryDriverDuty(subject));
  expect(phone.module.opened).toEqual([screen]);
});

test("a phone that shows its notice but has forgotten the duty is asked to record again", async () => {
  let hasForgotten = false;
  const { clock, tracking, subject, until, duties } = await onDuty((phone) => {
    const location: typeof phone.location = {
      ...phone.location,
      // Plays a phone that still runs its service but returns no duty when asked. Only the answer
      // changes, so the app can't notice it from anything else.
      getTarvoDutyRequestStateAsync: async () =>
        hasForgotten ? null : phone.location.getTarvoDutyRequestStateAsync!(),
      // Starting the updates again is the only thing that clears the flag, so the last check of
      // hasForgotten proves that the app did start them.
      startUpdates: async (task, options) => {
        hasForgotten = false;
        await phone.location.startUpdates(task, options);
      },
    };
    return { ...phone, location };
  });
  await clock.advance(MINUTE);
  hasForgotten = true;
  // This look discovers the loss and reports it; recording comes back within the minute that
  // follows.
  expect(await until(tracking.dutyStatus(subject))).toMatchObject({ active: true, tracking: false });
  await clock.advance(MINUTE);
  expect(await until(tracking.dutyStatus(subject))).toMatchObject({ active: true, tracking: true });
  expect(hasForgotten).toBe(false);
  const kinds = duties()[0]!.transitions.map(({ kind }) => kind);
  expect(kinds.slice(-2)).toEqual(["tracking_off", "tracking_on"]);
});

test("a service that Android has ended records again as soon as the driver looks at his shift", async () => {
  const { clock, phone, tracking, subject, until } = await onDuty();
  phone.location.endService();
  // The first look still finds the service gone, but it also sets off the restart. One second
  // later updates run again, without the minute that a retry would take.
  expect(await until(tracking.dutyStatus(subject))).toMatchObject({ active: true, tracking: false });
  await clock.advance(1000);
  expect(phone.location.updates()).not.toBeNull();
  expect(await until(tracking.dutyStatus(subject))).toMatchObject({ active: true, tracking: true });
});

test("as long as nothing watches over sharing, the driver sees it", async () => {
  const { clock, phone, tracking, subject, until } = await readyForDuty();
  // Reconciles first, because that is where the watchdog gets another try; the status is read
  // afterwards.
  const status = async () => {
    await until(tracking.reconcileTrackingState(subject));
    return until(tracking.dutyStatus(subject));
  };
  phone.faults.set("armWatchdog", "fail");
  await until(tracking.startDriverDuty(subject));
  // Sharing goes on without a watchdog, and the status only adds a warning. Once it can be armed
  // again the whole status is compared, which shows that the warning has gone.
  expect(await status()).toMatchObject({ tracking: true, watchdogUnavailable: true });
  phone.faults.clear("armWatchdog");
  await clock.advance(MINUTE);
  expect(await status()).toEqual({ active: true, tracking: true, noticeRead: true });
});

test.each([
  ["arrives once the server takes it", "internal_error", 1],
  ["is given up when the server finds it invalid again and again", "invalid_notice_receipt", 0],
])("an answer to the notice that was refused %s", async (_what, code, arrived) => {
  const { clock, tracking, subject, until, platform } = await readyForDuty();
  // Removes the answer that readyForDuty has already delivered, so the count at the end is about
  // the new one alone.
  platform.data.noticeChoices.clear();
  const refusal = { error: { code, message: "Refused" } };
  // Both rows get the same status and differ only in the error code, so it is the code that
  // decides whether the answer is kept or given up.
  const calm = platform.misbehave(async () => Response.json(refusal, { status: 422 }), {
    when: ({ url }) => url.includes("driver-notice-choices"),
  });
  await until(tracking.recordDutyNoticeChoice(subject, "en", "read"));
  for (let hour = 0; hour < 6; hour += 1) {
    await clock.advance(HOUR + MINUTE);
    // The server takes answers again in the fifth round. By then one answer has waited through
    // more than four hours of refusals and still arrives, while the invalid one has been dropped
    // and can't arrive even now.
    if (hour === 4) calm();
    await until(tracking.flushDutyNoticeChoices(subject));
  }
  expect(platform.data.noticeChoices.size).toBe(arrived);
});

// The columns are the delay before the phone is put away, whether a duty already runs, and how
// many milliseconds the sharing notice takes to appear. In the third row the phone goes away after
// 300 of 500 ms, in the middle of the start.
test.each([
  ["at once, on the first trip", 0, false, 0],
  ["at once, on a later trip", 0, true, 0],
  ["while the service starts", 300, false, 500],
  ["while it fails to start", 300, false, "never"],
] as const)(
  "who puts the phone away as a trip departs (%s) learns when nothing is recorded",
  async (_when, afterMs, isOnDuty, notice) => {
    const { clock, phone, tracking, subject, until, depart } = await readyForDuty();
    if (isOnDuty) await until(tracking.startDriverDuty(subject));
    // Set after the first start, so a duty that is already running began normally and only the
    // start for the trip is affected.
    phone.location.notice = notice;
    // Kept as a promise, because the phone has to be put away while the start is still going on.
    const starting = tracking.startDriverDuty(subject, depart().id, clock.now());
    if (afterMs > 0) await clock.advance(afterMs);
    phone.setActive(false);
    await until(starting);
    phone.location.endService();
    await clock.advance(5 * MINUTE);
    const told = { body: expect.stringContaining("Location service stopped") };
    // Looks at all notices, not only at the ones on show, so a second one would fail as well.
    expect(phone.notices.all).toMatchObject([{ ...told, state: "shown" }]);

    phone.location.notice = 0;
    phone.setActive(true);
    await until(tracking.reconcileTrackingState(subject));
    expect(await until(tracking.dutyStatus(subject))).toMatchObject({ active: true, tracking: true });
    expect(phone.notices.showing()).toEqual([]);
  },
);

test("a driver who has silenced the notice of tracking learns why his shift isn't tracked, wherever he looks", async () => {
  const { clock, phone, tracking, subject, until, depart } = await readyForDuty();
  phone.permissions.notifications = "refusedForGood";
  await until(tracking.startDriverDuty(subject));
  const interruptionReason = "notification_denied";
  // The duty is stored although it can't record, so there is a status that can name the reason.
  expect(await until(tracking.dutyStatus(subject))).toMatchObject({ tracking: false, interruptionReason });
  phone.setActive(false);
  await until(tracking.startDriverDuty(subject, depart().id, clock.now()));
  await clock.advance(MINUTE);
  // Looks in the list of all notices and leaves out the state, since this phone refuses to show
  // any.
  expect(phone.notices.all).toMatchObject([{ body: expect.stringContaining("Notifications are off") }]);
  phone.setActive(true);
  await until(tracking.retryDriverDuty(subject));
  expect(phone.module.opened).toEqual(["openApp"]);
});

test("the driver is told what stands in the way now, not what interrupted sharing first", async () => {
  const { phone, tracking, subject, until } = await onDuty();
  phone.location.enabled = false;
  expect(await until(tracking.dutyStatus(subject))).toMatchObject({
    interruptionReason: "location_disabled",
  });
  // The first cause is mended and another one takes its place before the status is read again. A
  // reason kept from the first interruption would send the driver to the wrong setting.
  phone.location.enabled = true;
  phone.permissions.notifications = "refused";
  expect(await until(tracking.dutyStatus(subject))).toMatchObject({
    tracking: false,
    interruptionReason: "notification_denied",
  });
});

describe("a duty starts by itself", () => {
  test("with a trip that departs after the app was opened, and only once for each trip", async () => {
    const { tracking, subject, until, loadTrips, clock, db, causes } = await onDuty();
    expect(await causes()).toEqual(["auto_trip"]);
    await until(tracking.stopDriverDuty(subject));
    await clock.advance(MINUTE);
    // The trip is still under way on the server and is loaded again. It has already started a duty
    // once, so ending that duty by hand holds.
    await loadTrips();
    expect(await readDuty(db)).toBeNull();
    expect(await causes()).toEqual(["auto_trip", "end"]);
  });

  test("not after its driver has ended it, with a trip that he had left for before", async () => {
    const { tracking, subject, until, clock, depart, loadTrips, db, phone } = await readyForDuty();
    await until(tracking.startDriverDuty(subject));
    // The phone hasn't heard of this trip yet.
    depart();
    await clock.advance(MINUTE);
    // The duty ends a minute after the departure. When the trips arrive later, the departure lies
    // before the end, so it counts as part of the shift that is over and starts no new one.
    await until(tracking.stopDriverDuty(subject));
    await clock.advance(MINUTE);
    await loadTrips();
    expect(await readDuty(db)).toBeNull();
    expect(phone.location.updates()).toBeNull();
  });

  test("not with a trip that was under way before, nor before the driver has read the notice", async () => {
    const day = createWorkDay(salem);
    // Departs before the app is opened, so neither the first load nor the one after the notice was
    // read may take it as a new departure.
    day.depart();
    await day.clock.advance(MINUTE);
    const first = await day.openApp();
    await first.loadTrips();
    await day.until(first.tracking.recordDutyNoticeChoice(day.subject, "en", "read"));
    await first.loadTrips();
    expect(await readDuty(first.db)).toBeNull();

    const unread = createWorkDay(salem);
    const app = await unread.openApp();
    await unread.clock.advance(MINUTE);
    // Here the departure comes at the right time and only the answer to the notice is missing.
    // That stops the automatic start, and the start by hand below as well.
    unread.depart();
    await app.loadTrips();
    expect(await readDuty(app.db)).toBeNull();
    await unread.until(app.tracking.startDriverDuty(unread.subject));
    expect(await readDuty(app.db)).toBeNull();
  });
});

describe("a duty goes on", () => {
  // Each row is another way for the phone to learn of the next trip. Two of them tell it directly,
  // the last one only lets it load what the server knows.
  test.each<[string, (world: World, tripId: string) => Promise<unknown>]>([
    [
      "the driver departs",
      ({ tracking, subject, clock }, tripId) => tracking.startDriverDuty(subject, tripId, clock.now()),
    ],
    [
      "the driver departs without a network",
      ({ tracking, subject, clock, phone }, tripId) => {
        // The phone stays offline for the first two minutes of the next trip. The test puts it
        // back online for each row, which changes nothing in the other two.
        phone.setOnline(false);
        return tracking.startDriverDuty(subject, tripId, clock.now());
      },
    ],
    ["the office names the trip", ({ loadTrips }) => loadTrips()],
  ])("with the next trip once %s, and each position counts for its own trip", async (_what, depart) => {
    const world = await onDuty();
    const { tracking, subject, until, clock, phone, trip, duties } = world;
    // Out and back at 60 km/h keeps the truck moving through the whole test, so positions keep
    // coming at a steady pace.
    phone.truck.drive([
      { to: NORTH, kmh: 60 },
      { to: YARD, kmh: 60 },
    ]);
    await clock.advance(2 * MINUTE);
    // Ends the trip on the phone; the line after it ends the trip on the server. Both have to
    // agree, or the server would judge the next positions by a trip that is still open.
    await until(tracking.finishDriverDutyTrip(subject, trip.id));
    Object.assign(trip, { status: "completed", completedAt: new Date(clock.now()).toISOString() });
    await clock.advance(2 * MINUTE);
    const next = world.depart(1);
    await until(depart(world, next.id));
    await clock.advance(2 * MINUTE);
    phone.setOnline(true);
    await clock.advance(2 * MINUTE);

    const [duty, ...others] = duties();
    expect([others.length, duty!.retired.size]).toEqual([0, 0]);
    const filed = [trip.id, null, next.id].map(
      (tripId) => duty!.positions.filter((position) => position.tripId === tripId).length,
    );
    // A position comes every 15 seconds. Two minutes on the first trip make 8, two minutes between
    // the trips make 8 without a trip, and two minutes before and two after the return of the
    // network make 16 on the next one.
    expect(filed).toEqual([8, 8, 16]);
  });

  test("with a trip that departs after midnight without a network", async () => {
    const { tracking, subject, until, clock, phone, trips, db } = await readyForDuty();
    // T24:00 is the end of the day in Riyadh, which lies three hours ahead of UTC. The duty starts
    // an hour before it and the trip departs an hour after it, so the phone has to accept a trip
    // that it loaded the day before.
    const midnight = Date.parse(`${riyadhToday(new Date(clock.now()))}T24:00:00+03:00`);
    await clock.advance(midnight - HOUR - clock.now());
    await until(tracking.startDriverDuty(subject));
    phone.setOnline(false);
    await clock.advance(2 * HOUR);
    await until(tracking.startDriverDuty(subject, trips[0]!.id, clock.now()));
    expect(await readDuty(db)).toMatchObject({ trip: trips[0]!.id, tracking: true });
  });

  test("while the truck stands, without positions that the server would refuse as too many", async () => {
    const { tracking, subject, until, clock, phone, trip, depart, duties } = await onDuty();
    // Without a sensor to wake it the phone never records as parked, so the app alone has to see that the truck stands.
    phone.location.setWakeArmed(false);
    await clock.advance(95_333);
    await until(tracking.finishDriverDutyTrip(subject, trip.id));
    Object.assign(trip, { status: "completed", completedAt: new Date(clock.now()).toISOString() });
    await clock.advance(5 * MINUTE);
    await until(tracking.startDriverDuty(subject, depart(1).id, clock.now()));
    await clock.advance(5 * MINUTE);
    // Compares the refused entries themselves and not their number, so a failure shows what was
    // refused.
    expect([...duties()[0]!.retired.values()]).toEqual([]);
  });

  test("under the notice it began with, until it is interrupted or the driver answers the new one", async () => {
    const { tracking, subject, until, clock, phone, db, duties } = await onDuty();
    phone.truck.drive([{ to: NORTH, kmh: 60 }]);
    // The driver has read only the notice of an earlier release.
    await db.run("DELETE FROM kv WHERE key LIKE 'driver:notice:%'");
    // Renames the stored answer instead of deleting it. The driver then has an answer under the
    // earlier key and none under the present one, which is why the status below says that the
    // notice is unread.
    await db.run("UPDATE kv SET key = ? WHERE key = ?", [pilotNoticeKey(subject), dutyNoticeKey(subject)]);
    await clock.advance(2 * MINUTE);
    await until(tracking.reconcileTrackingState(subject));
    const status = await until(tracking.dutyStatus(subject));
    expect(status).toEqual({ active: true, tracking: true, noticeRead: false });
    // Two minutes of driving give about 8 positions at one every 15 seconds, so more than 6 means
    // that recording never paused.
    expect(duties()[0]!.positions.length).toBeGreaterThan(6);

    phone.location.enabled = false;
    // Notices that location is off and interrupts the duty. From here on the earlier answer no
    // longer carries it: with location back, the next reconcile still doesn't start the updates.
    await until(tracking.reconcileTrackingState(subject));
    phone.location.enabled = true;
    await until(tracking.reconcileTrackingState(subject));
    expect(phone.location.updates()).toBeNull();
    // The answer alone brings recording back; no call to start or retry is needed.
    await until(tracking.recordDutyNoticeChoice(subject, "en", "read"));
    expect(await until(tracking.dutyStatus(subject))).toEqual({ ...status, noticeRead: true });
  });
});

test.each([faults.forbidden, faults.failing(404)])(
  "a duty goes on when the server refuses positions from before it, of the same trip (%#)",
  async (refusal) => {
    const { tracking, subject, until, clock, phone, trip, db, platform, duties } = await onDuty();
    phone.truck.drive([{ to: NORTH, kmh: 60 }]);
    // Only the driver and the trip are filled in, and the cast stands for the rest of the grant.
    // The trip is the one the duty runs on, so a refusal could be mistaken for a refusal of the
    // duty.
    const earlier = { subject, tripId: trip.id } as TrackingGrant;
    const fix = { recordedAt: clock.now() - HOUR, lat: 24.7, lng: 46.7, accuracyMeters: 8 };
    await queueTripPosition(db, earlier, "an earlier position", fix);
    // Only the upload of trip positions is refused. Positions of the duty go to another address
    // and still arrive.
    platform.misbehave(refusal, { when: ({ url }) => url.endsWith("/trip-positions") });
    const grant = await readGrant(db);
    await until(tracking.flushTripPositions(subject));
    expect(await db.all("SELECT client_id FROM driver_position_queue")).toEqual([]);
    // The refused position has been dropped, but the grant is the same as before. Giving it up
    // would have stopped the duty because of a record that is older than the duty.
    expect((await readGrant(db))?.consentId).toBe(grant?.consentId);
    const { length } = duties()[0]!.positions;
    await clock.advance(2 * MINUTE);
    // Two minutes bring about 8 positions, so more than 5 new ones show that recording went on
    // after the refusal.
    expect(duties()[0]!.positions.length).toBeGreaterThan(length + 5);
  },
);

test("a duty keeps no position that may be 90 m off", async () => {
  const { clock, phone, duties } = await onDuty();
  // A minute with good reception comes first, so the length below is that of a duty that does
  // store positions.
  await clock.advance(MINUTE);
  const { length } = duties()[0]!.positions;
  phone.truck.drive([{ to: NORTH, kmh: 60, accuracyM: 90 }]);
  await clock.advance(2 * MINUTE);
  expect(duties()[0]!.positions).toHaveLength(length);
});

describe("a duty ends", () => {
  test("at its time although the app was closed, and the next start is another duty", async () => {
    const { phone, clock, openApp, until, subject, duties } = await onDuty();
    const start = clock.now();
    phone.kill();
    // Longer than the 14 hours that a duty may last, and the app isn't running when they are over.
    await clock.advance(20 * HOUR);
    const { tracking } = await openApp();
    await until(tracking.startDriverDuty(subject));
    await clock.advance(2 * MINUTE);
    const [first, second] = duties();
    // The end carries the time of the deadline and not that of the reopening, which is six hours
    // later. Otherwise the server would see a shift of 20 hours.
    const end = { kind: "end", recordedAt: new Date(start + 14 * HOUR).toISOString() };
    expect(first!.transitions.at(-1)).toMatchObject(end);
    expect(second!.transitions.at(-1)).toMatchObject({ kind: "tracking_on" });
  });

  test("at its deadline, while nobody looks at the phone", async () => {
    const { tracking, subject, until, clock, phone, db, causes } = await readyForDuty();
    const start = clock.now();
    await until(tracking.startDriverDuty(subject));
    phone.setActive(false);
    phone.truck.drive([{ standMs: 13 * HOUR, accuracyM: null }]);
    // Stops one minute short of 14 hours, where the duty still has to run. The two minutes after
    // that step over the deadline.
    await clock.advance(start + 14 * HOUR - MINUTE - clock.now());
    expect(await readDuty(db)).toMatchObject({ tracking: true });
    await clock.advance(2 * MINUTE);
    expect(await readDuty(db)).toBeNull();
    expect(phone.location.updates()).toBeNull();
    // An end at the deadline is the normal course, so the driver gets no notice about stopped
    // sharing.
    expect(phone.notices.showing()).toEqual([]);
    expect(await causes()).toEqual(["manual_start", "cutoff"]);
  });

  test("when the driver says so, and the server hears it before the driver leaves", async () => {
    const { tracking, subject, until, duties } = await onDuty();
    await until(tracking.stopDriverDuty(subject));
    // Nothing is flushed and the clock isn't advanced in between, so stopDriverDuty has itself
    // waited for the end to be sent.
    expect(duties()[0]?.transitions.at(-1)?.kind).toBe("end");
  });

  test("half an hour after the office has completed its trip, at once when it cancels it", async () => {
    const completed = await onDuty();
    Object.assign(completed.trip, {
      status: "completed",
      completedAt: new Date(completed.clock.now()).toISOString(),
    });
    await completed.loadTrips();
    // The completed trip leaves the duty at once, but recording goes on for another half hour in
    // case a next trip follows. A cancelled trip, in the second half, gets no such time.
    expect(await readDuty(completed.db)).toMatchObject({ trip: null, tracking: true });
    await completed.clock.advance(30 * MINUTE);
    expect(await readDuty(completed.db)).toBeNull();

    const cancelled = await onDuty();
    Object.assign(cancelled.trip, { status: "cancelled" });
    await cancelled.loadTrips();
    expect(await readDuty(cancelled.db)).toBeNull();
    expect(cancelled.phone.location.updates()).toBeNull();
  });

  test("with the driver's no to the notice, and the server hears of both", async () => {
    const { tracking, subject, until, clock, duties, platform, phone, causes } = await onDuty();
    await clock.advance(MINUTE);
    await until(tracking.recordDutyNoticeChoice(subject, "ur", "not_now"));
    await clock.advance(MINUTE);
    expect(await causes()).toEqual(["auto_trip", "notice_deferred"]);
    expect(phone.location.updates()).toBeNull();
    expect(duties()[0]?.transitions.at(-1)?.kind).toBe("end");
    // The first answer is the one from readyForDuty. The refusal is added to it and doesn't
    // replace it.
    expect([...platform.data.noticeChoices.values()].map(({ choice }) => choice)).toEqual([
      "read",
      "not_now",
    ]);
    expect(await until(tracking.dutyStatus(subject))).toMatchObject({ active: false, deferred: true });
  });

  test("with a no that is stored once, also while the phone can't stop recording", async () => {
    const { tracking, subject, until, clock, platform, phone } = await onDuty();
    // The answer can be stored but the recording can't be stopped, so the work is left half done.
    // Reconciling finishes the stop and must not store the answer a second time, which the list
    // below would show.
    phone.faults.set("stopUpdates", "fail");
    await until(tracking.recordDutyNoticeChoice(subject, "ur", "not_now"));
    phone.faults.clear("stopUpdates");
    await until(tracking.reconcileTrackingState(subject));
    await clock.advance(MINUTE);
    expect(phone.location.updates()).toBeNull();
    expect([...platform.data.noticeChoices.values()].map(({ choice }) => choice)).toEqual([
      "read",
      "not_now",
    ]);
  });

  test("when the driver no longer shares through duties", async () => {
    const { driver, loadTrips, db, phone } = await onDuty();
    const { dutyTracking } = driver;
    driver.dutyTracking = false;
    await loadTrips();
    // Put back before the expectations, so that one that fails can't leave the driver changed.
    driver.dutyTracking = dutyTracking;
    expect(await readDuty(db)).toBeNull();
    expect(phone.location.updates()).toBeNull();
  });
});

test("a phone that doesn't show its notice is tried again every minute", async () => {
  const { tracking, subject, until, clock, phone, db, openApp, causes } = await readyForDuty();
  phone.location.notice = "never";
  await until(tracking.startDriverDuty(subject));
  // Reads the stored duty and not the status, because the count of tries is kept there.
  const tries = async () => {
    const { retryAt, retryCount, tracking: on } = (await readDuty(db))!;
    return { inMs: retryAt! - clock.now(), retryCount, on };
  };
  expect(await tries()).toMatchObject({ retryCount: 2, on: false });
  await clock.advance(3 * MINUTE);
  // Three more minutes of failed tries leave the count at 2, so it doesn't grow without end and
  // the pause between tries stays at a minute. No updates are left running between them.
  expect(await tries()).toMatchObject({ retryCount: 2, on: false });
  expect(phone.location.updates()).toBeNull();

  phone.location.notice = 0;
  await clock.advance(MINUTE);
  // Success sets the count back to 0, so a later interruption begins afresh.
  expect(await tries()).toMatchObject({ retryCount: 0, on: true });

  const reopened = await openApp();
  await until(reopened.tracking.reconcileTrackingState(subject));
  // The failed tries have left nothing in the trace: it holds the start by hand and the restoring
  // only.
  expect(await causes(reopened)).toEqual(["manual_start", "restore"]);
});

test("a duty that its driver has left open closes as soon as another one is signed in", async () => {
  const { openApp, until, phone } = await onDuty();
  // Opens the app on the same phone with another driver signed in, while the duty of the first one
  // is still stored there.
  const { tracking, db } = await openApp({ signedIn: imran });
  // Asks about the new driver only, and has to find and close a duty that isn't his, or his phone
  // would go on recording for someone else.
  await until(tracking.reconcileTrackingState(imran.sub));
  expect(await readDuty(db)).toBeNull();
  expect(phone.location.updates()).toBeNull();
});

test("a duty that starts on a trip which the office completed long ago goes on without it", async () => {
  const { tracking, subject, until, clock, trip, loadTrips, db } = await onDuty();
  await until(tracking.stopDriverDuty(subject));
  Object.assign(trip, { status: "completed", completedAt: new Date(clock.now()).toISOString() });
  // Longer than the half hour that a duty lasts after its trip was completed.
  await clock.advance(HOUR);
  await until(tracking.startDriverDuty(subject));
  // The phone hasn't heard of the completion yet, so the duty takes up the trip again.
  expect(await readDuty(db)).toMatchObject({ trip: trip.id });
  await loadTrips();
  // The load takes the trip off the duty but doesn't end it. Counted from the completion the half
  // hour would be long over, and a shift that the driver has just started would stop at once.
  expect(await readDuty(db)).toMatchObject({ trip: null, tracking: true });
});

test("a trip that the driver finished without a network is over for the duty at once, and for the next one", async () => {
  const { subject, until, clock, trip, db, phone, openApp } = await onDuty();
  phone.setOnline(false);
  // Stored as a step that still waits to be sent, which is how the phone remembers a completion
  // while it has no network. The server goes on showing the trip as under way.
  const event = { type: "trip.completed", tripId: trip.id, occurredAt: new Date(clock.now()).toISOString() };
  await db.run(
    "INSERT INTO driver_outbox (id, kind, payload, created_at) VALUES ('step', 'driver.event', ?, 0)",
    [JSON.stringify({ subject, event })],
  );
  const { tracking, ...reopened } = await openApp();
  await until(tracking.reconcileTrackingState(subject));
  // The completion is read from the outbox, and the moment at which the duty learned of it is kept
  // as finished.
  expect(await readDuty(reopened.db)).toMatchObject({ trip: null, finished: clock.now(), tracking: true });
  await until(tracking.stopDriverDuty(subject));
  await until(tracking.startDriverDuty(subject));
  // The next duty doesn't take up the trip either, and begins without a finished time, so no half
  // hour runs against it.
  expect(await readDuty(reopened.db)).toMatchObject({ trip: null, finished: null, tracking: true });
});

test("a trip whose end the server has refused goes on, and a shift started by hand watches it", async () => {
  const { tracking, subject, until, clock, trip, db } = await onDuty();
  await until(tracking.stopDriverDuty(subject));
  const event = { type: "trip.completed", tripId: trip.id, occurredAt: new Date(clock.now()).toISOString() };
  // The same row as for a completion without a network, except that it is marked as rejected. A
  // refused completion doesn't count, so the trip is still the one to watch.
  await db.run(
    `INSERT INTO driver_outbox (id, kind, payload, created_at, status)
    VALUES ('step', 'driver.event', ?, 0, 'rejected')`,
    [JSON.stringify({ subject, event })],
  );
  await until(tracking.startDriverDuty(subject));
  expect(await readDuty(db)).toMatchObject({ trip: trip.id, tracking: true });
});

test("a trip ends for the duty also while the phone can't stop recording", async () => {
  const { tracking, subject, until, trip, db, phone } = await onDuty();
  phone.faults.set("stopUpdates", "fail");
  // The call may fail because the phone refuses to stop recording, and that is ignored here. What
  // matters is that the trip has been taken off the duty all the same, so later positions aren't
  // filed under it.
  await until(tracking.finishDriverDutyTrip(subject, trip.id)).catch(() => undefined);
  expect(await readDuty(db)).toMatchObject({ trip: null });
  // Positions after the trip are kept under a grant of their own.
  expect(await readGrant(db)).not.toBeNull();
  phone.faults.clear("stopUpdates");
  // With the phone working again, this brings recording in line with the stored duty, which goes
  // on without a trip.
  await until(tracking.reconcileTrackingState(subject));
  expect(await readDuty(db)).toMatchObject({ trip: null, tracking: true });
});
