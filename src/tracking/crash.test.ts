import { distanceMeters } from "@tarvo/domain/delivery/geometry";
import { faults } from "../../standin/misbehaviour";
import { type SqlValue, type Statements } from "../device/database";
import { GRANT_KEY } from "./base/keys";
import { type CrashAnswer } from "./base/safety-store";
import { createWorkDay, MINUTE, trial, type WorkApp, type WorkDay } from "./testing/work-day";

const SECOND = 1000;

/** A driver on a trip of a tracked duty, who crashes whenever the test wants it. */
async function startTrip(
  seed = 1,
  {
    clockOffBy = 0,
    prepare = () => {},
    changed,
  }: Partial<Parameters<WorkDay["openApp"]>[0]> & {
    clockOffBy?: number;
    prepare?: (phone: WorkDay["phone"]) => void;
  } = {},
) {
  const day = createWorkDay(trial, seed);
  const { clock, phone, platform, subject, until, depart } = day;
  clock.setBy(clockOffBy);
  prepare(phone);
  const app = await day.openApp({ changed });
  await app.loadTrips();
  await until(app.tracking.recordDutyNoticeChoice(subject, "en", "read"));
  const trip = depart();
  await app.loadTrips();

  const drive = async (accuracyM = 5) => {
    const { lat, lng } = phone.truck.state();
    phone.truck.drive([{ to: { lat: lat + 0.1, lng }, kmh: 60, accelerationMps2: 2, accuracyM }]);
    await clock.advance(15 * SECOND);
  };
  const newest = async ({ db }: WorkApp) =>
    (await db.first<{ id: string }>("SELECT id FROM driver_crashes ORDER BY rowid DESC LIMIT 1"))?.id ?? null;
  /** Has a crash happen, and returns the id under which the phone has stored it. */
  const crash = async (by = app) => {
    const before = await newest(by);
    await drive();
    phone.crash();
    await clock.advance(2 * SECOND);
    const id = await newest(by);
    if (id === null || id === before) throw new Error("The crash went unnoticed");
    return id;
  };
  const server = () => [...platform.data.crashes.values()];
  return { ...day, app, trip, drive, crash, server };
}

test.each([
  ["", () => {}],
  [", also where no further position comes", ({ location }: WorkDay["phone"]) => location.fallSilent()],
])("a driver who can't answer is asked, reminded and reported when the time is up%s", async (_also, then) => {
  const { app, clock, phone, trip, crash, server } = await startTrip();
  phone.setActive(false);
  const id = await crash();
  then(phone);
  expect(phone.notices.vibrations).toEqual([[0, 600, 250, 600]]);
  const notice = { channelId: "trip-safety", data: { kind: "tripSafety", crashId: id } };
  expect(phone.notices.all).toMatchObject([{ ...notice, identifier: id, state: "shown" }, notice]);
  await clock.advance(25 * SECOND);
  expect(server()).toEqual([]);
  await clock.advance(5 * SECOND);
  expect(server()).toMatchObject([{ clientId: id, tripId: trip.id, answer: "no_answer" }]);
  expect(phone.notices.all).toMatchObject([{}, { ...notice, state: "shown" }]);
  await app.tracking.clearCrashNotice(id);
  expect(phone.notices.all).toMatchObject([{ state: "dismissed" }, { state: "dismissed" }]);
});

test.each([
  ["ur", "کیا آپ ٹھیک ہیں؟"],
  ["en", "\u2067هل أنت بخير؟\u2069 • \u2066Are you OK?\u2069"],
])(
  "the question is in the driver's language, or in the two that everybody around knows (%s)",
  async (locale, title) => {
    const { app, phone, crash } = await startTrip();
    await app.services.secure.writeSecure("locale", locale);
    await crash();
    expect(phone.notices.showing()).toMatchObject([{ title }]);
  },
);

