import { type DutyPosition, type DutyTransition } from "@tarvo/domain/delivery/duty";
import { id } from "@tarvo/domain/delivery/testing/trip";
import { deadline, readDuty } from "./duty-record";
import { createDutyStore, dutyPositionCapacity, type DutyStart } from "./duty-store";
import { readDutyTrace, recordDutyTransition } from "./duty-trace";
import { dutyTraceKey, lastDutyTripKey } from "./keys";
import { openTrackingDatabase } from "./testing/database";

const HOUR = 3_600_000;
const [FIRST, SECOND] = [id(1), id(2)];

async function createField() {
  const { clock, random, db, kv } = await openTrackingDatabase();
  const at = clock.now();
  const store = createDutyStore(random, (at) => at);
  /** What was queued: the kind, the minutes since the beginning and the trip. */
  const queued = async () => {
    const rows = await db.all<{ payload: string }>("SELECT payload FROM driver_duty_queue ORDER BY seq");
    return rows.map(({ payload }) => {
      const { kind, recordedAt, tripId } = JSON.parse(payload) as DutyTransition;
      return [kind, (Date.parse(recordedAt) - at) / 60_000, tripId];
    });
  };
  const begin = (start: Partial<DutyStart>) =>
    store.beginDuty(db, { subject: "driver", trip: null, at, ...start });
  const causes = async (subject = "driver") => (await readDutyTrace(db, subject)).map(({ cause }) => cause);
  return { ...store, at, db, kv, queued, begin, causes };
}

test("a duty started by hand starts on its trip, one started by a trip moves onto it", async () => {
  const byHand = await createField();
  await byHand.begin({ trip: FIRST, attachTrip: true });
  expect(await byHand.queued()).toEqual([
    ["start", 0, FIRST],
    ["tracking_off", 0, null],
  ]);

  const byTrip = await createField();
  const duty = await byTrip.begin({ trip: FIRST, cause: "auto_trip" });
  const started = [
    ["start", 0, null],
    ["tracking_off", 0, null],
    ["trip_start", 0, FIRST],
  ];
  expect(await byTrip.queued()).toEqual(started);
  expect(await readDuty(byTrip.db)).toEqual(duty);
  expect(await byTrip.kv.get(lastDutyTripKey("driver"))).toBe(FIRST);

  await byTrip.begin({ trip: FIRST, at: byTrip.at + HOUR });
  expect(await byTrip.queued()).toEqual(started);
  const moved = await byTrip.begin({ trip: SECOND, at: byTrip.at + HOUR });
  expect(moved.id).toBe(duty.id);
  expect((await byTrip.queued()).slice(3)).toEqual([
    ["trip_finish", 60, FIRST],
    ["trip_start", 60, SECOND],
  ]);
});

test("half an hour after its trip a duty is over, unless another trip begins", async () => {
  const { at, db, begin, finishDutyTrip, endDuty, queued, causes } = await createField();
  const duty = await begin({ trip: FIRST, attachTrip: true });
  expect(deadline(duty)).toBe(at + 14 * HOUR);
  await finishDutyTrip(db, duty, SECOND, at + HOUR);
  expect(duty.trip).toBe(FIRST);
  await finishDutyTrip(db, duty, FIRST, at + HOUR);
  expect(deadline(duty)).toBe(at + 1.5 * HOUR);
  expect(deadline(await begin({ trip: SECOND, at: at + 1.4 * HOUR }))).toBe(at + 14 * HOUR);

  await endDuty(db, { ...duty }, at + 5 * HOUR);
  expect((await queued()).at(-1)).toEqual(["end", 90, null]);
  expect(await causes()).toEqual(["manual_start", "end"]);
  expect(await readDuty(db)).toBeNull();
});

test("a duty doesn't end before it has started, as a clock that was set back would have it", async () => {
  const { at, db, begin, endDuty, queued } = await createField();
  await endDuty(db, await begin({}), at - HOUR);
  expect((await queued()).at(-1)).toEqual(["end", 0, null]);
});

test.each([
  { name: "another driver's", start: { subject: "other" }, after: HOUR, end: 60, cause: "signout" },
  { name: "an overdue", start: {}, after: 15 * HOUR, end: 14 * 60, cause: "cutoff" },
])("$name duty ends when a new one begins", async ({ start, after, end, cause }) => {
  const { at, begin, queued, causes } = await createField();
  const former = await begin({});
  const duty = await begin({ ...start, at: at + after });
  expect(duty.id).not.toBe(former.id);
  expect((await queued())[2]).toEqual(["end", end, null]);
  expect(await causes()).toContain(cause);
});

test("tracking goes on after the change before it, and switching twice is switching once", async () => {
  const { at, db, begin, markTracking, queued } = await createField();
  const duty = await begin({ trip: FIRST });
  await markTracking(db, duty, true, at);
  await markTracking(db, duty, true, at + HOUR);
  await markTracking(db, duty, false, at + HOUR);
  expect((await queued()).slice(3)).toEqual([
    ["tracking_on", 1 / 60_000, FIRST],
    ["tracking_off", 60, null],
  ]);
});

test("a full queue keeps the oldest position and the newest ones, and every transition", async () => {
  const { db, begin, queuePosition } = await createField();
  const duty = await begin({});
  await db.run(
    `WITH RECURSIVE number (n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM number WHERE n < ?)
    INSERT INTO driver_duty_queue (subject, duty, started, client, kind, payload)
    SELECT 'driver', 'earlier', 0, 'p' || n, 'position', '{}' FROM number`,
    [dutyPositionCapacity],
  );
  await queuePosition(db, duty, { clientId: "new", recordedAt: new Date().toISOString() } as DutyPosition);
  const rows = await db.all<{ client: string }>(
    "SELECT client FROM driver_duty_queue WHERE kind = 'position' ORDER BY seq",
  );
  expect(rows).toHaveLength(dutyPositionCapacity);
  expect([rows[0], rows[1], rows.at(-1)].map((row) => row?.client)).toEqual(["p1", "p3", "new"]);
  expect(await db.all("SELECT 1 FROM driver_duty_queue WHERE kind = 'transition'")).toHaveLength(2);
});

test("the trace keeps the newest entries and drops what is none", async () => {
  const { db, kv, causes } = await createField();
  await kv.set(
    dutyTraceKey("driver"),
    JSON.stringify([
      { atMs: 1, from: "off", to: "on", cause: "end" },
      { atMs: 2, from: "on", to: "off", cause: "end" },
    ]),
  );
  expect(await causes()).toEqual(["end"]);
  const restore = (atMs: number) =>
    recordDutyTransition(db, "driver", { atMs, from: "on", to: "on", cause: "restore" });
  await restore(3);
  await restore(3);
  expect(await causes()).toEqual(["end", "restore"]);
  for (let atMs = 4; atMs < 40; atMs += 1) await restore(atMs);
  expect(await readDutyTrace(db, "driver")).toMatchObject({ length: 32, 0: { atMs: 8 }, 31: { atMs: 39 } });
  await kv.set(dutyTraceKey("driver"), "{");
  expect(await causes()).toEqual([]);
});
