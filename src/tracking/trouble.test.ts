/*
 * Puts a duty through faults and checks that tracking recovers. `troubledDay` starts a duty's trip
 * and returns `strike`, which causes one random trouble, and `mend`, which undoes them and reopens
 * the app. The last test instead fails single reads of the key store, one after another.
 */
import { readDuty } from "./base/duty-record";
import { createWorkDay, MINUTE, NORTH, salem, YARD } from "./testing/work-day";

/**
 * `mend` clears faults by this same list, so a call that is made to fail must be named here or it
 * stays broken.
 */
const CALLS = [
  "hasTripServiceNotice",
  "inspectWatchdog",
  "armWatchdog",
  "watchdogFix",
  "startUpdates",
  "read",
];

/** A duty's trip on a phone that loses its network, its process, its disk space and more. */
async function troubledDay(seed: number) {
  const day = createWorkDay(salem, seed);
  const { clock, phone, subject, until, random } = day;
  let app = await day.openApp();
  await app.loadTrips();
  await until(app.tracking.recordDutyNoticeChoice(subject, "en", "read"));
  await clock.advance(MINUTE);
  day.depart();
  await app.loadTrips();
  phone.truck.drive(
    Array.from({ length: 10 }, () => [
      { to: NORTH, kmh: 60 },
      { standMs: 5 * MINUTE },
      { to: YARD, kmh: 60 },
    ]).flat(),
  );

  const oneOf = <Item>(items: readonly Item[]) => items[Math.floor(random() * items.length)]!;
  const openApp = async () => {
    // Frees the disk before the app starts and writes; `mend` relies on this, as it doesn't do so
    // itself.
    phone.setDiskFull(false);
    app = await day.openApp();
    await until(app.tracking.reconcileTrackingState(subject));
  };
  // `openApp` stands here twice, so it makes up 2 of 12 picks and the app comes back more often.
  // The picks draw on the day's seeded `random`.
  const troubles = [
    () => phone.kill(),
    () => phone.location.endService(),
    () => phone.reboot(),
    () => phone.setOnline(random() < 0.5),
    () => phone.setDiskFull(random() < 0.5),
    () => phone.setActive(false),
    () => phone.location.updates() && phone.location.fallSilent(),
    () => void (phone.location.enabled = random() < 0.7),
    () => void (phone.location.notice = oneOf([0, 2000, "never"])),
    () => phone.faults.set(oneOf(CALLS), oneOf(["fail", { lateMs: 5000 }])),
    openApp,
    openApp,
  ];
  const mend = async () => {
    // Faults and settings are put right before `openApp`, because that reconciles at once and
    // would meet them again.
    for (const call of CALLS) phone.faults.clear(call);
    Object.assign(phone.location, { enabled: true, notice: 0 });
    phone.setOnline(true);
    await openApp();
    return app;
  };
  return { ...day, strike: () => oneOf(troubles)(), mend };
}

test.each([1, 2, 3, 4, 5, 6])(
  "whatever happens to a phone, its duty goes on once all is mended, and a stop still stops it (seed %i)",
  async (seed) => {
    const { clock, phone, subject, until, random, duties, strike, mend } = await troubledDay(seed);
    for (let hit = 0; hit < 20; hit += 1) {
      await strike();
      await clock.advance(random() * 2 * MINUTE);
    }
    // Takes `tracking` and `db` from the app that `mend` has opened, since earlier ones may belong
    // to a killed process.
    const { tracking, db } = await mend();
    await clock.advance(2 * MINUTE);
    await until(tracking.reconcileTrackingState(subject));
    expect(await until(tracking.dutyStatus(subject))).toEqual({
      active: true,
      tracking: true,
      noticeRead: true,
    });

    await until(tracking.stopDriverDuty(subject));
    expect(phone.location.updates()).toBeNull();
    // Ten passes a minute apart give rows that wait for a retry time to leave.
    for (let pass = 0; pass < 10; pass += 1) {
      await clock.advance(MINUTE);
      await until(tracking.flushTripPositions(subject));
    }
    expect(await db.all("SELECT kind FROM driver_duty_queue")).toEqual([]);
    const [duty, ...others] = duties();
    // However often the app was reopened, it must have carried on the same duty and not begun a
    // second.
    expect(others).toEqual([]);
    expect(duty!.retired.size).toBe(0);
    expect(duty!.transitions.at(-1)?.kind).toBe("end");
  },
);

test("a duty is tracked on whichever one look at the key store fails", async () => {
  const day = createWorkDay(salem);
  const { subject, until, phone, clock } = day;
  let reads = 0;
  // Infinity lets every read succeed while the day is set up.
  let failing = Infinity;
  const { tracking, db, loadTrips } = await day.openApp({
    changed: (device) => {
      const get = async (key: string) => {
        if ((reads += 1) === failing) throw new Error("The key store is busy");
        return device.secureStore.get(key);
      };
      return { ...device, secureStore: { ...device.secureStore, get } };
    },
  });
  await loadTrips();
  await until(tracking.recordDutyNoticeChoice(subject, "en", "read"));
  await clock.advance(MINUTE);
  day.depart();
  await loadTrips();
  // `reads` still holds the count of the pass before. If that pass made three reads, the loop ends
  // at `failing` 4, after each of the three has failed once. The second condition makes sure of a
  // first pass.
  for (failing = 1; failing <= reads || failing === 1; failing += 1) {
    reads = 0;
    await until(tracking.reconcileTrackingState(subject));
    await until(tracking.dutyStatus(subject));
    const kept = { updates: phone.location.updates() !== null, duty: await readDuty(db) };
    expect({ failing, ...kept }).toMatchObject({ failing, updates: true, duty: { tracking: true } });
  }
});
