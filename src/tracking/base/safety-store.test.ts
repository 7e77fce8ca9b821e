import { type SafetyOutput } from "@tarvo/domain/delivery/safety-detector";
import { id } from "@tarvo/domain/delivery/testing/trip";
import { type TrackingGrant } from "./grant";
import { pruneSafety, RECENT_CRASH_MS } from "./safety-schema";
import { type CrashAnswer, type CrashReport, createSafetyStore } from "./safety-store";
import {
  crashFromNotice,
  crashStatusMessage,
  queuedTripEvents,
  readTripSensorReport,
  recentCrashes,
  tripSafetySummary,
} from "./safety-views";
import { openTrackingDatabase } from "./testing/database";

const DAY = 86_400_000;
const MINUTE = 60_000;
const TRIP = id(900);

const grant = {
  subject: "driver",
  tripId: TRIP,
  dutyId: id(50),
  consentId: id(51),
  safetyVersion: 1,
} as TrackingGrant;

const crash: SafetyOutput["crashes"][number] = {
  recordedAt: "2026-03-02T05:00:00.000Z",
  lat: 24.7,
  lng: 46.7,
  speedBeforeKmh: 62,
  peakG: null,
  source: "gps",
};

const event = (kind: "speeding" | "braking", minute: number): SafetyOutput["events"][number] => ({
  kind,
  recordedAt: new Date(Date.parse(crash.recordedAt) + minute * MINUTE).toISOString(),
  durationMs: 45_000,
  peak: 110,
  speedKmh: 110,
  source: "gps",
  lat: 24.7,
  lng: 46.7,
});

const output = (found: Partial<SafetyOutput>): SafetyOutput => ({
  events: [],
  crashes: [],
  distanceMeters: 0,
  ...found,
});

async function createField() {
  const { clock, random, db } = await openTrackingDatabase();
  const reports: CrashReport[] = [];
  const store = createSafetyStore({
    clock,
    random,
    persistCrashDiagnostic: async (_tx, _subject, report) => {
      reports.push(report);
      throw new Error("no reports today");
    },
  });
  const persist = (found: Partial<SafetyOutput>, at = clock.now(), final?: boolean) =>
    store.persistOutput(db, grant, output(found), at, final);
  const addCrash = async () => (await persist({ crashes: [crash] }))[0]!;
  const answer = (crashId: string, said: CrashAnswer) => store.answerCrash(db, "driver", crashId, said);
  const slices = () =>
    db.all(
      "SELECT json_extract(payload, '$.distanceMeters') AS m FROM driver_safety_queue WHERE kind = 'distances'",
    );
  const revisions = () => db.all("SELECT revision, answer FROM driver_safety_responses ORDER BY revision");
  const shown = async () => (await recentCrashes(db, "driver", clock.now()))[0];
  return { ...store, clock, db, reports, persist, addCrash, answer, slices, revisions, shown };
}

test("distance leaves in slices of a minute and the rest when the trip ends", async () => {
  const { clock, db, persist, slices } = await createField();
  const start = clock.now();
  await persist({ distanceMeters: 100 }, start);
  await persist({ distanceMeters: 200 }, start + 59_999);
  expect(await slices()).toEqual([]);
  await persist({ distanceMeters: 50 }, start + MINUTE);
  await persist({ distanceMeters: 5 }, start + MINUTE + 1);
  await persist({}, start + MINUTE + 2, true);
  await persist({}, start + MINUTE + 3, true);
  expect(await slices()).toEqual([{ m: 350 }, { m: 5 }]);
  expect(await tripSafetySummary(db, "driver", TRIP)).toEqual({
    older: false,
    facts: { meters: 355, events: 0, speeding_ms: 0 },
  });
});

