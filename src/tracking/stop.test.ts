/*
 * Tests that stopping, ending a shift or signing out really ends the recording of positions, at
 * whatever moment it comes. `onTheRoad` sets up a moving truck and a phone whose calls can be
 * interrupted through `hook`, hung or made to fail. The tests then compare the time of the stop
 * with `newestPosition`, which looks at the server and at the phone's queue alike, so a late
 * position can't hide in either.
 */
import { type Person } from "../../standin/people";
import { createFaults } from "../device/simulated/faults";
import { readGrant } from "./base/grant";
import { CONSENT_MARKER_KEY } from "./base/keys";
import { stepThrough } from "./testing/steps";
import { createWorkDay, imran, MINUTE, queuedTimes, salem } from "./testing/work-day";

/** How long it takes until the next position is due, for a trip as for a duty. */
const NEXT_POSITION_MS = 16_500;

type World = Awaited<ReturnType<typeof onTheRoad>>;

/** A driver on a trip, and a way to have something happen wherever the app waits for the phone. */
async function onTheRoad(driver: Person) {
  const day = createWorkDay(driver);
  const hook = { onStep: () => {} };
  // The secure store has faults of its own beside `phone.faults`, so a test that wants a call to
  // hang sets it in both.
  const keyStore = createFaults(day.clock);
  const { tracking, db, loadTrips } = await day.openApp({
    changed: (phone) =>
      stepThrough({ ...phone, secureStore: keyStore.apply(phone.secureStore) }, () => hook.onStep()),
  });
  const trip = day.depart();
  await loadTrips();
  // Only `salem` drives duties in these tests, so only he has to answer the duty notice.
  if (driver === salem) await day.until(tracking.recordDutyNoticeChoice(day.subject, "en", "read"));
  day.phone.location.notice = 600;
  day.phone.truck.drive([{ to: { lat: 40, lng: 47 }, kmh: 80 }]);

  const { tripPositions, duties } = day.platform.data;
  const newestPosition = async () => {
    const sent = [...tripPositions.values(), ...[...duties.values()].flatMap(({ positions }) => positions)];
    // The leading 0 is the answer when no position exists; without it `Math.max` would give
    // -Infinity.
    return Math.max(0, ...sent.map(({ recordedAt }) => Date.parse(recordedAt)), ...(await queuedTimes(db)));
  };
  return { ...day, tracking, db, trip, hook, keyStore, newestPosition };
}

const startTrip = ({ tracking, subject, trip }: World): Promise<unknown> =>
  tracking.startTripTracking({ subject, trip, notificationTitle: "Sharing", notificationBody: "" });
const startDuty = ({ tracking, subject }: World): Promise<unknown> => tracking.startDriverDuty(subject);
const stopTrip = ({ tracking, subject, trip }: World) => tracking.stopTripTracking(subject, trip.id);
const stopDuty = ({ tracking, subject }: World) => tracking.stopDriverDuty(subject);
/**
 * Signing out takes two calls, one for the duty and one without a trip id for the trips, so it
 * fits both kinds of driver.
 */
const signOut = async ({ tracking, subject }: World) => {
  await tracking.endDriverDutySession(subject);
  await tracking.stopTripTracking(subject);
};
const capture = ({ phone }: World) => phone.location.deliver([phone.location.fix()]);

describe("once the driver has stopped, no later position is kept, whatever the app was waiting for", () => {
  test.each([
    {
      name: "stopping a trip while it records",
      driver: imran,
      start: startTrip,
      act: capture,
      stop: stopTrip,
    },
    { name: "stopping a trip while it starts", driver: imran, act: startTrip, stop: stopTrip },
    { name: "ending a duty while it records", driver: salem, start: startDuty, act: capture, stop: stopDuty },
    { name: "ending a duty while it starts", driver: salem, act: startDuty, stop: stopDuty },
    {
      name: "signing out while a trip records",
      driver: imran,
      start: startTrip,
      act: capture,
      stop: signOut,
    },
    {
      name: "signing out while a duty records",
      driver: salem,
      start: startDuty,
      act: capture,
      stop: signOut,
    },
    { name: "signing out while a duty starts", driver: salem, act: startDuty, stop: signOut },
  ])("$name", async ({ driver, start, act, stop }) => {
    const world = await onTheRoad(driver);
    const { tracking, subject, clock, phone, db, hook, until, newestPosition } = world;
    // Each round begins the work anew and stops it one step later than the round before. Once
    // `act` is over before step `moment` comes, nothing has been stopped from within, and that
    // round is the last.
    for (let moment = 1, reached = true; reached; moment += 1) {
      // Signing out in the round before has closed the session, so it must be allowed again before
      // anything can start.
      await until(tracking.allowDriverDutySession(subject));
      if (start) await until(start(world));
      // Where a case has no `start`, the left side is undefined and passes; the others must be
      // recording by now.
      expect(start && phone.location.updates()).not.toBeNull();
      await clock.advance(NEXT_POSITION_MS);

      let steps = 0;
      let stopping: Promise<unknown> | null = null;
      let stoppedAt = 0;
      hook.onStep = () => {
        if ((steps += 1) !== moment) return;
        // Taken before the stop begins, so a position recorded while the stop is still under way
        // counts as late.
        stoppedAt = clock.now();
        stopping = stop(world);
      };
      await until(act(world));
      hook.onStep = () => {};
      reached = stopping !== null;
      // The last round stops only after the work is done, which checks the plain order of events
      // too.
      if (!stopping) stoppedAt = clock.now();
      await until(stopping ?? stop(world));

      const left = {
        updates: phone.location.updates(),
        marker: phone.secure.get(CONSENT_MARKER_KEY),
        grant: await readGrant(db),
      };
      // A stop leaves nothing from which recording could resume: no location updates, no consent
      // marker and no grant.
      expect({ moment, ...left }).toEqual({ moment, updates: null, marker: undefined, grant: null });
      await clock.advance(NEXT_POSITION_MS);
      await until(capture(world));
      // A fix is delivered even after the stop. If it were kept 16.5 seconds after `stoppedAt`,
      // `late` would be at least 16,500 and not 0.
      expect({ moment, late: Math.max(0, (await newestPosition()) - stoppedAt) }).toEqual({
        moment,
        late: 0,
      });
    }
    // Guards against an empty success: if no position had ever been kept, none could have been
    // late.
    if (act === capture) expect(await newestPosition()).toBeGreaterThan(0);
  });
});

