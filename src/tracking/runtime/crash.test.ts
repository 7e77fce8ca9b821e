import { type SafetyOutput } from "@tarvo/domain/delivery/safety-detector";
import { faults } from "../../../standin/misbehaviour";
import { type TrackingGrant } from "../base/grant";
import { type CrashAnswer } from "../base/safety-store";
import { createShift, grantSafety } from "./testing/shift";

const SECOND = 1000;
const MINUTE = 60 * SECOND;

type Shift = ReturnType<typeof createShift>;
type App = Awaited<ReturnType<Shift["startApp"]>>;

async function startTrip(options: Parameters<typeof createShift>[0] = {}) {
  const shift = createShift(options);
  const app = await shift.startApp();
  const trip = shift.depart();
  const grant = await grantSafety(app, shift.driver.sub, trip.id);
  const crash = (by: App = app) => crashOf(shift, by, grant);
  const server = () => [...shift.platform.books.crashes.values()];
  return { ...shift, app, trip, grant, subject: grant.subject, crash, server };
}

/** What the detector says at a crash; gives the id under which it was stored. */
async function crashOf({ clock }: Shift, { ops, db }: App, grant: TrackingGrant): Promise<string> {
  await ops.saveMotion(grant, crashOutput(clock.now()));
  const row = await db.first<{ id: string }>("SELECT id FROM driver_crashes ORDER BY rowid DESC LIMIT 1");
  return row!.id;
}

const crashOutput = (at: number): SafetyOutput => ({
  events: [],
  distanceMeters: 0,
  crashes: [
    {
      ...{ recordedAt: new Date(at).toISOString(), lat: 24.7, lng: 46.7 },
      ...{ speedBeforeKmh: 62, peakG: 6, source: "gps+motion" },
    },
  ],
});

test("a driver who can't answer is asked, reminded and reported when the time is up", async () => {
  const { app, clock, phone, crash, server } = await startTrip();
  const changes: number[] = [];
  app.ops.onCrashChanged(() => changes.push(clock.now()));
  const first = await crash();
  await clock.advance(10 * SECOND);
  expect(changes).toHaveLength(1);
  expect(phone.notices.vibrations).toEqual([[0, 600, 250, 600]]);
  expect(phone.notices.showing()).toMatchObject([
    { identifier: first, channelId: "trip-safety", data: { kind: "tripSafety", crashId: first } },
  ]);
  const second = await crash();

  await clock.advance(19 * SECOND);
  expect(server()).toEqual([]);
  await clock.advance(2 * SECOND);
  expect(server()).toMatchObject([{ clientId: first, answer: "no_answer" }]);
  expect(phone.notices.showing().map(({ identifier }) => identifier)).toContain(`${first}-reminder`);
  await clock.advance(10 * SECOND);
  expect(server()).toMatchObject([{ clientId: first }, { clientId: second, answer: "no_answer" }]);

  await app.ops.clearCrashNotice(first);
  await app.ops.clearCrashNotice(second);
  expect(phone.notices.showing()).toEqual([]);
});

test.each<{ said: [number, CrashAnswer][]; answer: string; changes: CrashAnswer[] }>([
  { said: [[12, "ok"]], answer: "ok", changes: [] },
  { said: [[29, "help"]], answer: "help", changes: [] },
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
  const crashedAt = clock.now();
  for (const [second, word] of said) {
    await clock.advance(crashedAt + second * SECOND - clock.now());
    await app.ops.answerCrash(subject, id, word);
    await app.ops.flushDrivingSafety(subject);
  }
  await clock.advance(MINUTE);
  expect(server()).toMatchObject([{ clientId: id, answer }]);
  expect(server()[0]?.responses.map((response) => response.answer)).toEqual(changes);
  expect(await app.ops.safetyQueueCounts(subject)).toEqual({ waiting: 0, held: 0 });
});

test.each([1, 2, 3, 4, 5, 6])("refusals, silence and kills never cost an answer (seed %i)", async (seed) => {
  const { app: first, clock, random, platform, startApp, subject, crash, server } = await startTrip({ seed });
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
    const chance = random();
    if (chance < 0.1) lastWord.set(await crash(app), "no_answer");
    else if (chance < 0.5 && ids.length > 0) {
      const id = ids[Math.floor(random() * ids.length)]!;
      const word = random() < 0.5 ? "ok" : "help";
      await app.ops.answerCrash(subject, id, word);
      lastWord.set(id, word);
    } else if (chance < 0.6) app = await startApp();
    app.ops.flushDrivingSafety(subject).catch(() => undefined);
    await clock.advance(random() * 20 * SECOND);
  }

  for (const stop of calm) stop();
  for (let minute = 0; minute < 5; minute += 1) {
    app.ops.flushDrivingSafety(subject).catch(() => undefined);
    await clock.advance(MINUTE);
  }
  expect(lastWord.size).toBeGreaterThan(2);
  const told = server().map(({ clientId, answer, responses }) => {
    const revisions = responses.map(({ revision }) => revision);
    expect(revisions).toEqual(revisions.map((_revision, index) => index + 1));
    return [clientId, responses.at(-1)?.answer ?? answer];
  });
  expect(new Map(told as [string, string][])).toEqual(lastWord);
  expect(await app.ops.safetyQueueCounts(subject)).toEqual({ waiting: 0, held: 0 });
});

