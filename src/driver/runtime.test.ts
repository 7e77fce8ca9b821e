/*
 * Runs a driver's runtime on a simulated phone, network, clock and platform, and checks what its
 * snapshot shows and what reaches the server. A test opens a day, moves the clock by hand, makes
 * the platform misbehave for chosen requests and then reads the snapshot, the platform's data or
 * the database. The field owns the phone, so a second day opened on the same field is a restart
 * with the same storage. The trips handed to a test are the platform's own objects: changing one
 * plays the part of dispatch. Faults are to be set before the request they should meet.
 */
import { type Fault, faults } from "../../standin/misbehaviour";
import { pause } from "../async/clock";
import { createBackgroundClock } from "../device/background-clock";
import { findTrip } from "./days";
import { createPhotoFiles } from "./photo-files";
import { createField, type Field, imran, salem } from "./testing/field";
import {
  closeStop,
  type Day,
  isFor,
  isUpload,
  loadTruck,
  openDay,
  toEvents,
  toTrips,
} from "./testing/open-day";
import { orderOf } from "./trips";
import { UNDO_MS } from "./undo";

const SECOND = 1_000;
const MINUTE = 60 * SECOND;
const HOUR = 60 * MINUTE;

/** The dates for which trips are asked, from now on. */
function watchLoads({ platform }: Field): string[] {
  const dates: string[] = [];
  // The fault's filter serves as a listener: it sees the requests as they are made, notes the date
  // and returns false, so the silent fault is applied to none of them.
  const note = ({ url }: Request) => {
    const { pathname, searchParams } = new URL(url);
    if (pathname === "/v1/me/trips") dates.push(searchParams.get("date")!);
    return false;
  };
  platform.misbehave(faults.silent, { when: note });
  return dates;
}

/** The phone of a parked truck: put away, it sleeps between two positions, and the app's waits stand still meanwhile. */
function createParkedField(): Field {
  const field = createField();
  const { phone, clock } = field;
  // The old function is taken out first because the new one calls it. The replacement has to be in
  // place before the app starts, or the app gets the ordinary clock.
  const { restart } = phone;
  phone.restart = () => {
    const device = restart();
    // The phone's own count of elapsed time runs at a fifteenth of the test's clock: an hour of
    // the test adds four minutes to it.
    const elapsed = () => clock.elapsed() / 15;
    const sleep = (ms: number) => pause(clock, ms);
    // These timers take a callback and drop it, so a wait can't end by an ordinary timer. The
    // background clock has to get on with the sleep and the elapsed time of the device.
    const timers = { now: clock.now, after: () => () => {} };
    return { ...device, clock: createBackgroundClock(timers, { ...device, elapsed, sleep }) };
  };
  return field;
}