test.each<{ said: [number, CrashAnswer][]; answer: string; changes: CrashAnswer[] }>([
  { said: [[12, "ok"]], answer: "ok", changes: [] },
  { said: [[27, "help"]], answer: "help", changes: [] },
  {
    said: [
      [5, "ok"],
      [9, "help"],
      [700, "ok"],
      [701, "ok"],
    ],
    answer: "ok",
    changes: ["help", "ok"],
  },
  { said: [[600, "help"]], answer: "no_answer", changes: ["help"] },
])("the server hears what the driver said: $said", async ({ said, answer, changes }) => {
  const { app, clock, subject, crash, server } = await startTrip();
  const id = await crash();
  const askedAt = clock.now();
  for (const [second, word] of said) {
    await clock.advance(askedAt + second * SECOND - clock.now());
    await app.tracking.answerCrash(subject, id, word);
    await app.tracking.flushDrivingSafety(subject);
  }
  await clock.advance(MINUTE);
  expect(server()).toMatchObject([{ clientId: id, answer }]);
  expect(server()[0]?.responses.map((response) => response.answer)).toEqual(changes);
  expect(await app.tracking.safetyQueueCounts(subject)).toEqual({ waiting: 0, held: 0 });
});

test.each([1, 2, 3, 4])(
  "refusals, silence, kills and a clock that is set never cost an answer (seed %i)",
  async (seed) => {
    const {
      app: first,
      clock,
      random,
      platform,
      openApp,
      until,
      subject,
      crash,
      server,
    } = await startTrip(seed);
    const calm = [
      platform.misbehave(faults.unreachable, { chance: 0.2 }),
      platform.misbehave(faults.cutOff, { chance: 0.2 }),
      platform.misbehave(faults.silent, { chance: 0.1 }),
      platform.misbehave(faults.failing(503), { chance: 0.2 }),
      platform.misbehave(faults.signedOut, { chance: 0.1 }),
      platform.misbehave(faults.slow(20 * SECOND), { chance: 0.1 }),
    ];
    let app = first;
    const lastWord = new Map<string, string>();
    for (let step = 0; step < 60; step += 1) {
      const ids = [...lastWord.keys()];
      const luck = random();
      if (luck < 0.2 || ids.length === 0) lastWord.set(await crash(app), "no_answer");
      else if (luck < 0.6) {
        const id = ids[Math.floor(random() * ids.length)]!;
        const word = random() < 0.5 ? "ok" : "help";
        await app.tracking.answerCrash(subject, id, word);
        lastWord.set(id, word);
      } else if (luck < 0.75) {
        app = await openApp();
        await until(app.tracking.reconcileTrackingState(subject));
      }
      if (random() < 0.1) clock.setBy(Math.round((random() - 0.5) * 40) * MINUTE);
      await clock.advance(Math.round(random() * 20 * SECOND));
    }

    for (const stop of calm) stop();
    await clock.advance(3 * MINUTE);
    expect(lastWord.size).toBeGreaterThan(3);
    const told = server().map(({ clientId, answer, responses }) => {
      const revisions = responses.map(({ revision }) => revision);
      expect(revisions).toEqual(revisions.map((_revision, index) => index + 1));
      return [clientId, responses.at(-1)?.answer ?? answer] as const;
    });
    expect(new Map<string, string>(told)).toEqual(lastWord);
  },
);

test("whoever needs help comes first", async () => {
  const { app, clock, phone, subject, crash, server } = await startTrip();
  phone.setOnline(false);
  const fine = await crash();
  await app.tracking.answerCrash(subject, fine, "ok");
  const silent = await crash();
  await clock.advance(31 * SECOND);
  const needy = await crash();
  await app.tracking.answerCrash(subject, needy, "help");
  await clock.advance(MINUTE);
  phone.setOnline(true);
  await clock.advance(MINUTE);
  expect(server().map(({ clientId }) => clientId)).toEqual([needy, silent, fine]);
});

test.each([-60, -5, 30])(
  "a crash is noticed also when the phone's clock was set during the trip, by %i minutes",
  async (minutes) => {
    const { clock, phone, subject, openApp, until, drive, crash } = await startTrip();
    await drive();
    await clock.advance(10 * MINUTE);
    clock.setBy(minutes * MINUTE);
    await drive();
    await crash();
    const restarted = await openApp();
    await until(restarted.tracking.reconcileTrackingState(subject));
    await crash(restarted);
    expect(phone.notices.showing()).toHaveLength(2);
  },
);