describe.each([
  ["trip", imran, startTrip, stopTrip],
  ["duty", salem, startDuty, stopDuty],
])("when a %s is stopped", (_what, driver, start, stop) => {
  test("a phone without room for a word stops recording all the same", async () => {
    const world = await onTheRoad(driver);
    const { clock, phone, until, newestPosition } = world;
    await until(start(world));
    phone.setDiskFull(true);
    // The caller learns that the disk is full, yet the phone must have stopped giving positions
    // all the same.
    await expect(until(stop(world))).rejects.toThrow("full");
    const stoppedAt = clock.now();
    expect(phone.location.updates()).toBeNull();
    // With room again, a fix that comes now could be stored, so its absence is due to the stop and
    // not to the full disk.
    phone.setDiskFull(false);
    await clock.advance(NEXT_POSITION_MS);
    await until(capture(world));
    expect(await newestPosition()).toBeLessThanOrEqual(stoppedAt);
  });

  test("positions that wait for their turn are dropped", async () => {
    const world = await onTheRoad(driver);
    const { clock, phone, until, newestPosition } = world;
    await until(start(world));
    await clock.advance(NEXT_POSITION_MS);
    expect(await newestPosition()).toBeGreaterThan(0);

    // The phone gives no more fixes by itself, so the ones that follow are those delivered by
    // hand.
    phone.location.fallSilent();
    await clock.advance(NEXT_POSITION_MS);
    const deliver = (timestamp: number) => phone.location.deliver([phone.location.fix({ timestamp })]);
    const now = clock.now();
    // These two deliveries begin before the stop and a third right after it, so fixes are waiting
    // on both sides of it. None stamped `now` may be kept.
    const batches = [deliver(0), deliver(now)];
    await until(Promise.all([stop(world), deliver(now), ...batches]));
    expect(await newestPosition()).toBeLessThan(now);
  });
});

test("a driver is off duty by choice only if he has ended the phone's last shift himself", async () => {
  const world = await onTheRoad(salem);
  const { tracking, subject, until } = world;
  const hasEndedByItself = async () => (await until(tracking.dutyStatus(subject))).endedByItself ?? false;
  // Before any shift, the status already says that the driver isn't off duty by his own choice.
  expect(await hasEndedByItself()).toBe(true);
  await until(startDuty(world));
  await until(signOut(world));
  await until(tracking.allowDriverDutySession(subject));
  // Signing out ends the shift but isn't a choice to be off duty, so the flag stays true.
  expect(await hasEndedByItself()).toBe(true);
  const putOff = () => tracking.recordDutyNoticeChoice(subject, "en", "not_now");
  // Ending the shift and answering "not now" to the notice both count as his choice. A shift is
  // started before each, so neither rests on the result of the other.
  for (const end of [() => stopDuty(world), putOff]) {
    await until(startDuty(world));
    await until(end());
    expect(await hasEndedByItself()).toBe(false);
  }
});

describe.each([
  ["ends the shift", stopDuty],
  ["signs out", ({ tracking, subject }: World) => tracking.endDriverDutySession(subject)],
])("a driver who %s", (_what, stop) => {
  test.each([
    ...["servicesEnabled", "isUpdating", "startUpdates", "stopUpdates", "getTarvoDutyRequestStateAsync"],
    ...["read", "get", "set", "delete"],
  ])("waits for no call that the phone never answers, nor does any other work (%s)", async (call) => {
    const world = await onTheRoad(salem);
    const { tracking, subject, db, clock, phone, until, keyStore } = world;
    // Used before and after the fault: the second time it proves that no hung call has left
    // tracking stuck.
    const startAgain = async () => {
      await until(tracking.allowDriverDutySession(subject));
      await until(startDuty(world));
      await clock.advance(MINUTE);
      await until(tracking.reconcileTrackingState(subject));
      expect(await until(tracking.dutyStatus(subject))).toMatchObject({ tracking: true });
    };
    await startAgain();
    // The list mixes calls of the phone and of its secure store, so the fault is set on both.
    for (const faults of [phone.faults, keyStore]) faults.set(call, "hang");
    phone.location.endService();
    // Neither call is awaited, since it may hang. They are there to be stuck already when the stop
    // comes.
    void tracking.reconcileTrackingState(subject).catch(() => undefined);
    void tracking.dutyStatus(subject).catch(() => undefined);
    await clock.advance(5_000);

    // The stop has 40 seconds of the test's clock to come to an end. A rejection counts as well,
    // since only waiting for ever is ruled out here.
    let isOver = false;
    void stop(world)
      .catch(() => undefined)
      .then(() => (isOver = true));
    for (let second = 0; second < 40; second += 1) {
      await clock.advance(1000);
      // The awaited write shows that the database still serves other work while the calls hang; a
      // transaction held open by one of them would block it.
      await db.run("INSERT OR REPLACE INTO kv (key, value) VALUES ('delivery', ?)", [second]);
    }
    expect(isOver).toBe(true);
    for (const faults of [phone.faults, keyStore]) faults.clear(call);
    await startAgain();
  });
});
