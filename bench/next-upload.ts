import { type DutyPosition } from "@tarvo/domain/delivery/duty";
import { createGetDb } from "../src/core/database";
import { createSimulatedPhone } from "../src/device/simulated/phone";
import { buildDutyBatch, nextDutyUpload } from "../src/tracking/base/duty-lanes";
import { createDutyStore, dutyPositionCapacity } from "../src/tracking/base/duty-store";
import { nextCrash, nextTripTelemetry } from "../src/tracking/base/safety-queue";
import { createSafetyStore } from "../src/tracking/base/safety-store";
import { nextTripBatch, queueTripPosition } from "../src/tracking/base/trip-position-queue";
import { type Measure, medianOf } from "./measure";

const ROUNDS = 50;
const MOST_MS = 10;
const SUBJECT = "driver";

/** Choosing what to send next from full queues, against a bare count of the same rows. */
export async function benchNextUpload(): Promise<Measure[]> {
  const phone = createSimulatedPhone().restart();
  const { clock, random } = phone;
  const db = await createGetDb(phone)();
  const now = clock.now();
  const duties = createDutyStore(random, (at) => at);
  const safety = createSafetyStore({ clock, random, persistCrashDiagnostic: async () => undefined });

  const place = { lat: 24.7, lng: 46.7 };
  const event = {
    kind: "braking",
    durationMs: 1000,
    peak: -4,
    speedKmh: 50,
    source: "gps",
    ...place,
  } as const;
  const motion: DutyPosition["motion"] = {
    sampleCount: 1,
    peakLongitudinalMps2: 1,
    meanLongitudinalMps2: 0,
    peakLateralMps2: 1,
    meanLateralMps2: 0,
    peakTotalG: 1,
    peakRotationDps: 4,
  };
  const openDuty = await db.exclusive(async (tx) => {
    const duty = await duties.beginDuty(tx, { subject: SUBJECT, trip: null, at: now });
    const grant = {
      subject: SUBJECT,
      tripId: duty.id,
      tripDate: "",
      optedInAt: now,
      expiresAt: now,
      last: null,
    };
    for (let row = 0; row < dutyPositionCapacity; row += 1) {
      const recordedAt = new Date(now + row).toISOString();
      await queueTripPosition(tx, grant, random.uuid(), {
        ...place,
        recordedAt: now + row,
        accuracyMeters: 5,
      });
      await safety.persistOutput(
        tx,
        grant,
        { events: [{ ...event, recordedAt }], crashes: [], distanceMeters: 0 },
        now,
      );
      await duties.queuePosition(tx, duty, {
        clientId: random.uuid(),
        recordedAt,
        tripId: null,
        accuracyM: 5,
        speedKmh: 50,
        headingDeg: 0,
        ...place,
        altitudeM: 600,
        batteryPct: 80,
        charging: true,
        motion,
      });
    }
    return duty.id;
  });

  async function measure(choose: () => Promise<unknown>): Promise<number> {
    await choose();
    const times: number[] = [];
    for (let round = 0; round < ROUNDS; round += 1) {
      const start = performance.now();
      await choose();
      times.push(performance.now() - start);
    }
    return medianOf(times);
  }

  const baselineMs = await measure(() =>
    db.first("SELECT count(*) FROM driver_duty_queue WHERE subject = ? AND payload <> ''", [SUBJECT]),
  );
  const choices = {
    "trip positions": () => nextTripBatch(db, SUBJECT, now),
    duty: async () => {
      const lane = await nextDutyUpload(db, SUBJECT, now, "current", openDuty);
      return lane && buildDutyBatch(db, SUBJECT, lane);
    },
    safety: async () => [
      await nextCrash(db, SUBJECT, now, []),
      await nextTripTelemetry(db, SUBJECT, now, []),
    ],
  };
  const results: Measure[] = [];
  for (const [name, choose] of Object.entries(choices)) {
    const ms = await measure(choose);
    results.push({ name: `next upload, ${name}`, ms, baseline: "bare count", baselineMs, limitMs: MOST_MS });
  }
  return results;
}