test.each([12, 9 * 60, -11 * 60])(
  "a phone whose clock is %i s fast notices crashes and keeps positions",
  async (seconds) => {
    const options = { clockOffBy: seconds * SECOND };
    const { app, clock, phone, subject, until, trip, crash, duties } = await startTrip(1, options);
    trip.startedAt = new Date(clock.now() - 60 * MINUTE).toISOString();
    await app.loadTrips();
    await until(app.tracking.startDriverDuty(subject));
    await clock.advance(MINUTE);
    await crash();
    await clock.advance(MINUTE);
    expect(phone.notices.vibrations).not.toEqual([]);
    expect(duties()[0]!.positions.length).toBeGreaterThan(5);
  },
);

test.each([15, 45])(
  "a crash is noticed also when the clock was corrected by %i s during the trip",
  async (by) => {
    const { clock, drive, crash } = await startTrip();
    await drive();
    clock.setBy(-by * SECOND);
    await clock.advance(2 * MINUTE);
    await crash();
    clock.setBy(by * SECOND);
    await clock.advance(2 * MINUTE);
    await crash();
  },
);

test("a crash and a harsh moment that could not be written are written as soon as there is room", async () => {
  const { clock, phone, platform, drive, server } = await startTrip();
  await drive();
  phone.setDiskFull(true);
  phone.crash();
  await clock.advance(10 * SECOND);
  expect(phone.notices.all).toEqual([]);
  phone.setDiskFull(false);
  await clock.advance(2 * SECOND);
  expect(phone.notices.showing()).toHaveLength(1);
  await clock.advance(30 * SECOND);
  expect(server()).toMatchObject([{ answer: "no_answer" }]);
  expect([...platform.data.drivingEvents.values()]).toMatchObject([{ kind: "braking" }]);
});

test.each([
  ["", true, 0],
  [", also if the network comes back later", false, 0],
  [", also if the network then puts the clock right", false, -SECOND],
])(
  "without room on the phone, an unanswered crash is reported once, and the late answer once there is room%s",
  async (_also, online, clockChange) => {
    const { app, clock, phone, requests, subject, crash, server } = await startTrip();
    phone.setActive(false);
    const ids = [await crash(), await crash()];
    phone.setDiskFull(true);
    phone.setOnline(online);
    await clock.advance(MINUTE);
    clock.setBy(clockChange);
    phone.setOnline(true);
    await clock.advance(5 * MINUTE);
    const silent = ids.map((clientId) => ({ clientId, answer: "no_answer" }));
    expect(server()).toMatchObject(silent);

    phone.setDiskFull(false);
    await app.tracking.answerCrash(subject, ids[0]!, "ok");
    await clock.advance(MINUTE);
    expect(server()).toMatchObject(silent);
    expect(server().map(({ responses }) => responses.map(({ answer }) => answer))).toEqual([["ok"], []]);
    expect(await app.tracking.safetyQueueCounts(subject)).toEqual({ waiting: 0, held: 0 });
    const alerts = requests.filter(
      ({ path, body }) => path === "/v1/me/driving-safety" && body.includes(ids[0]!),
    );
    expect(alerts).toHaveLength(1);
  },
);

test("a crash that is only written as a shift ends is asked about once, also if the next one goes on with the trip", async () => {
  const { app, clock, phone, subject, until, drive, server } = await startTrip();
  await drive();
  phone.setDiskFull(true);
  phone.crash();
  await clock.advance(2 * SECOND);
  phone.setDiskFull(false);
  await until(app.tracking.stopDriverDuty(subject));
  expect(phone.notices.showing()).toHaveLength(1);
  await until(app.tracking.startDriverDuty(subject));
  await drive();
  await clock.advance(MINUTE);
  expect(server()).toMatchObject([{ answer: "no_answer" }]);
});

test("a crash that the end of a trip could not write after all is not asked about before it is stored", async () => {
  let failing = false;
  const { app, clock, phone, subject, until, drive } = await startTrip(1, {
    changed: (device) => {
      const openDatabase: typeof device.openDatabase = async (name) => {
        const db = await device.openDatabase(name);
        const run = (tx: Statements) => async (sql: string, parameters?: SqlValue[]) => {
          if (failing && parameters?.[0] === GRANT_KEY) throw new Error("database or disk is full");
          return tx.run(sql, parameters);
        };
        return { ...db, exclusive: (work) => db.exclusive((tx) => work({ ...tx, run: run(tx) })) };
      };
      return { ...device, openDatabase };
    },
  });
  await drive();
  phone.setDiskFull(true);
  phone.crash();
  await clock.advance(2 * SECOND);
  phone.setDiskFull(false);
  failing = true;
  await until(app.tracking.stopDriverDuty(subject)).catch(() => undefined);
  expect(await app.db.all("SELECT id FROM driver_crashes")).toEqual([]);
  expect(phone.notices.all).toEqual([]);
});