describe("the days", () => {
  test("are there without a network and loaded once it is back, today first", async () => {
    const { field } = await openDay();
    // Sets are compared, since neither the order of these calls nor their number matters here.
    expect(new Set(field.trackingCalls)).toEqual(
      new Set(["flushDutyNoticeChoices", "revokeUnavailableServerTrip", "allowDriverDutySession"]),
    );
    // The first start has filled the phone's storage. The second one finds the network gone, so
    // the three days can come from there alone and are marked as not fresh.
    field.phone.setOnline(false);
    const { runtime, clock } = await openDay({ field });
    const { days, loadError, online } = runtime.getSnapshot();
    expect(Object.values(days).map(({ fresh }) => fresh)).toEqual([false, false, false]);
    expect([loadError, online]).toEqual(["offline", false]);

    // The watch begins after the restart, so it holds what the return of the network sets off:
    // today, then yesterday, then tomorrow.
    const loads = watchLoads(field);
    field.phone.setOnline(true);
    await clock.advance(100);
    expect(loads).toEqual(["2026-03-02", "2026-03-01", "2026-03-03"]);
    expect(runtime.getSnapshot()).toMatchObject({ loadError: null, days: { "2026-03-02": { fresh: true } } });
  });

  test("are loaded by themselves once a database that would not open does", async () => {
    const field = createField();
    // The disk is full before the app first starts, so the database can't open. The runtime must
    // still become ready, or the driver would look at a waiting screen.
    field.phone.setDiskFull(true);
    const { runtime, enqueue, trip, clock } = await openDay({ field });
    expect(runtime.getSnapshot()).toMatchObject({ ready: true, storageOk: false });
    // A step that can't be stored is refused with an error instead of being held in memory, where
    // a restart would lose it.
    await expect(enqueue({ type: "trip.started", tripId: trip.id })).rejects.toThrow("not open");
    field.phone.setDiskFull(false);
    // Nothing but time passes here: the runtime tries the database again by itself and then loads
    // the days.
    await clock.advance(MINUTE);
    expect(runtime.getSnapshot()).toMatchObject({ storageOk: true, days: { "2026-03-02": { fresh: true } } });
  });

  test("and the network show as they are, however long the database takes to open", async () => {
    const { field, enqueue, trip } = await openDay();
    const { phone, clock, platform } = field;
    phone.setOnline(false);
    // This step waits in the database, so that there is something to send once the slow opening is
    // over.
    await enqueue({ type: "trip.started", tripId: trip.id });
    const { restart } = phone;
    // The database of the next start opens two seconds late, which leaves time to change the
    // network in between.
    phone.restart = () => {
      const device = restart();
      return { ...device, openDatabase: (name) => pause(clock, 2_000).then(() => device.openDatabase(name)) };
    };
    const app = field.startApp();
    await app.signIn(imran);
    const runtime = app.driverRuntime(imran.sub);
    app.retainDriverRuntime();
    // After one second the database is still opening, and the network comes back just then. Two
    // seconds later it has been open for about one, and the step is still being sent, as its
    // answer takes ten. The snapshot must know of both, though the change came before the database
    // was there.
    await clock.advance(1_000);
    platform.misbehave(faults.slow(10_000), { when: toEvents });
    phone.setOnline(true);
    await clock.advance(2_000);
    expect(runtime.getSnapshot()).toMatchObject({ ready: true, syncing: true, online: true });
  });

  test("move on when midnight passes during a request", async () => {
    const { field, clock, runtime, platform } = await openDay();
    await clock.advance(15.9 * HOUR);
    // 15.9 hours are 15 hours and 54 minutes, so with these six minutes less 5.1 seconds the clock
    // stands shortly before midnight. The answer that takes ten seconds then arrives after it.
    await clock.advance(6 * MINUTE - 5 * SECOND - 100);
    const loads = watchLoads(field);
    platform.misbehave(faults.slow(10 * SECOND), { when: toTrips, times: 1 });
    void runtime.refresh();
    await clock.advance(11 * SECOND);
    // The first request was still for the old day. After midnight the loading starts over with the
    // new today, followed by the days before and after it, so 2026-03-02 is asked for twice.
    expect(loads).toEqual(["2026-03-02", "2026-03-03", "2026-03-02", "2026-03-04"]);
    const { today, days } = runtime.getSnapshot();
    expect([today, Object.keys(days).sort()]).toEqual([
      "2026-03-03",
      ["2026-03-02", "2026-03-03", "2026-03-04"],
    ]);
  });

  test("move on by themselves while the phone lies open at midnight", async () => {
    const { runtime, clock } = await openDay();
    // Midnight is 16 hours after the start of the test. No refresh is called and the phone is not
    // touched, so the change of day has to come from the runtime's own timing.
    await clock.advance(16 * HOUR + MINUTE);
    const { today, days } = runtime.getSnapshot();
    expect([today, Object.keys(days).sort()]).toEqual([
      "2026-03-03",
      ["2026-03-02", "2026-03-03", "2026-03-04"],
    ]);
  });

  test("are those of the new morning while yesterday's steps are still being sent", async () => {
    const { runtime, clock, phone, platform, enqueue, trip } = await openDay();
    phone.setOnline(false);
    await enqueue({ type: "trip.started", tripId: trip.id });
    phone.setActive(false);
    // From the morning of the first day, 23 hours lead to the next morning, while the app is in
    // the background.
    await clock.advance(23 * HOUR);
    // The request with the step gets no answer, so sending doesn't end. The new date must not wait
    // for it, which is why syncing and the new today are expected together.
    platform.misbehave(faults.silent, { when: toEvents });
    phone.setOnline(true);
    phone.setActive(true);
    await clock.advance(SECOND);
    expect(runtime.getSnapshot()).toMatchObject({ syncing: true, today: "2026-03-03" });
  });

  test("follow the server's clock, and the driver hears of a wrong one", async () => {
    const field = createField();
    // The phone is a day behind before the app starts. Today still has to be the server's
    // 2026-03-02, not the 2026-03-01 that the phone would give.
    field.clock.setBy(-24 * HOUR);
    const { runtime } = await openDay({ field });
    expect(runtime.getSnapshot()).toMatchObject({ today: "2026-03-02", clockWrong: true });
  });

  test.each([
    ["ahead, come back once it is set right", 4 * 24, { days: {}, clockWrong: false }],
    ["of years ago, still show the trip on the road", -800 * 24, { today: "2026-03-02", clockWrong: true }],
    ["of last night, still show the trip on the road", -12, { today: "2026-03-02", clockWrong: true }],
  ])("under a clock %s, without a network", async (_clock, hours, shown) => {
    // The step is stored under the right time and the clock is moved afterwards. A negative number
    // of hours therefore puts the phone before its own last step, while 96 hours put it after.
    const { field, enqueue, trip, runtime: running } = await openDay();
    field.phone.setOnline(false);
    await enqueue({ type: "trip.started", tripId: trip.id });
    field.clock.setBy(hours * HOUR);
    await field.clock.advance(MINUTE);
    // The same is expected twice, here of the runtime that saw the clock change and below of one
    // that starts under the changed clock.
    expect(running.getSnapshot()).toMatchObject(shown);
    const { runtime, phone, clock } = await openDay({ field });
    expect(runtime.getSnapshot()).toMatchObject(shown);
    // The clock is put right while the app is in the background, as a driver does in the phone's
    // settings, and coming back to the front must be enough to notice it.
    phone.setActive(false);
    clock.setBy(-hours * HOUR);
    phone.setActive(true);
    await clock.advance(SECOND);
    const { days, ...after } = runtime.getSnapshot();
    expect(after).toMatchObject({ today: "2026-03-02", clockWrong: false });
    // There is still no network, so the trip must have outlasted the wrong date on the phone
    // itself, also when the clock was four days ahead.
    expect(days["2026-03-02"]?.data.trips.map(({ id }) => id)).toContain(trip.id);
  });

  test("stay today's in the evening, when tomorrow's trip has begun", async () => {
    const { field, enqueue, platform } = await openDay();
    field.phone.setOnline(false);
    // Twelve hours on it is still four hours before midnight. A started trip of 2026-03-03 must
    // not pull today along with it, nor make the right clock look wrong.
    await field.clock.advance(12 * HOUR);
    const [tomorrows] = platform.data.tripsOn(imran.employeeCode!, "2026-03-03");
    await enqueue({ type: "trip.started", tripId: tomorrows!.id });
    const { runtime } = await openDay({ field });
    expect(runtime.getSnapshot()).toMatchObject({ today: "2026-03-02", clockWrong: false });
  });

  test("say nothing of a wrong clock once it is right, though the last step was dated by it", async () => {
    const { runtime, clock, phone, enqueue, trip, platform } = await openDay();
    phone.setOnline(false);
    // The step is dated an hour ahead, and the clock is put right before it leaves. For a while
    // the phone thus seems to be behind its own last step.
    clock.setBy(HOUR);
    await enqueue({ type: "trip.started", tripId: trip.id });
    clock.setBy(-HOUR);
    platform.misbehave(faults.slow(10 * SECOND), { when: toTrips });
    phone.setOnline(true);
    // After five seconds the step has left, but the slow answer with the trips is still to come,
    // so the warning stands. At 15 seconds that answer has arrived and the warning must be gone.
    await clock.advance(5 * SECOND);
    expect(runtime.getSnapshot()).toMatchObject({ pending: [], clockWrong: true });
    await clock.advance(10 * SECOND);
    expect(runtime.getSnapshot().clockWrong).toBe(false);
  });

  test.each<[string, Fault, object]>([
    ["a server in trouble", faults.failing(), { loadError: "error" }],
    ["somebody in between who forbids", faults.blocked, { loadError: "error", forbidden: false }],
    ["a lost connection", faults.unreachable, { loadError: "offline" }],
    ["a refusal of the sign-in", faults.signedOut, { loadError: "error" }],
  ])("stay as they were after %s, until the next try", async (_name, fault, expected) => {
    const { runtime, platform, clock } = await openDay();
    // The days object is kept to compare it by identity below: a failed load must leave the very
    // same object in the snapshot, not an equal copy.
    const { days } = runtime.getSnapshot();
    const end = platform.misbehave(fault, { when: toTrips });
    await runtime.refresh();
    expect(runtime.getSnapshot()).toMatchObject({ ...expected, refreshing: false });
    expect(runtime.getSnapshot().days).toBe(days);
    end();
    // Nobody asks for the days again. Within a minute of the fault's end the runtime has to try by
    // itself and clear the error.
    await clock.advance(MINUTE);
    expect(runtime.getSnapshot()).toMatchObject({ loadError: null });
  });

  test("are loaded within half a minute once the sign-in is accepted again, also on the road", async () => {
    const { runtime, platform, enqueue, trip, clock } = await openDay();
    await enqueue({ type: "trip.started", tripId: trip.id });
    await clock.settle();
    const end = platform.misbehave(faults.signedOut, { when: toTrips });
    await runtime.refresh();
    end();
    // The regular load on the road comes every five minutes, so success within 30 seconds shows
    // that a refused sign-in has a shorter retry of its own.
    await clock.advance(30 * SECOND);
    expect(runtime.getSnapshot().loadError).toBeNull();
  });

  test.each([
    ["when the app starts", 0],
    ["when the first request fails", 35 * SECOND],
  ])("don't wait for old photos %s, which leave right after", async (_when, shownAfterMs) => {
    const day = await openDay();
    day.phone.setOnline(false);
    await closeStop(day);
    // Ten seconds are longer than the time for undoing, so the closing and its photo are due and
    // only the network holds them back.
    await day.clock.advance(10 * SECOND);
    day.platform.misbehave(faults.slow(MINUTE), { when: isUpload });
    day.phone.setOnline(true);
    await day.app.signOut();
    // In the second case the first request for trips fails once, and the retry has to come ahead
    // of the photo as well. Its 35 seconds leave room for that retry.
    if (shownAfterMs > 0) day.platform.misbehave(faults.unreachable, { when: toTrips, times: 1 });
    const { runtime, clock, platform } = await openDay({ field: day.field });
    await clock.advance(shownAfterMs);
    // An upload takes a minute. Today can only be fresh by now if the trips did not queue behind
    // it.
    expect(runtime.getSnapshot().days["2026-03-02"]?.fresh).toBe(true);
    await clock.advance(MINUTE);
    expect([...platform.data.photos.values()]).toMatchObject([{ confirmedAt: expect.anything() }]);
  });

  test("are taken from a driver who may not deliver, with duty and tracking", async () => {
    const { field, runtime, platform, trackingCalls } = await openDay();
    platform.misbehave(faults.forbidden, { when: toTrips });
    await runtime.refresh();
    expect(runtime.getSnapshot()).toMatchObject({ forbidden: true, loadError: null });
    // Unlike the other failures, this refusal empties the days. The duty session ends before the
    // tracking stops, and the last two calls are compared in that order.
    expect(runtime.getSnapshot().days).toEqual({});
    expect(trackingCalls.slice(-2)).toEqual(["endDriverDutySession", "stopTripTracking"]);
    // A restart without a network shows what the phone has stored. It must be nothing, or the
    // trips would come back to a driver who has lost them.
    field.phone.setOnline(false);
    expect((await openDay({ field })).runtime.getSnapshot().days).toEqual({});
  });

  test("let a driver begin shifts again whose account was put right after he had left the pages", async () => {
    const { app, runtime, release, platform, clock, trackingCalls } = await openDay();
    const putRight = platform.misbehave(faults.forbidden, { when: toTrips });
    await runtime.refresh();
    release();
    // Five seconds are longer than the three for which a runtime goes on without a holder, so the
    // old one has stopped when the account is put right.
    await clock.advance(5 * SECOND);
    putRight();
    // The list is emptied because the first start has already made this call. What is found
    // afterwards belongs to the new runtime, which is asked for but not even held.
    trackingCalls.length = 0;
    app.driverRuntime(runtime.subject);
    await clock.advance(SECOND);
    expect(trackingCalls).toContain("allowDriverDutySession");
  });

  test("are loaded though a full disk keeps no word of a step that has failed", async () => {
    const { enqueue, platform, phone, trip, stop, runtime, shown } = await openDay();
    platform.misbehave(faults.failing(), { when: toEvents });
    await enqueue({ type: "stop.arrived", tripId: trip.id, stopId: stop.id });
    phone.setDiskFull(true);
    // This changes the platform's own trip, as dispatch would. It must get through although the
    // failed step can't be noted on the disk and the step itself is still waiting.
    trip.stops[1]!.status = "skipped";
    await runtime.refresh(true);
    expect([shown()?.stops[1]?.status, runtime.getSnapshot().syncFailed]).toEqual(["skipped", true]);
  });

  test("that a full disk has kept from being stored are stored later, without a new step", async () => {
    const { field, phone, platform, trip, runtime } = await openDay();
    trip.stops[1]!.status = "skipped";
    // The new state reaches the runtime but not the disk.
    phone.setDiskFull(true);
    await runtime.refresh(true);
    phone.setDiskFull(false);
    // The second refresh gets no trips from the server, so the only thing it can store is what the
    // first one left in memory. The restart without a network proves that it did.
    platform.misbehave(faults.unreachable, { when: toTrips });
    await runtime.refresh(true);
    phone.setOnline(false);
    expect((await openDay({ field })).shown()?.stops[1]?.status).toBe("skipped");
  });

  test("keep no step from leaving while they are refused and the location service hangs", async () => {
    const { field, enqueue, platform, clock, trip, stop, runtime } = await openDay();
    field.hangTracking();
    const end = platform.misbehave(faults.forbidden, { when: toTrips });
    // The refusal makes the runtime end duty and tracking, and that service doesn't answer now.
    // The refresh is not awaited, since it may hang with it.
    void runtime.refresh();
    await clock.settle();
    end();
    await enqueue({ type: "stop.arrived", tripId: trip.id, stopId: stop.id });
    await clock.settle();
    expect(platform.data.applied(stop.id)).toHaveLength(1);
  });

  test("are asked for eight more times while the database is waking", async () => {
    const { field, runtime, platform, clock } = await openDay();
    const loads = watchLoads(field);
    const wake = platform.misbehave(faults.waking(2), { when: toTrips });
    await runtime.refresh();
    expect(runtime.getSnapshot().loadError).toBe("waking");
    await clock.advance(25 * SECOND);
    // Nine requests are the one of the refresh and eight repeats within 25 seconds. They stay with
    // one date instead of asking for three dates each time.
    expect(loads).toHaveLength(9);
    wake();
    await runtime.refresh();
    expect(runtime.getSnapshot().loadError).toBeNull();
  });

  test("are loaded again every five minutes of a trip", async () => {
    const { field, enqueue, trip, clock } = await openDay();
    await enqueue({ type: "trip.started", tripId: trip.id });
    // The first minute lets everything that the departure sets off pass, so the three requests
    // counted below are one regular load of three dates.
    await clock.advance(MINUTE);
    const loads = watchLoads(field);
    await clock.advance(5 * MINUTE);
    expect(loads).toHaveLength(3);
  });

  // The numbers are the requests allowed in an hour. Five minutes go into an hour twelve times,
  // and eleven leaves room for a load that falls just outside it. From the pocket a load asks for
  // one date, not for three as in front.
  test.each<[string, (day: Day) => unknown, number[]]>([
    ["every five minutes", () => {}, [11, 12]],
    [
      "no sooner while the platform is in trouble",
      ({ platform }) => platform.misbehave(faults.failing(), { when: toTrips }),
      [11, 12],
    ],
    [
      "also beside a photo that can't leave",
      (day) => {
        // The photo fails but the closing itself can leave, so the server's answer is not older
        // than what the driver has done and may be loaded.
        day.platform.misbehave(faults.failing(), { when: isFor("/v1/me/photos/upload-url") });
        return closeStop(day);
      },
      [11, 12],
    ],
    [
      "also beside the end of a trip that waits for a refused step",
      async ({ platform, trip, enqueue }) => {
        // The second trip of the day is used, as the first one has to stay on the road. Its stop
        // is already skipped, so the server refuses the closing, and the completion behind it
        // stays in the queue.
        const { id: tripId, stops } = platform.data.tripsOn(imran.employeeCode!, trip.date)[1]!;
        const [stop] = stops;
        stop!.status = "skipped";
        const closing = { type: "stop.failed", tripId, stopId: stop!.id, reason: "refused" } as const;
        await enqueue(closing, { type: "trip.completed", tripId });
      },
      [11, 12],
    ],
    [
      "never beside a step that can't leave",
      (day) => {
        // Steps that the server doesn't know yet hold the loading back altogether, hence no
        // request in the whole hour.
        day.platform.misbehave(faults.failing(), { when: toEvents });
        return closeStop(day);
      },
      [0],
    ],
    ["until the trip is over", ({ trip }) => Object.assign(trip, { status: "cancelled" }), [1]],
  ])("are loaded from the pocket, too: %s", async (_how, happen, timesAnHour) => {
    // The parked phone has to be built before the day is opened, since its clock is put in place
    // when the app starts.
    const day = await openDay({ field: createParkedField() });
    const { field, enqueue, trip, clock, phone } = day;
    await enqueue({ type: "trip.started", tripId: trip.id });
    await clock.settle();
    const loads = watchLoads(field);
    await happen(day);
    phone.setActive(false);
    await clock.advance(HOUR);
    // For the cancelled trip one request is right: that load brings the news that the trip is
    // over, and no further one follows.
    expect(timesAnHour).toContain(loads.length);
  });

  test("leave the pages alone on the road for as long as nothing changes", async () => {
    const { runtime, enqueue, trip, clock } = await openDay();
    await enqueue({ type: "trip.started", tripId: trip.id });
    await clock.advance(MINUTE);
    const draw = jest.fn();
    // The listener comes a minute after the departure and listens for three, so it is over before
    // the next regular load. Any call would mean a redraw without a change.
    runtime.subscribe(draw);
    await clock.advance(3 * MINUTE);
    expect(draw).not.toHaveBeenCalled();
  });
});