test("events are counted and can be seen until they are sent, newest first", async () => {
  const { db, persist } = await createField();
  await persist({ events: [event("speeding", 1), event("braking", 3), event("braking", 2)] });
  await db.run(
    "INSERT INTO driver_safety_queue (id, subject, trip, kind, payload) VALUES ('x', 'driver', ?, 'events', '{')",
    [TRIP],
  );
  expect((await tripSafetySummary(db, "driver", TRIP))?.facts).toMatchObject({
    events: 3,
    speeding_ms: 45_000,
  });
  const seen = await queuedTripEvents(db, "driver", TRIP, 2);
  expect(seen.map(({ recordedAt }) => recordedAt.slice(14, 16))).toEqual(["03", "02"]);
  await db.run("INSERT INTO driver_safety_summary (subject, trip, segment_at) VALUES ('driver', 'old', 0)");
  expect(await tripSafetySummary(db, "driver", "old")).toEqual({ older: true, facts: null });
  expect(await tripSafetySummary(db, "driver", "none")).toBeNull();
});

test("a crash stays when its report can't be queued, and a test crash waits for its answer", async () => {
  const { db, reports, addCrash, answer, persistTestCrash, shown } = await createField();
  const crashId = await addCrash();
  expect(reports).toMatchObject([{ reportId: crashId, dutyId: grant.dutyId, tripId: TRIP }]);
  const test = () => persistTestCrash(db, grant, output({ crashes: [crash] }), 0);
  expect(await test()).toEqual([]);
  await answer(crashId, "ok");
  expect(await test()).toHaveLength(1);
  expect(await shown()).toMatchObject({ answer: null, pending: 1 });
});

test("an answer in time belongs to the crash; each change after it is a revision", async () => {
  const { db, addCrash, answer, revisions, shown } = await createField();
  const crashId = await addCrash();
  await answer(crashId, "help");
  expect(JSON.parse((await shown())!.payload)).toMatchObject({ ...crash, answeredAt: expect.any(String) });
  expect(await revisions()).toEqual([]);
  await db.run("UPDATE driver_crashes SET ack = 1, retry = 9, attempts = 3, last_result = 422");
  expect(crashStatusMessage((await shown())!)).toBe("driver.safety.sent");
  await answer(crashId, "help");
  await answer(crashId, "ok");
  await answer(crashId, "ok");
  expect(await revisions()).toEqual([{ revision: 1, answer: "ok" }]);
  expect(await shown()).toMatchObject({ answer: "help", latest: "ok", pending: 1, retry: 0, attempts: 0 });
  await answer(crashId, "help");
  expect(await revisions()).toHaveLength(2);
});

test("no alert is said to have arrived before the server has it", () => {
  const messages = ([1, 0] as const).map((pending) => crashStatusMessage({ latest: "no_answer", pending }));
  expect(messages).toEqual(["driver.safety.alertQueued", "driver.safety.alertSent"]);
});

test("a late answer is a revision of the silence, and after a day there is none", async () => {
  const { clock, addCrash, answer, revisions, shown } = await createField();
  const crashId = await addCrash();
  await clock.advance(30_000);
  await answer(crashId, "help");
  expect(await shown()).toMatchObject({ answer: "no_answer", latest: "help" });
  await clock.advance(RECENT_CRASH_MS + 1);
  await expect(answer(crashId, "ok")).rejects.toThrow("Safety check expired");
  expect(await revisions()).toHaveLength(1);
});

test("an answer to a crash that can't be read is kept beside it", async () => {
  const { db, addCrash, answer, revisions, shown } = await createField();
  const crashId = await addCrash();
  await db.run("UPDATE driver_crashes SET payload = '[]'");
  await answer(crashId, "help");
  expect(await shown()).toMatchObject({ answer: "help", payload: "[]" });
  expect(await revisions()).toEqual([{ revision: 1, answer: "help" }]);
});

