/*
 * Reads the phone's motion sensors and records the result for the grant's trip. The readings come
 * first, then the permission checks in the serialized queue, and last the write in an exclusive
 * transaction, which can check the grant again through `isCurrent`. The drive tries again at its
 * next activation when the result is false or the call fails.
 */
import { DRIVING_SAFETY, type TripSafetySensors } from "@tarvo/domain/delivery/safety";
import { fallBackTo, ignore } from "../../../async/ignore";
import { type Statements } from "../../../device/database";
import { type MotionSensor, type MotionSensors } from "../../../device/motion-sensors";
import { type SharedDeps } from "../../base/contracts";
import { readGrant, type TrackingGrant } from "../../base/grant";
import { type SafetyStore } from "../../base/safety-store";
import { type Authority } from "../authority";

/** Tells the server, once for each trip, what this phone's sensors can notice of a crash. */
export function createSensorReport(deps: SharedDeps, authority: Authority, store: SafetyStore) {
  const { clock, getDb, storedDriver, motionSensors, native } = deps;

  // The stored grant may have been replaced while the sensors were read, so consent, driver and
  // trip must all still match. The period includes `optedInAt` and excludes `expiresAt`.
  async function isCurrent(tx: Statements, grant: TrackingGrant): Promise<boolean> {
    const stored = await readGrant(tx);
    const isStored =
      stored?.dutyId !== undefined &&
      stored.safetyVersion === 1 &&
      stored.consentId === grant.consentId &&
      stored.subject === grant.subject &&
      stored.tripId === grant.tripId;
    const now = clock.now();
    return isStored && !authority.isRevoked(grant) && now >= grant.optedInAt && now < grant.expiresAt;
  }

  async function isAllowed(grant: TrackingGrant): Promise<boolean> {
    const driver = await storedDriver();
    // No stored driver is no objection, but a different one is; the consent marker is needed in
    // both cases.
    return (driver === null || driver.subject === grant.subject) && authority.hasConsentMarker(grant);
  }

  async function readSensors(): Promise<TripSafetySensors> {
    const sensors = await motionSensors().catch((): MotionSensors => ({}));
    const [accelerometer, gyroscope, deviceMotion, maxG] = await Promise.all([
      isUsable(sensors.accelerometer),
      isUsable(sensors.gyroscope),
      isUsable(sensors.deviceMotion),
      native.accelerometerMaxG().catch(fallBackTo(null)),
    ]);
    // A maximum of 0, a negative one, NaN or null is noted as null, that is, unknown.
    const accelerometerMaxG = Number.isFinite(maxG) && Number(maxG) > 0 ? maxG : null;
    const impactThresholdG = DRIVING_SAFETY.impactG;
    return { accelerometer, gyroscope, deviceMotion, accelerometerMaxG, impactThresholdG };
  }

  return async (grant: TrackingGrant): Promise<boolean> => {
    // The phone is asked before the transaction, since a call that hangs would hold up the whole database.
    const sensors = await readSensors();
    return deps.serialize(async () => {
      if (!(await isAllowed(grant))) return false;
      const db = await getDb();
      return db.exclusive((tx) =>
        store.recordTripSensors(
          tx,
          grant,
          async () => sensors,
          () => isCurrent(tx, grant),
        ),
      );
    });
  };
}

/** Whether the phone has the sensor and may use it; null when that can't be told. */
async function isUsable<Reading>(sensor: MotionSensor<Reading> | undefined): Promise<boolean | null> {
  if (!sensor) return null;
  try {
    // Permission is only looked up here, never asked for, so a report doesn't bring up a prompt.
    return (await sensor.isAvailable()) && (await sensor.hasPermission());
  } catch (error) {
    ignore(error);
    return null;
  }
}