test("a driver who has closed the messages of new stop orders doesn't see them for a moment at the next start", async () => {
  const { field, clock, runtime, trip, platform } = await openDay();
  const next = platform.data.tripsOn(imran.employeeCode!, trip.date)[1]!;
  await runtime.closeOrder(trip);
  await runtime.closeOrder(next);
  // The reversed list is a new array, so the platform's trip keeps its order. Closing the message
  // again must replace the order stored for this trip.
  const reordered = { ...trip, stops: trip.stops.toReversed() };
  await runtime.closeOrder(reordered);
  const app = field.startApp();
  await app.signIn(imran);
  const restarted = app.driverRuntime(imran.sub);
  const shown = new Set<object>();
  // The set tells objects apart by identity. A snapshot that was ready before the orders had been
  // read would add a second, empty entry, which is why the listener is in place before the runtime
  // is held.
  restarted.subscribe(() => restarted.getSnapshot().ready && shown.add(restarted.getSnapshot().readOrders));
  app.retainDriverRuntime();
  await clock.advance(100);
  expect([...shown]).toEqual([{ [trip.id]: orderOf(reordered), [next.id]: orderOf(next) }]);
});

describe("a saved step", () => {
  test("counts down, leaves with its photo and changes no list meanwhile", async () => {
    const day = await openDay();
    const { runtime, clock, platform, phone, shown } = day;
    // The address of the file and the trip's id are taken off, because the platform's record of
    // the photo is compared with the rest.
    const { uri: _uri, tripId: _tripId, ...photo } = await closeStop(day);
    const before = runtime.getSnapshot();
    // Three entries wait: two steps and the photo. The stop already shows as failed, though the
    // server has heard nothing.
    expect([before.pending.length, shown()?.stops[0]?.status]).toEqual([3, "failed"]);
    await clock.advance(4_900);
    const after = runtime.getSnapshot();
    // 4,900 ms have passed but the snapshot's clock has moved by 4,500, so it goes in steps and
    // does not redraw the pages for each small wait.
    expect(after.clock - before.clock).toBe(4_500);
    expect([after.pending, after.days]).toEqual([before.pending, before.days]);
    // Equal content is not enough. The lists must be the same objects, or pages that compare them
    // would be drawn again with each step of the countdown.
    expect(after.pending === before.pending && after.days === before.days).toBe(true);
    expect(platform.data.events.size).toBe(0);

    // Together with the 4,900 ms before, this is just past the time for undoing, so both steps,
    // the photo and the deletion of its file have to follow promptly.
    await clock.advance(200);
    expect(runtime.getSnapshot().pending).toEqual([]);
    expect(platform.data.events.size).toBe(2);
    expect([...platform.data.photos.values()]).toMatchObject([{ request: photo }]);
    expect(phone.files.names("driver")).toEqual([]);
    const idle = runtime.getSnapshot();
    await clock.advance(10 * SECOND);
    // With nothing left to count down the snapshot must be the same object ten seconds later.
    expect(runtime.getSnapshot()).toBe(idle);
  });

  test("leaves at once and brings along what dispatch has changed", async () => {
    const { enqueue, clock, platform, trip, stop, shown } = await openDay();
    // Dispatch skips the second stop without telling the phone. No refresh is called below, so the
    // news must come with the sending of the arrival.
    trip.stops[1]!.status = "skipped";
    await enqueue({ type: "stop.arrived", tripId: trip.id, stopId: stop.id });
    await clock.settle();
    expect(platform.data.applied(stop.id)).toHaveLength(1);
    expect(
      shown()
        ?.stops.slice(0, 2)
        .map(({ status }) => status),
    ).toEqual(["arrived", "skipped"]);
  });

  test("is tried again by itself, also before the trip has left", async () => {
    const { enqueue, clock, platform, trip, stop } = await openDay();
    platform.misbehave(faults.failing(), { when: toEvents, times: 1 });
    // The trip has not started, so the loads that go with a trip on the road can't be what brings
    // the second try.
    await enqueue({ type: "stop.load_waived", tripId: trip.id, stopId: stop.id, reason: "other" });
    await clock.advance(MINUTE);
    expect(platform.data.applied(stop.id)).toHaveLength(1);
  });

  test.each<[string, (day: Day) => unknown, (day: Day) => unknown]>([
    ["the network is back", ({ phone }) => phone.setOnline(false), ({ phone }) => phone.setOnline(true)],
    [
      "the driver takes the phone up",
      ({ phone }) => phone.setActive(false),
      ({ phone }) => phone.setActive(true),
    ],
    ["the driver puts the phone away", () => {}, ({ phone }) => phone.setActive(false)],
    ["the app starts", () => {}, ({ field }) => openDay({ field })],
  ])("that has failed many times leaves as soon as %s", async (_when, before, happen) => {
    const day = await openDay();
    const { enqueue, clock, platform, trip, stop } = day;
    const end = platform.misbehave(faults.failing(), { when: toEvents });
    await enqueue({ type: "stop.arrived", tripId: trip.id, stopId: stop.id });
    // Six minutes of failures let the pauses between the tries grow long. No time is added after
    // the event below, so a try that a timer sets off would come too late.
    await clock.advance(6 * MINUTE);
    await before(day);
    // Taking the phone from the front or from the network may itself set off a try. It has to fail
    // before the fault ends, or it would be counted as the effect of the event.
    await clock.settle();
    end();
    await happen(day);
    await clock.settle();
    expect(platform.data.applied(stop.id)).toHaveLength(1);
  });

  test.each<[string, string, Fault, object]>([
    ["itself", "/v1/me/trip-events", faults.failing(), { syncFailed: true }],
    ["itself, since the sign-in is refused,", "/v1/me/trip-events", faults.signedOut, { syncFailed: true }],
    ["with its photo", "/v1/me/photos/upload-url", faults.failing(), { syncFailed: true }],
  ])("that fails %s says so until all of it has left", async (_what, path, fault, shown) => {
    const day = await openDay();
    const end = day.platform.misbehave(fault, { when: isFor(path) });
    await closeStop(day);
    // Six seconds take the step past its time for undoing, so it has been tried and has failed by
    // now.
    await day.clock.advance(6 * SECOND);
    expect(day.runtime.getSnapshot()).toMatchObject(shown);
    end();
    await day.clock.advance(MINUTE);
    expect(day.runtime.getSnapshot()).toMatchObject({ pending: [], syncFailed: false });
  });

  test("that the server refuses shows until the driver tries it again", async () => {
    const { enqueue, clock, platform, runtime, trip, stop } = await openDay();
    // The platform's stop is already skipped, so it answers that the step doesn't apply. That is
    // final, and the step moves from the waiting ones to the rejected.
    stop.status = "skipped";
    await enqueue({ type: "stop.failed", tripId: trip.id, stopId: stop.id, reason: "refused" });
    await clock.settle();
    const [refused, ...others] = runtime.getSnapshot().rejected;
    expect([refused?.lastError, others]).toEqual(["not_applied: stop_closed", []]);
    // The platform forgets the refused step and opens the stop again. The retry comes under the
    // same id, as the check of the waiting list shows, and would otherwise meet its old record.
    platform.data.events.clear();
    stop.status = "pending";
    const retrying = runtime.retry(refused!.id);
    await retrying;
    expect(runtime.getSnapshot()).toMatchObject({ pending: [{ id: refused!.id }], rejected: [] });
    await clock.settle();
    expect(platform.data.applied(stop.id)).toHaveLength(1);
  });

  test("is taken back into its form, with photo and note", async () => {
    const day = await openDay();
    const { runtime, clock, platform, trip, stop, shown } = day;
    const photo = await closeStop(day);
    // The result names the form to open again. The stop is pending at once, and the draft holds
    // the same photo under its old id, so it needn't be taken again.
    expect(await runtime.undo(stop.id)).toEqual({ tripId: trip.id, kind: "fail" });
    expect(shown()?.stops[0]?.status).toBe("pending");
    const draft = await runtime.drafts.read(stop.id, "fail");
    expect(draft).toMatchObject({ form: { note: "مغلق" }, shots: [{ clientId: photo.clientId }] });
    // There is nothing left to take back, which is answered with null and not with an error.
    expect(await runtime.undo(stop.id)).toBeNull();
    await clock.advance(MINUTE);
    expect([platform.data.events.size, shown()?.stops[0]?.status]).toEqual([0, "pending"]);
  });

  test("leaves at once when the driver puts the phone away", async () => {
    const day = await openDay();
    await closeStop(day);
    day.phone.setActive(false);
    await day.clock.settle();
    expect(day.platform.data.events.size).toBe(2);
  });

  test("leaves at once, too, when the phone is put away while it is being stored", async () => {
    const { runtime, clock, phone, platform, step, trip, stop } = await openDay();
    const body = step({ type: "stop.failed", tripId: trip.id, stopId: stop.id, reason: "refused" });
    // The call is not awaited: the phone is put away while the step is still on its way to the
    // disk. When it gets there, the hold must no longer count, although the time for undoing has
    // just begun.
    void runtime.enqueue({ events: [{ body, holdUntil: clock.now() + UNDO_MS }] });
    phone.setActive(false);
    await clock.settle();
    expect(platform.data.events.size).toBe(1);
  });

  test("has its photo sent now when the driver says so, also while another pass waits", async () => {
    const day = await openDay();
    const { clock, platform, runtime } = day;
    const end = platform.misbehave(faults.failing(), { when: isFor("/v1/me/photos/upload-url") });
    await closeStop(day);
    await clock.advance(10 * MINUTE);
    end();
    // The first call asks for a try now, and the second, ordinary one follows at once. It must not
    // replace the first, or the photo would keep waiting for its next turn after ten minutes of
    // failures.
    void runtime.sync(true);
    void runtime.sync();
    await clock.advance(100);
    expect([...platform.data.photos.values()]).toMatchObject([{ confirmedAt: expect.anything() }]);
  });

  test("that the phone can't read back at once is not called unsaved, or it would be made twice", async () => {
    const { app, enqueue, platform, trip, stop, clock } = await openDay();
    await enqueue({ type: "trip.started", tripId: trip.id });
    await clock.settle();
    // Writing works and reading the rows back fails. The step is already on the disk, so an error
    // here would lead the driver to record it again. One applied step in the end is the proof.
    const reading = jest.spyOn(await app.getDb(), "all").mockRejectedValue(new Error("busy"));
    await enqueue({ type: "stop.arrived", tripId: trip.id, stopId: stop.id });
    reading.mockRestore();
    await clock.advance(MINUTE);
    expect(platform.data.applied(stop.id)).toHaveLength(1);
  });

  test("is kept or refused as a whole, and the driver is told which", async () => {
    const { field, phone, clock, enqueue, trip, stop, runtime } = await openDay();
    const arrival = { type: "stop.arrived" as const, tripId: trip.id, stopId: stop.id };
    phone.setDiskFull(true);
    // The full disk refuses the step, and no trace of it may stay in the list. The same arrival is
    // then saved for good and outlasts the restart, and one event at the server shows that the
    // refused one did not come back.
    await expect(enqueue(arrival)).rejects.toThrow("full");
    expect(runtime.getSnapshot().pending).toEqual([]);
    phone.setDiskFull(false);
    phone.setOnline(false);
    await enqueue(arrival);
    const { shown } = await openDay({ field });
    expect(shown()?.stops[0]?.status).toBe("arrived");
    phone.setOnline(true);
    await clock.advance(SECOND);
    expect(field.platform.data.events.size).toBe(1);
  });
});

