import { dutyPosition } from "@tarvo/domain/delivery/testing/duty";
import { id } from "@tarvo/domain/delivery/testing/trip";
import { createSqliteOutbox } from "../../services/sql/outbox";
import { buildDutyBatch, deferDutyUpload, type DutyUpload, nextDutyUpload } from "./duty-lanes";
import { type DutyRecord } from "./duty-record";
import { createDutyStore } from "./duty-store";
import { openTrackingDatabase } from "./testing/database";

const MINUTE = 60_000;
const TRIP = id(900);

async function createField() {
  const { clock, random, db } = await openTrackingDatabase();
  const now = clock.now();
  const { beginDuty, endDuty, finishDutyTrip, queuePosition } = createDutyStore(random, (at) => at);
  const begin = (trip: string | null = null) =>
    beginDuty(db, { subject: "driver", trip, at: now, attachTrip: true });
  const end = (duty: DutyRecord) => endDuty(db, duty, now + MINUTE);
  const drive = async (duty: DutyRecord, count = 1) => {
    for (let number = 0; number < count; number += 1) {
      const recordedAt = new Date(now + number).toISOString();
      const position = dutyPosition({ clientId: random.uuid(), recordedAt, tripId: duty.trip });
      await queuePosition(db, duty, position);
    }
  };
  const next = (preference: Parameters<typeof nextDutyUpload>[3], open: DutyRecord | null = null, at = now) =>
    nextDutyUpload(db, "driver", at, preference, open?.id ?? null);
  const batch = async (duty: DutyRecord, lane: "control" | "ordinary") => {
    const built = await buildDutyBatch(db, "driver", { duty: duty.id, lane, restMs: 0 });
    return built && [...built.transitions.map(({ kind }) => kind), built.positions.length];
  };
  const rest = async (upload: Promise<DutyUpload | null>) =>
    deferDutyUpload(db, "driver", (await upload)!, now);
  return { db, now, begin, end, drive, finishDutyTrip, next, batch, rest };
}

test("the end of a duty goes ahead of all its positions", async () => {
  const { begin, end, drive, next, batch } = await createField();
  const duty = await begin();
  await drive(duty, 120);
  await end(duty);
  expect(await next("control")).toMatchObject({ duty: duty.id, lane: "control" });
  expect(await batch(duty, "control")).toEqual(["start", "end", 0]);
  expect(await batch(duty, "ordinary")).toEqual(["start", "tracking_off", 98]);
});

test("lanes take turns: the open duty's, the oldest, and none while they rest", async () => {
  const { db, now, begin, end, next, rest } = await createField();
  const former = await begin();
  await end(former);
  const open = await begin();
  const [control, ordinary, current] = [
    { duty: former.id, lane: "control" },
    { duty: former.id, lane: "ordinary" },
    { duty: open.id, lane: "ordinary" },
  ];
  expect(await next("current", open)).toMatchObject(current);
  expect(await next("current")).toMatchObject(ordinary);
  expect(await next("control", open)).toMatchObject(control);

  await rest(next("control", open));
  expect(await next("control", open)).toMatchObject(ordinary);
  await rest(next("ordinary", open));
  await rest(next("current", open));
  expect(await next("ordinary", open)).toBeNull();
  expect(await next("last end", open)).toMatchObject(control);
  expect(await next("control", open, now + MINUTE)).toMatchObject(current);
  expect(await next("control", open, now + 2 * MINUTE)).toMatchObject(control);
  // As if the clock had been set back by more than a lane ever has to wait.
  expect(await next("control", open, now - 3 * MINUTE)).toMatchObject(control);
  await db.run("DELETE FROM driver_duty_queue WHERE duty = ? AND payload LIKE '%tracking_off%'", [former.id]);
  expect(await next("ordinary", open, now + 2 * MINUTE)).toMatchObject(current);
});

test("records of a trip wait for the driver's own steps", async () => {
  const { db, now, begin, drive, finishDutyTrip, batch } = await createField();
  const duty = await begin();
  await drive(duty, 2);
  const outbox = createSqliteOutbox(db, "driver_outbox");
  const step = (type: string, subject = "driver") => ({
    id: type + subject,
    kind: "driver.event",
    payload: { subject, event: { type, tripId: TRIP } },
    createdAt: now,
    attempts: 0,
    lastError: null,
    status: "rejected" as const,
    nextAttemptAt: 0,
  });
  await outbox.enqueue(step("trip.started", "other"));
  duty.trip = TRIP;
  await drive(duty);
  await finishDutyTrip(db, duty, TRIP, now);
  const all = ["start", "tracking_off", "trip_finish", 3];
  expect(await batch(duty, "ordinary")).toEqual(all);
  await outbox.enqueue(step("trip.completed"));
  expect(await batch(duty, "ordinary")).toEqual(["start", "tracking_off", 3]);
  await outbox.enqueue(step("trip.started"));
  expect(await batch(duty, "ordinary")).toEqual(["start", "tracking_off", 2]);
  await db.run("DELETE FROM driver_duty_queue WHERE seq <= 4");
  expect(await batch(duty, "ordinary")).toBeNull();
});

test("a record that can't be read is dropped and holds nothing up", async () => {
  const { db, begin, end, drive, next, batch } = await createField();
  const duty = await begin();
  await drive(duty, 3);
  await end(duty);
  await db.run("UPDATE driver_duty_queue SET payload = '{' WHERE seq IN (1, 3)");
  await db.run("UPDATE driver_duty_queue SET payload = json_set(payload, '$.lat', 91) WHERE seq = 4");
  expect(await next("control")).toMatchObject({ lane: "control" });
  expect(await batch(duty, "control")).toEqual(["end", 0]);
  expect(await batch(duty, "ordinary")).toEqual(["tracking_off", 1]);
  expect(await db.all("SELECT seq FROM driver_duty_queue")).toHaveLength(3);
  await db.run(`UPDATE driver_duty_queue SET payload = '{"kind":"end"}' WHERE seq = 6`);
  expect(await batch(duty, "control")).toBeNull();
});