test("a clock that was set back keeps neither a call for help nor silence from the server", async () => {
  const { app, clock, platform, subject, crash, server } = await startTrip();
  const calm = platform.misbehave(faults.failing());
  const needy = await crash();
  await app.tracking.answerCrash(subject, needy, "help");
  await clock.advance(MINUTE);
  const silent = await crash();
  calm();
  clock.setBy(-30 * MINUTE);
  await app.tracking.flushDrivingSafety(subject);
  expect(server()).toMatchObject([
    { clientId: needy, answer: "help" },
    { clientId: silent, answer: "no_answer" },
  ]);
});

describe("a test crash", () => {
  test("needs a good and recent position, and no other crash that waits", async () => {
    const { app, clock, trip, subject, drive, server } = await startTrip();
    const simulate = () => app.tracking.simulateSafety(subject, trip.id);
    await drive(40);
    await clock.advance(20 * SECOND);
    expect(await simulate()).toBe(false);
    await drive();
    expect(await simulate()).toBe(true);
    expect(await simulate()).toBe(false);
    await clock.advance(31 * SECOND);
    expect(server()).toMatchObject([{ answer: "no_answer", speedBeforeKmh: 25, peakG: 4 }]);
  });

  test("is for test drivers, and not for a duty that was stopped meanwhile", async () => {
    const { app, platform, trip, subject, until, drive } = await startTrip();
    const simulate = () => app.tracking.simulateSafety(subject, trip.id);
    await drive();
    const calm = platform.misbehave(faults.failing());
    expect(await simulate()).toBe(false);
    calm();
    const late = simulate();
    await until(app.tracking.stopDriverDuty(subject));
    expect(await late).toBe(false);
  });
});

test("the way driven is written every 15 s, and adds up on the server to the trip's last metres", async () => {
  const { app, clock, phone, platform, trip, subject, until } = await startTrip();
  const start = phone.truck.state();
  phone.truck.drive([{ to: { lat: start.lat + 0.1, lng: start.lng }, kmh: 60 }]);
  const driven = () => distanceMeters(start, phone.truck.state());
  const written = new Set<number>();
  for (let second = 0; second < 100; second += 1) {
    await clock.advance(SECOND);
    const metres = (await app.tracking.tripSafetySummary(subject, trip.id))?.facts?.meters ?? 0;
    written.add(metres);
    expect(driven() - metres).toBeLessThan(15 * 17);
  }
  expect(written.size).toBeLessThan(10);

  await until(app.tracking.stopDriverDuty(subject));
  await until(app.tracking.flushDrivingSafety(subject));
  const slices = [...platform.data.distances.values()].filter(({ tripId }) => tripId === trip.id);
  const metres = slices.reduce((sum, slice) => sum + slice.distanceMeters, 0);
  expect(metres / driven()).toBeCloseTo(1, 2);
});

test("each trip tells the server once what the phone's sensors can do", async () => {
  const { clock, platform, openApp, until, trip, subject, drive } = await startTrip(1, {
    prepare: (phone) => {
      phone.motion.missing.add("gyroscope");
      phone.faults.set("accelerometerMaxG", "fail");
    },
  });
  await drive();
  const restarted = await openApp();
  await until(restarted.tracking.reconcileTrackingState(subject));
  await drive();
  await clock.advance(MINUTE);
  const reports = [...platform.data.distances.values()].filter(({ sensors }) => sensors);
  const sensors = { accelerometer: true, gyroscope: false, deviceMotion: true, accelerometerMaxG: null };
  expect(reports).toMatchObject([{ distanceMeters: 0, tripId: trip.id, sensors }]);
  expect(await restarted.tracking.readTripSensorReport(subject, trip.id)).toEqual({ status: "sent" });
});