describe("a dead zone", () => {
  const isSent = ({ platform, stop }: Day) => {
    const [photo] = platform.data.photos.values();
    const steps = platform.data.applied(stop.id).map(({ type }) => type);
    // The closing and its photo travel separately, so both are looked for: the step must be
    // applied and the photo confirmed.
    return steps.includes("stop.failed") && Boolean(photo?.confirmedAt);
  };

  /** The phone goes into the pocket, where only the recording of positions wakes the app. */
  async function putAway({ app, phone }: Day): Promise<void> {
    const notice = { notificationTitle: "", notificationBody: "" };
    const options = { accuracy: "high", timeIntervalMs: 15 * SECOND, distanceIntervalM: 0, notice } as const;
    app.device.location.defineTask("positions", async () => true);
    await app.device.location.startUpdates("positions", options);
    // The recording has to run before the app goes to the background, since nothing else would
    // wake it there.
    phone.setActive(false);
  }

  test.each([
    ["in front", async () => {}],
    ["in the pocket", putAway],
  ])(
    "in which the phone keeps its connection lets a closed stop and its photo go at its end, the phone %s",
    async (_where, put) => {
      const day = await openDay();
      const { phone, clock } = day;
      // The connection stays up as far as the phone can tell, so no change of the network
      // announces the end of the zone. The runtime has to find out by trying, within 30 seconds
      // even after 20 minutes of failures.
      phone.setDeadZone(true);
      await closeStop(day);
      await put(day);
      await clock.advance(20 * MINUTE);
      expect(isSent(day)).toBe(false);
      phone.setDeadZone(false);
      await clock.advance(30 * SECOND);
      expect(isSent(day)).toBe(true);
    },
  );

  test("that ends while the trips are being loaded leaves no old ones on show", async () => {
    const { runtime, enqueue, trip, clock, phone } = await openDay();
    await enqueue({ type: "trip.started", tripId: trip.id });
    await clock.advance(SECOND);
    phone.setDeadZone(true);
    // This load starts inside the zone and is left without an answer. It must be given up soon
    // enough for another one to succeed within 15 seconds of the zone's end.
    void runtime.refresh();
    await clock.advance(5 * SECOND);
    phone.setDeadZone(false);
    await clock.advance(15 * SECOND);
    expect(runtime.getSnapshot().loadError).toBeNull();
  });

  test("of which the phone says nothing lets them go as well, also from the pocket", async () => {
    const day = await openDay();
    const { platform, clock } = day;
    // Without a filter the fault meets any request, while the phone still calls itself online.
    // Here up to six minutes are allowed until the next try.
    const end = platform.misbehave(faults.silent);
    await closeStop(day);
    await putAway(day);
    await clock.advance(20 * MINUTE);
    end();
    await clock.advance(6 * MINUTE);
    expect(isSent(day)).toBe(true);
  });

  test("leaves no crowd of requests behind, however often the network came and went in it", async () => {
    const day = await openDay();
    const { field, platform, phone, clock } = day;
    await closeStop(day);
    await putAway(day);
    const end = platform.misbehave(faults.silent);
    // The loop makes 101 changes three seconds apart. Odd ones bring the network, so it comes 50
    // times and is gone at the end. A pass left over from each return would make 150 requests for
    // trips.
    for (let change = 0; change <= 100; change += 1) {
      phone.setOnline(change % 2 === 1);
      await clock.advance(3 * SECOND);
    }
    end();
    // The watch begins with the platform well again, so it counts what was saved up in the zone
    // and not the attempts within it.
    const loads = watchLoads(field);
    phone.setOnline(true);
    await clock.advance(MINUTE);
    expect(isSent(day)).toBe(true);
    // At most two passes load the three days: the one under way and the one after it.
    expect(loads.length).toBeLessThanOrEqual(6);
  });
});