test("whoever needs help comes first", async () => {
  const { app, clock, phone, subject, crash, server } = await startTrip();
  phone.setOnline(false);
  const fine = await crash();
  await app.ops.answerCrash(subject, fine, "ok");
  const silent = await crash();
  await clock.advance(31 * SECOND);
  const needy = await crash();
  await app.ops.answerCrash(subject, needy, "help");
  phone.setOnline(true);
  await clock.advance(MINUTE);
  await app.ops.flushDrivingSafety(subject);
  expect(server().map(({ clientId }) => clientId)).toEqual([needy, silent, fine]);
});

test("a crash that could not be written is kept until it can", async () => {
  const { app, clock, phone, grant, crash, server } = await startTrip();
  phone.setDiskFull(true);
  await app.ops.saveMotion(grant, crashOutput(clock.now()));
  await clock.advance(SECOND);
  expect(phone.notices.showing()).toEqual([]);
  phone.setDiskFull(false);
  await crash();
  await clock.advance(SECOND);
  expect(phone.notices.showing()).toHaveLength(2);
  await clock.advance(30 * SECOND);
  expect(server()).toHaveLength(2);
});

test("a clock that was set back neither delays the report of a crash nor a call for help", async () => {
  const { app, clock, platform, subject, crash, server } = await startTrip();
  const calm = platform.misbehave(faults.failing());
  const id = await crash();
  await app.ops.answerCrash(subject, id, "help");
  await app.ops.flushDrivingSafety(subject);
  await crash();
  calm();
  clock.setBy(-3 * 3_600_000);
  await app.ops.flushDrivingSafety(subject);
  expect(server()).toMatchObject([{ clientId: id, answer: "help" }]);
  await clock.advance(31 * SECOND);
  expect(server()).toHaveLength(2);
});

test("without the right to record nothing is stored, and the duty is looked at", async () => {
  const { app, clock, phone, grant } = await startTrip();
  const duty = await app.duty.beginDuty(app.db, { subject: grant.subject, trip: null, at: clock.now() });
  const ofDuty = await grantSafety(app, grant.subject, grant.tripId, duty.id);
  phone.permissions.backgroundLocation = "refused";
  await app.ops.saveMotion(ofDuty, crashOutput(clock.now()));
  expect(app.asked).toEqual(["reconcileDuty"]);
  phone.permissions.backgroundLocation = "granted";
  await app.ops.saveMotion(grant, crashOutput(clock.now()));
  expect(await app.ops.recentCrashes(grant.subject)).toEqual([]);
});

describe("a test crash", () => {
  async function drive() {
    const trip = await startTrip();
    const { app, clock, grant } = trip;
    app.ops.activateSafety(grant);
    const fix = (accuracyM: number) => {
      const place = { lat: 24.7, lng: 46.7, accuracyM, speedMps: 10, headingDeg: 0 };
      app.ops.captureSafetyFix(grant, { timestamp: clock.now(), ...place });
    };
    return { ...trip, fix, simulate: () => app.ops.simulateSafety(grant.subject, grant.tripId) };
  }

  test("needs a good and recent position, and no other crash that waits", async () => {
    const { clock, fix, simulate, server } = await drive();
    fix(10);
    await clock.advance(31 * SECOND);
    fix(40);
    expect(await simulate()).toBe(false);
    fix(10);
    expect(await simulate()).toBe(true);
    expect(await simulate()).toBe(false);
    await clock.advance(31 * SECOND);
    expect(server()).toMatchObject([{ answer: "no_answer", speedBeforeKmh: 25, peakG: 4 }]);
  });

  test("is for test drivers, and not after the duty was stopped", async () => {
    const { app, platform, fix, simulate } = await drive();
    fix(10);
    const calm = platform.misbehave(faults.failing());
    expect(await simulate()).toBe(false);
    calm();
    const late = simulate();
    app.state.dutyGeneration += 1;
    expect(await late).toBe(false);
    expect(await simulate()).toBe(true);
  });
});

test("each trip tells the server once what the phone's sensors can do", async () => {
  const { app, clock, phone, grant, platform, startApp } = await startTrip();
  phone.motion.missing.add("gyroscope");
  phone.faults.set("accelerometerMaxG", "fail");
  app.ops.activateSafety(grant);
  app.ops.activateSafety(grant);
  await clock.settle();
  const restarted = await startApp();
  restarted.ops.activateSafety(grant);
  await clock.settle();
  await restarted.ops.flushDrivingSafety(grant.subject);
  expect([...platform.books.distances.values()]).toMatchObject([
    {
      distanceMeters: 0,
      sensors: { accelerometer: true, gyroscope: false, deviceMotion: true, accelerometerMaxG: null },
    },
  ]);
  expect(await restarted.ops.readTripSensorReport(grant.subject, grant.tripId)).toEqual({ status: "sent" });
});
