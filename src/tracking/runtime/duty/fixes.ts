import { DRIVER_DUTY, type DutyPosition, DutyPositionSchema } from "@tarvo/domain/delivery/duty";
import { type DutyMovementReading } from "@tarvo/domain/delivery/duty-movement";
import { dutySampleDue } from "@tarvo/domain/delivery/duty-timeline";
import { ignore } from "../../../async/ignore";
import { type Statements } from "../../../device/database";
import { type LocationFix } from "../../../device/location";
import { type SharedDeps } from "../../base/contracts";
import { deadline, type DutyRecord, saveDuty } from "../../base/duty-record";
import { type DutyStore } from "../../base/duty-store";
import { isPrecise } from "../../base/fixes";
import { type TrackingGrant } from "../../base/grant";
import { type Recording } from "../recording/create";

const UNKNOWN_BATTERY = { batteryPct: null, charging: null };
/** How many of the latest positions show whether the truck has stood long enough to be parked. */
const LATEST = 1 + DRIVER_DUTY.parkedAfterMs / DRIVER_DUTY.movingIntervalMs;

/** Turns the positions of a duty into the few that the server gets, by how the truck moves. */
export function createDutyFixes(deps: SharedDeps, recording: Recording, store: DutyStore) {
  const { clock, random, native } = deps;
  const { movement } = recording;
  /** The duty's positions that were kept last, under whatever grant. */
  let latest: DutyPosition[] = [];

  /**
   * Queues the positions that are due, and writes nothing more once duties are stopped. True if it has written
   * something.
   */
  async function keep(
    tx: Statements,
    duty: DutyRecord,
    grant: TrackingGrant,
    fixes: readonly LocationFix[],
    isStopped: () => boolean,
  ): Promise<boolean> {
    const isOurs = duty.id === grant.dutyId && duty.subject === grant.subject;
    const isOpen = duty.tracking && clock.now() < deadline(duty);
    if (isStopped() || !isOurs || !isOpen || grant.consentId === undefined) return false;

    const { lastFix, stationarySince } = duty;
    if (movement.begin(grant)) duty.stationarySince = null;
    // A position from the future doesn't count, since it was queued before the clock was set back.
    if (duty.lastFix !== null && duty.lastFix > clock.now()) duty.lastFix = null;
    // Drops positions newer than the duty's last one, since they were never stored or belong to another duty.
    latest = latest.filter(({ recordedAt }) => Date.parse(recordedAt) <= (duty.lastFix ?? 0));
    for (const fix of [...fixes].sort((one, other) => one.timestamp - other.timestamp)) {
      if (isStopped()) return false;
      if (!isInTime(duty, grant, fix.timestamp)) continue;
      const reading = movement.follow(grant, fix, duty.stationarySince);
      if (!reading) continue;
      duty.stationarySince = reading.stationarySince;
      recording.sensors.listenFor(duty, grant, reading.isParked).catch(ignore);
      if (!isPrecise(fix) || !isSampleDue(duty, reading.isParked, fix.timestamp)) continue;
      const sample = describe(duty, fix, reading);
      // Drops a position that the server wouldn't want, since it sees by earlier ones that the truck is parked, while
      // with a new grant the phone doesn't know that yet.
      if (!dutySampleDue(latest, sample)) continue;
      const { data: position } = DutyPositionSchema.safeParse({
        ...sample,
        ...readBattery(),
        motion: movement.sinceLastPosition.take(),
      });
      if (!position) continue;
      await store.queuePosition(tx, duty, position);
      duty.lastFix = fix.timestamp;
      latest = [...latest, position].slice(-LATEST);
    }
    const hasChanged = duty.lastFix !== lastFix || duty.stationarySince !== stationarySince;
    if (isStopped() || !hasChanged) return false;
    await saveDuty(tx, duty);
    return true;
  }

  function isInTime(duty: DutyRecord, grant: TrackingGrant, at: number): boolean {
    const from = Math.max(duty.since, recording.phone.recordsSince(grant));
    return (
      at >= from && at < deadline(duty) && at <= clock.now() && (duty.lastFix === null || at > duty.lastFix)
    );
  }

  function isSampleDue({ lastFix }: DutyRecord, isParked: boolean, at: number): boolean {
    const interval = isParked ? DRIVER_DUTY.parkedIntervalMs : DRIVER_DUTY.movingIntervalMs;
    return lastFix === null || at - lastFix >= interval;
  }

  function describe(
    duty: DutyRecord,
    { timestamp, coords }: LocationFix,
    reading: DutyMovementReading,
  ): Omit<DutyPosition, "batteryPct" | "charging" | "motion"> {
    const speedMps = reading.speedMps ?? reading.cadenceSpeedMps;
    return {
      clientId: random.uuid(),
      recordedAt: new Date(timestamp).toISOString(),
      tripId: duty.trip,
      lat: coords.latitude,
      lng: coords.longitude,
      accuracyM: coords.accuracy!,
      speedKmh: speedMps === null ? null : speedMps * 3.6,
      headingDeg: reading.headingDeg,
      altitudeM: Number.isFinite(coords.altitude) ? coords.altitude : null,
    };
  }

  function readBattery() {
    try {
      return native.batteryState() ?? UNKNOWN_BATTERY;
    } catch (error) {
      ignore(error);
      return UNKNOWN_BATTERY;
    }
  }

  return { keep };
}