describe("a departure that the server must confirm", () => {
  test("is confirmed once, also when the answer to the first try was lost", async () => {
    const day = await openDay({ person: salem });
    const departure = await loadTruck(day);
    day.platform.misbehave(faults.cutOff, { when: toEvents, times: 1 });
    // The answer is lost after the server has taken the step, so the driver sees an error. The
    // next attempt carries a new id, as a second press would, and must still yield one departure
    // and one start of duty.
    await expect(day.runtime.confirmDeparture(departure)).rejects.toThrow();
    expect(await day.runtime.confirmDeparture({ ...departure, clientId: day.runtime.newId() })).toBe(true);
    expect(day.shown()?.status).toBe("in_progress");
    expect(day.field.trackingCalls.filter((name) => name === "startDriverDuty")).toHaveLength(1);
    expect(day.platform.data.applied(day.trip.id).filter(({ type }) => type === "trip.started")).toHaveLength(
      1,
    );
  });

  test.each([
    { steps: ["trip.started"] as const, told: ["startDriverDuty"] },
    { steps: ["trip.completed"] as const, told: ["finishDriverDutyTrip"] },
    // A trip that ends as it starts has never left, so no shift begins.
    { steps: ["trip.started", "trip.completed"] as const, told: ["finishDriverDutyTrip"] },
  ])("has the shift follow the trip: $steps", async ({ steps, told }) => {
    const { enqueue, trip, field } = await openDay();
    await enqueue(...steps.map((type) => ({ type, tripId: trip.id, odometer: null })));
    // Opening the day makes tracking calls of its own, so the list is reduced to the two that
    // follow a trip.
    const follows = ["startDriverDuty", "finishDriverDutyTrip"];
    expect(field.trackingCalls.filter((name) => follows.includes(name))).toEqual(told);
  });

  test("goes ahead of photos, which take long", async () => {
    const day = await openDay({ person: salem });
    const departure = await loadTruck(day);
    day.platform.misbehave(faults.failing(), { when: isFor("/v1/me/photos/upload-url"), times: 1 });
    day.platform.misbehave(faults.slow(MINUTE), { when: isUpload });
    await closeStop(day);
    // By now the closing has left and the photo has failed its first try, so it is waiting when
    // the departure is asked for.
    await day.clock.advance(6 * SECOND);
    void day.runtime.confirmDeparture(departure);
    await day.clock.advance(SECOND);
    // One second is far less than the minute that an upload takes, so the departure can't have
    // stood behind it.
    expect(day.shown()?.status).toBe("in_progress");
    // The photos follow at once.
    await day.clock.advance(MINUTE);
    // 61 seconds have passed since the departure was asked for, and the upload takes 60 of them.
    // It must therefore have begun right after the departure, not at some later retry.
    expect(day.runtime.getSnapshot().pending).toEqual([]);
  });

  test("hears from the office ahead of photos that wait, and they follow", async () => {
    const day = await openDay({ person: salem });
    await loadTruck(day);
    day.platform.misbehave(faults.failing(), { when: isFor("/v1/me/photos/upload-url"), times: 1 });
    day.platform.misbehave(faults.slow(20 * SECOND), { when: isUpload });
    // Three closings leave three photos. At 20 seconds each, they would hold up the trips for a
    // minute if they went in one go.
    for (let photos = 0; photos < 3; photos += 1) await closeStop(day);
    await day.clock.advance(6 * SECOND);
    void day.runtime.sync(true);
    await day.clock.advance(SECOND);
    const loads = watchLoads(day.field);
    // One upload is under way and is not broken off. 21 seconds after the sync it has ended, and
    // the one date asked for must have gone before the second photo.
    void day.runtime.refreshDay(day.trip.date);
    await day.clock.advance(20 * SECOND);
    expect(loads).toEqual(["2026-03-02"]);
    await day.clock.advance(MINUTE);
    expect(day.runtime.getSnapshot().pending).toEqual([]);
  });

  test("does not overtake load steps that have not arrived", async () => {
    const day = await openDay({ person: salem });
    day.platform.misbehave(faults.failing(), { when: toEvents, times: 3 });
    const departure = await loadTruck(day);
    // A departure before its load steps would reach a server that doesn't know the truck is
    // loaded. So it fails with an error, and nothing may have arrived.
    await expect(day.runtime.confirmDeparture(departure)).rejects.toThrow("not been sent");
    expect(day.platform.data.events.size).toBe(0);
  });

  test("holds against an older trips answer and a full disk", async () => {
    const day = await openDay({ person: salem });
    const departure = await loadTruck(day);
    // This answer is asked for before the departure and arrives after it, so it may still show the
    // trip as not started. It must not undo what the server has confirmed since.
    day.platform.misbehave(faults.slow(5 * SECOND), { when: toTrips, times: 1 });
    void day.runtime.refresh();
    await day.clock.settle();
    // The full disk can't keep the confirmed departure either, so for now it lives in memory. The
    // server has it, and true is the right answer all the same.
    day.phone.setDiskFull(true);
    const confirmed = day.runtime.confirmDeparture(departure);
    await day.clock.advance(6 * SECOND);
    expect(await confirmed).toBe(true);
    expect(day.shown()?.status).toBe("in_progress");

    // The next step brings the departure to the disk, also while the network keeps everything else waiting.
    day.platform.misbehave(faults.silent, { when: toTrips });
    void day.runtime.refresh();
    await day.clock.settle();
    day.phone.setOnline(false);
    day.phone.setDiskFull(false);
    await day.enqueue({ type: "stop.arrived", tripId: day.trip.id, stopId: day.stop.id });
    // The network is gone, so the restarted app shows what the last step has brought to the disk.
    const { shown } = await openDay({ person: salem, field: day.field });
    expect(shown()?.stops[0]?.status).toBe("arrived");
  });

  test("does not wait for another trip's steps", async () => {
    const { clock, enqueue, platform, runtime, step, stop, trip } = await openDay();
    const nextTrip = platform.data.tripsOn(imran.employeeCode!, "2026-03-02")[1]!;
    stop.status = "skipped";
    await enqueue(
      { type: "stop.failed", tripId: trip.id, stopId: stop.id, reason: "refused" },
      { type: "trip.completed", tripId: trip.id },
    );
    await clock.settle();
    // The closing is refused and has left the list, and the completion that depends on it still
    // waits. It belongs to the first trip and must not block the departure of the next.
    expect(runtime.getSnapshot().pending).toHaveLength(1);
    expect(await runtime.confirmDeparture(step({ type: "trip.started", tripId: nextTrip.id }))).toBe(true);
  });

  test("is refused by the server, and the screens show its view", async () => {
    const day = await openDay({ person: salem });
    const { runtime, step, trip, clock, field } = day;
    const loads = watchLoads(field);
    // The truck has not been loaded, so the server says no. That gives false, whereas a departure
    // that couldn't be sent or lost its answer is an error. The three requests afterwards fetch
    // the server's view.
    expect(await runtime.confirmDeparture(step({ type: "trip.started", tripId: trip.id }))).toBe(false);
    await clock.settle();
    expect(loads).toHaveLength(3);
  });
});

