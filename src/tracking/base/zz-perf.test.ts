import { id } from "@tarvo/domain/delivery/testing/trip";
import { openTrackingDatabase } from "./testing/database";
import { nextTripBatch } from "./trip-position-queue";
import { nextCrash, nextRefusedRow, nextTripTelemetry } from "./safety-queue";
import { readSafetyQueueReport, safetyQueueCounts } from "./safety-queue-report";
import { buildDutyBatch, hasQueuedEnd, nextDutyUpload } from "./duty-lanes";

test("perf", async () => {
  const { clock, random, db } = await openTrackingDatabase();
  const now = clock.now();
  await db.exclusive(async (tx) => {
    for (let n = 0; n < 8192; n++) {
      await tx.run(`INSERT INTO driver_position_queue (client_id, subject, trip_id, recorded_at, lat, lng, accuracy, office_wall) VALUES (?, 'd', ?, ?, 1, 1, 1, 0)`, [random.uuid(), id(900 + Math.floor(n/3000)), now + n * 1000]);
      const c = random.uuid();
      await tx.run(`INSERT INTO driver_safety_queue (id, subject, trip, kind, payload, retry, last_result) VALUES (?, 'd', ?, 'events', ?, 0, NULL)`, [c, id(900 + Math.floor(n/3000)), JSON.stringify({clientId: c, kind: "braking", recordedAt: new Date(now).toISOString(), durationMs: 1, peak: 1, speedKmh: 1, source: "gps", lat: 1, lng: 1})]);
      await tx.run(`INSERT INTO driver_duty_queue (subject, duty, started, client, kind, payload) VALUES ('d', ?, 1, ?, 'position', ?)`, [id(50 + Math.floor(n/4000)), random.uuid(), JSON.stringify({a: "x".repeat(500)})]);
    }
  });
  const time = async (name: string, f: () => Promise<unknown>) => {
    await f();
    const t = performance.now();
    for (let i = 0; i < 20; i++) await f();
    console.log(name, ((performance.now() - t) / 20).toFixed(2));
  };
  await time("trip", () => nextTripBatch(db, "d", now));
  await time("crash", () => nextCrash(db, "d", now, []));
  await time("refused", () => nextRefusedRow(db, "d", now));
  await time("telemetry", () => nextTripTelemetry(db, "d", now, []));
  await time("telemetry done", () => nextTripTelemetry(db, "d", now, [id(900), id(901)]));
  await time("counts", () => safetyQueueCounts(db, "d"));
  await time("report", () => readSafetyQueueReport(db, "d", id(900)));
  await time("duty", () => nextDutyUpload(db, "d", now, "current", id(50)));
  await time("end", () => hasQueuedEnd(db, "d"));
  void buildDutyBatch;
});