test("of many crashes the tapped one is shown, and those without an answer come first", async () => {
  const { clock, db, addCrash, answer } = await createField();
  const ids: string[] = [];
  for (let count = 0; count < 60; count += 1) {
    ids.push(await addCrash());
    if (count !== 30) await answer(ids[count]!, "ok");
    await clock.advance(100);
  }
  const rows = await recentCrashes(db, "driver", clock.now(), ids[0]);
  expect(rows).toHaveLength(50);
  expect([rows[0]!.id, rows[1]!.id, rows.at(-1)!.id]).toEqual([ids[30], ids[59], ids[0]]);

  const notice = { kind: "tripSafety", crashId: ids[0] };
  expect(crashFromNotice(rows, notice)?.id).toBe(ids[0]);
  expect(crashFromNotice(rows, { ...notice, kind: "other" })).toBeNull();
  expect(crashFromNotice([{ id: ids[0]!, dismissed: 1 }], notice)).toBeNull();
});

test("a trip's sensors are reported once, and only for a grant that still holds", async () => {
  const { db, recordTripSensors } = await createField();
  const sensors = {
    accelerometer: true,
    gyroscope: null,
    deviceMotion: false,
    accelerometerMaxG: 16,
    impactThresholdG: 4,
  };
  const read = jest.fn(async () => sensors);
  const status = async () => (await readTripSensorReport(db, "driver", TRIP)).status;
  const answers = [true, false];
  expect(await recordTripSensors(db, grant, read, async () => answers.shift()!)).toBe(false);
  expect(await status()).toBe("absent");
  expect(await recordTripSensors(db, grant, read, async () => true)).toBe(true);
  expect(await recordTripSensors(db, grant, read, async () => false)).toBe(true);
  expect(read).toHaveBeenCalledTimes(2);
  expect(await readTripSensorReport(db, "driver", TRIP)).toEqual({ status: "queued", sensors });
  await db.run("UPDATE driver_safety_queue SET payload = '{'");
  expect(await status()).toBe("error");
  await db.run("DELETE FROM driver_safety_queue");
  expect(await status()).toBe("sent");
});

describe("pruning", () => {
  const ids = async (field: Awaited<ReturnType<typeof createField>>, table: string) =>
    (await field.db.all<{ id: string }>(`SELECT id FROM ${table}`)).map((row) => row.id);

  test("a sent crash leaves a day after its deadline, any other after a year", async () => {
    const field = await createField();
    const { clock, db, addCrash, answer, revisions } = field;
    const [sent, changed, waiting] = [await addCrash(), await addCrash(), await addCrash()];
    await answer(sent, "ok");
    await answer(changed, "ok");
    await answer(changed, "help");
    await db.run("UPDATE driver_crashes SET ack = 1 WHERE id <> ?", [waiting]);
    const deadline = clock.now() + 30_000;
    await pruneSafety(db, deadline + DAY - 1);
    expect(await ids(field, "driver_crashes")).toHaveLength(3);
    await pruneSafety(db, deadline + DAY);
    expect(new Set(await ids(field, "driver_crashes"))).toEqual(new Set([changed, waiting]));
    await pruneSafety(db, Date.parse(crash.recordedAt) + 365 * DAY - 1);
    expect(await revisions()).toHaveLength(1);
    await pruneSafety(db, Date.parse(crash.recordedAt) + 365 * DAY);
    expect(await ids(field, "driver_crashes")).toEqual([]);
    expect(await revisions()).toEqual([]);
  });

  test("what has no readable date ages from when that was seen", async () => {
    const field = await createField();
    const { clock, db, addCrash, persist } = field;
    await addCrash();
    await persist({ events: [event("braking", 0)] });
    await db.run("UPDATE driver_crashes SET payload = 'no', deadline = 0");
    await db.run('UPDATE driver_safety_queue SET payload = \'{"recordedAt":"soon"}\'');
    const seen = clock.now() + 1000 * DAY;
    await pruneSafety(db, seen);
    await pruneSafety(db, seen + 90 * DAY - 1);
    expect(await ids(field, "driver_safety_queue")).toHaveLength(1);
    await pruneSafety(db, seen + 90 * DAY);
    expect(await ids(field, "driver_safety_queue")).toEqual([]);
    await pruneSafety(db, seen + 365 * DAY - 1);
    expect(await ids(field, "driver_crashes")).toHaveLength(1);
    await pruneSafety(db, seen + 365 * DAY);
    expect(await ids(field, "driver_crashes")).toEqual([]);
  });
});