describe("the one runtime of the app", () => {
  test("goes on for three seconds without a holder", async () => {
    const { app, runtime, release, clock } = await openDay();
    release();
    // Releasing twice must count once. Otherwise the second release would cancel out the holder
    // that comes two seconds later, and the runtime would stop under it.
    release();
    await clock.advance(2 * SECOND);
    const releaseAgain = app.retainDriverRuntime();
    await clock.advance(MINUTE);
    expect(app.driverRuntime(imran.sub)).toBe(runtime);
    releaseAgain();
    await clock.advance(4 * SECOND);
    expect(app.driverRuntime(imran.sub)).not.toBe(runtime);
  });

  test.each([
    ["the same", imran],
    ["another", salem],
  ])("goes on for a slow screen of %s driver, which holds it only once it is drawn", async (_who, person) => {
    const { app, release, clock, field } = await openDay();
    release();
    await app.signIn(person);
    await clock.advance(2.9 * SECOND);
    // Asking for the runtime at 2.9 seconds, just before the old one would stop, has to give it
    // more time. At 3.9 seconds it is held, and its three requests show that it still works.
    const runtime = app.driverRuntime(person.sub);
    await clock.advance(SECOND);
    app.retainDriverRuntime();
    const loads = watchLoads(field);
    await runtime.refresh();
    expect(loads).toHaveLength(3);
  });

  const isClosing = (_request: Request, body: string) => body.includes("stop.failed");
  test.each([
    ["the closing of a stop", isClosing],
    ["its photo", isUpload],
  ])("shows %s that the one before it was still sending, and sends nothing twice", async (_what, isSlow) => {
    const day = await openDay();
    const { app, clock, platform, release, requests, trip, stop } = day;
    await closeStop(day);
    // A filter is given the request without its body, so the body is taken from the last entry of
    // the log, which belongs to the request being judged.
    const when = (request: Request) => isSlow(request, requests.at(-1)!.body);
    platform.misbehave(faults.slow(10 * SECOND), { when, times: 1 });
    // No trips come from the server any more. What the next runtime shows of the stop must come
    // from the phone and from what the old runtime finishes sending.
    platform.misbehave(faults.unreachable, { when: toTrips });
    await clock.advance(5 * SECOND);
    release();
    await clock.advance(4 * SECOND);
    // Four seconds after its release the old runtime has stopped, but its slow request is still
    // open. The new one must wait for that outcome instead of sending the same things again.
    const next = app.driverRuntime(imran.sub);
    await clock.advance(10 * SECOND);
    const { pending, days } = next.getSnapshot();
    expect([pending, findTrip(days, [], trip.id)?.trip.stops[0]?.status]).toEqual([[], "failed"]);
    expect(platform.data.applied(stop.id)).toHaveLength(2);
    expect(requests.filter(({ path }) => path === "/v1/me/photos/upload-url")).toHaveLength(1);
  });

  test("keeps a driver's steps for that driver when somebody else signs in", async () => {
    const { app, enqueue, trip, phone, clock, platform, runtime } = await openDay();
    phone.setOnline(false);
    await enqueue({ type: "trip.started", tripId: trip.id });
    await app.signOut();
    expect(runtime.getSnapshot().days).toEqual({});
    await app.signIn(salem);
    const hers = app.driverRuntime(salem.sub);
    phone.setOnline(true);
    await clock.advance(MINUTE);
    // The step of the first driver is counted among the others but is not listed, and the entry
    // for the day only has to be there. It may not be sent under the second driver's sign-in.
    expect(hers.getSnapshot()).toMatchObject({ pending: [], others: 1, days: { "2026-03-02": {} } });
    expect(platform.data.events.size).toBe(0);

    await app.signIn(imran);
    app.driverRuntime(imran.sub);
    await clock.advance(MINUTE);
    // The step has outlasted the sign-out and leaves under the name of the driver who made it.
    expect([...platform.data.events.values()]).toMatchObject([{ driver: imran.employeeCode }]);
  });

  test("deletes the trips of another driver whose sign-in has only run out", async () => {
    const { app, clock } = await openDay();
    // There is no sign-out before this, so nothing has had the chance to clear the first driver's
    // trips. The start of the second driver's runtime must do it.
    await app.signIn(salem);
    app.driverRuntime(salem.sub);
    await clock.advance(SECOND);
    const db = await app.getDb();
    // The part of a key before ":trips:" names the driver. One such part left in the table means
    // that the other driver's rows are gone.
    const stored = await db.all<{ key: string }>("SELECT key FROM kv WHERE key LIKE 'driver:%:trips:%'");
    expect(new Set(stored.map(({ key }) => key.split(":trips:")[0]))).toEqual(
      new Set([`driver:${salem.sub}`]),
    );
  });

  test("keeps nothing of the trips after a sign-out, whatever is still answered", async () => {
    const { app, runtime, clock, platform } = await openDay();
    platform.misbehave(faults.slow(5 * SECOND), { when: toTrips });
    void runtime.refresh();
    // The requests are out before the sign-out and are answered five seconds later. Such a late
    // answer must be written neither to the snapshot nor to the table.
    await clock.settle();
    await app.signOut();
    await clock.advance(MINUTE);
    expect(runtime.getSnapshot().days).toEqual({});
    const db = await app.getDb();
    expect(await db.all("SELECT key FROM kv WHERE key LIKE 'driver:%:trips:%'")).toEqual([]);
  });

  test("doesn't show trips again that a full disk has kept at the sign-out", async () => {
    const day = await openDay();
    const { field, app, clock, phone, platform, stop } = day;
    // The sign-out can't delete the stored trips now. As the server gives none afterwards, any
    // trip on show would be one of those left behind.
    phone.setDiskFull(true);
    await app.signOut();
    phone.setDiskFull(false);
    await app.signIn(imran);
    platform.misbehave(faults.unreachable, { when: toTrips });
    app.driverRuntime(imran.sub).resume();
    await closeStop(day);
    await clock.advance(MINUTE);
    // Steps still work and leave while the trips are hidden, and the restart at the end must not
    // bring the old trips back either.
    expect(platform.data.applied(stop.id)).toHaveLength(2);
    expect((await openDay({ field })).shown()?.stops[0]?.status).toBeUndefined();
  });

  test("doesn't show such trips after a restart either", async () => {
    const { field, app, phone, platform } = await openDay();
    phone.setDiskFull(true);
    await app.signOut();
    phone.setDiskFull(false);
    platform.misbehave(faults.unreachable, { when: toTrips });
    expect((await openDay({ field })).runtime.getSnapshot().days).toEqual({});
  });

  test.each([
    ["at once", 0, 0],
    ["when the one before it has stopped", 5 * SECOND, 0],
    ["after a request that fails", 0, 1],
  ])("shows the trips during an upload from before the sign-out: %s", async (_when, pauseMs, failures) => {
    const day = await openDay();
    const { app, clock, platform, release, requests, trip } = day;
    // The upload started before the sign-out goes on for a minute and is still running when the
    // same driver returns. The trips must not wait for it.
    platform.misbehave(faults.slow(MINUTE), { when: isUpload });
    await closeStop(day);
    await clock.advance(6 * SECOND);
    release();
    await app.signOut();
    // Five seconds are enough for the released runtime to stop, so this case gets a new one,
    // whereas the others come back while the old one still goes on.
    await clock.advance(pauseMs);
    platform.misbehave(faults.unreachable, { when: toTrips, times: failures });
    await app.signIn(imran);
    const runtime = app.driverRuntime(imran.sub);
    app.retainDriverRuntime();
    await clock.advance(100 + failures * 30 * SECOND);
    const { days, refreshing } = runtime.getSnapshot();
    expect([findTrip(days, [], trip.id)?.trip.stops[0]?.status, refreshing]).toEqual(["failed", false]);
    await clock.advance(2 * MINUTE);
    expect(runtime.getSnapshot().pending).toEqual([]);
    // One request for an upload address means that the photo was not started a second time beside
    // the upload still under way.
    expect(requests.filter(({ path }) => path === "/v1/me/photos/upload-url")).toHaveLength(1);
  });

  test("shows the trips again when the same driver comes back", async () => {
    const { app, runtime, release, clock } = await openDay();
    release();
    await app.signOut();
    await app.signIn(imran);
    // The return falls within the three seconds after the release, so the same runtime is handed
    // out. The sign-out has emptied it, and it has to load its three days again.
    expect(app.driverRuntime(imran.sub)).toBe(runtime);
    app.retainDriverRuntime();
    await clock.advance(100);
    expect(Object.keys(runtime.getSnapshot().days)).toHaveLength(3);
  });
});

describe("the form of a stop keeps its photos", () => {
  const DAYS = 24 * HOUR;

  async function fillIn({ app, phone, runtime, trip, stop, clock }: Day): Promise<void> {
    const clientId = runtime.newId();
    const photo = phone.files.capture(new Uint8Array(9));
    const stored = await createPhotoFiles(app.device).storePhoto(photo, clientId);
    await runtime.drafts.write({
      kind: "fail",
      tripId: trip.id,
      stopId: stop.id,
      updatedAt: new Date(clock.now()).toISOString(),
      form: { reason: "", note: "" },
      shots: [{ clientId, ...stored, capturedAt: null }],
      strokes: null,
    });
  }

  // A draft without its photo, or a photo without its draft, counts as lost.
  const isWhole = async ({ runtime, stop, phone }: Day) =>
    (await runtime.drafts.read(stop.id, "fail")) !== null && phone.files.names("driver").length === 1;

  test.each([-2 * DAYS, 2 * DAYS])("when the phone's clock, %i ms off, is put right", async (offBy) => {
    const field = createField();
    field.clock.setBy(offBy);
    const day = await openDay({ field });
    await fillIn(day);
    // The form is now dated two days in the past or in the future. Judged by that date alone it
    // would look stale or not yet written, and it must be kept in both cases.
    field.clock.setBy(-offBy);
    expect(await isWhole(day)).toBe(true);
    // The driver goes on before the server has told the time again.
    await day.runtime.drafts.write((await day.runtime.drafts.read(day.stop.id, "fail"))!);
    await day.runtime.refresh();
    expect(await isWhole(day)).toBe(true);
  });

  test("when it was begun without a network and with a wrong clock, for a day", async () => {
    const field = createField();
    // The first start, still with a network and the right time, fills the phone's storage. The
    // second one then has trips to show but no server to tell it the time.
    await openDay({ field });
    field.phone.setOnline(false);
    field.clock.setBy(-2 * DAYS);
    const day = await openDay({ field });
    await fillIn(day);
    field.clock.setBy(2 * DAYS);
    expect(await isWhole(day)).toBe(true);
    field.phone.setOnline(true);
    await field.clock.advance(MINUTE);
    expect(await isWhole(day)).toBe(true);
    // The wrong date has earned the form a new day, not an endless life: 25 hours after it was put
    // right, the form is no longer whole.
    await field.clock.advance(25 * HOUR);
    await day.runtime.refresh();
    expect(await isWhole(day)).toBe(false);
  });
});

test("photos that nobody needs are deleted, those of a form or of a waiting step stay", async () => {
  const day = await openDay();
  const { field, app, phone, clock, runtime, trip, stop } = day;
  const files = createPhotoFiles(app.device);
  const shoot = async () => {
    const clientId = runtime.newId();
    return {
      clientId,
      ...(await files.storePhoto(phone.files.capture(new Uint8Array(9)), clientId)),
      capturedAt: null,
    };
  };
  const draftOf = async (stopId: string) => {
    const shots = [await shoot()];
    const updatedAt = new Date(clock.now()).toISOString();
    const form = { reason: "" as const, note: "" };
    await runtime.drafts.write({
      kind: "fail",
      tripId: trip.id,
      stopId,
      updatedAt,
      form,
      shots,
      strokes: null,
    });
    return shots[0]!;
  };
  // Four photos are made here: one that belongs to nothing, one in the form of the first stop, one
  // in the form of the second stop and one with the closing.
  await shoot();
  await draftOf(stop.id);
  const open = await draftOf(trip.stops[1]!.id);
  phone.setOnline(false);
  // Closing the first stop finishes its form, so the photo of that draft is no longer needed, and
  // the one sent along with the closing is.
  const waiting = await closeStop(day);
  // Two hours pass before the restart, so the photos are not fresh when the app looks for ones to
  // delete.
  await clock.advance(2 * HOUR);

  phone.setOnline(true);
  // The upload must fail, or the waiting photo would leave and its file would be deleted for a
  // different reason.
  field.platform.misbehave(faults.unreachable, { when: isFor("/v1/me/photos/upload-url") });
  await openDay({ field });
  expect(phone.files.names("driver").sort()).toEqual(
    [open, waiting].map(({ clientId }) => `${clientId}.jpg`).sort(),
  );
});
