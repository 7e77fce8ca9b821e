import { DRIVER_DUTY, type DutyPosition, DutyPositionSchema } from "@tarvo/domain/delivery/duty";
import { createDutyMovement, type DutyMovementReading } from "@tarvo/domain/delivery/duty-movement";
import { dutySampleDue } from "@tarvo/domain/delivery/duty-timeline";
import { type Statements } from "../../device/database";
import { type LocationFix } from "../../device/location";
import { deadline, type DutyRecord, saveDuty } from "../base/duty-record";
import { isPrecise, safetyFixFromLocation } from "../base/fixes";
import { type TrackingGrant } from "../base/grant";
import { grantSamplingPlan } from "../base/sampling";
import { type DutySensorOps } from "./duty-sensors";
import { type MovementState, type Runtime } from "./runtime";

export interface DutyFixOps {
  /** Writes nothing more once duties are stopped. True when it has written something. */
  recordDutyFixes(
    tx: Statements,
    duty: DutyRecord,
    grant: TrackingGrant,
    fixes: readonly LocationFix[],
    isStopped: () => boolean,
  ): Promise<boolean>;
}

type Needs = Pick<DutySensorOps, "dutyBattery" | "dutySensors">;

/** So many positions show whether a truck has stood long enough to be parked. */
const LATEST = 1 + DRIVER_DUTY.parkedAfterMs / DRIVER_DUTY.movingIntervalMs;

/** Turns the positions of a duty into the few that the server gets, by how the truck moves. */
export function dutyFixOps(rt: Runtime, ops: Needs): DutyFixOps {
  const { deps, state, intervalMotion } = rt;
  const { clock } = deps;
  /** The duty's positions that were kept last, under whatever grant. */
  let latest: DutyPosition[] = [];

  const recordDutyFixes: DutyFixOps["recordDutyFixes"] = async (tx, duty, grant, fixes, isStopped) => {
    const isOurs = duty.id === grant.dutyId && duty.subject === grant.subject;
    const isOpen = duty.tracking && clock.now() < deadline(duty);
    if (isStopped() || !isOurs || !isOpen || grant.consentId === undefined) return false;

    const { lastFix, stationarySince } = duty;
    const movement = movementOf(duty, grant, grant.consentId);
    // A position from the future was queued before the clock was set back.
    if (duty.lastFix !== null && duty.lastFix > clock.now()) duty.lastFix = null;
    // What is newer was not stored after all, or belongs to another duty.
    latest = latest.filter(({ recordedAt }) => Date.parse(recordedAt) <= (duty.lastFix ?? 0));
    for (const fix of [...fixes].sort((one, other) => one.timestamp - other.timestamp)) {
      if (isStopped()) return false;
      if (!isInTime(duty, grant, fix.timestamp)) continue;
      const reading = follow(duty, grant, movement, fix);
      if (!reading || !isPrecise(fix) || !isSampleDue(duty, movement, fix.timestamp)) continue;
      const sample = describe(duty, fix, reading);
      // A new grant can't tell yet that the truck is parked. The server can, by the positions before, and wants fewer.
      if (!dutySampleDue(latest, sample)) continue;
      const { data: position } = DutyPositionSchema.safeParse({
        ...sample,
        ...ops.dutyBattery(),
        motion: intervalMotion.take(),
      });
      if (!position) continue;
      await rt.duty.queuePosition(tx, duty, position);
      duty.lastFix = fix.timestamp;
      latest = [...latest, position].slice(-LATEST);
    }
    const hasChanged = duty.lastFix !== lastFix || duty.stationarySince !== stationarySince;
    if (isStopped() || !hasChanged) return false;
    await saveDuty(tx, duty);
    return true;
  };

  /** Each grant begins anew to tell whether the truck moves. */
  function movementOf(duty: DutyRecord, grant: TrackingGrant, consentId: string): MovementState {
    if (state.movementState?.consentId === consentId) return state.movementState;
    duty.stationarySince = null;
    intervalMotion.reset();
    return (state.movementState = {
      consentId,
      evidence: createDutyMovement(grantSamplingPlan(grant).movementGapMs),
      parked: false,
      nativeParked: false,
    });
  }

  function isInTime(duty: DutyRecord, { optedInAt }: TrackingGrant, at: number): boolean {
    const from = Math.max(duty.since, optedInAt, state.lastNativeStart);
    return (
      at >= from && at < deadline(duty) && at <= clock.now() && (duty.lastFix === null || at > duty.lastFix)
    );
  }

  /** Lets the fix tell how the truck moves; null when it tells nothing. */
  function follow(duty: DutyRecord, grant: TrackingGrant, movement: MovementState, fix: LocationFix) {
    const { timestamp, coords } = fix;
    const sample = safetyFixFromLocation(fix);
    let reading = movement.evidence.fix(sample);
    if (!reading) return null;
    const nativeParked = coords.tarvoDutyParked === true;
    if (movement.nativeParked && !nativeParked) {
      // What the few fixes of a parked phone have shown says nothing about the drive that begins.
      movement.evidence = createDutyMovement(grantSamplingPlan(grant).movementGapMs);
      reading = movement.evidence.fix(sample) ?? reading;
    }
    movement.nativeParked = nativeParked;
    movement.parked = nativeParked || reading.status === "parked";
    duty.stationarySince = nativeParked ? (duty.stationarySince ?? timestamp) : reading.stationarySince;
    intervalMotion.fix({ timestamp, speedMps: reading.speedMps, headingDeg: reading.headingDeg });
    const until = Math.min(deadline(duty), grant.expiresAt);
    ops.dutySensors(duty.id, movement.parked, duty.trip !== null, until).catch(() => undefined);
    return reading;
  }

  function isSampleDue({ lastFix }: DutyRecord, { parked }: MovementState, at: number): boolean {
    const interval = parked ? DRIVER_DUTY.parkedIntervalMs : DRIVER_DUTY.movingIntervalMs;
    return lastFix === null || at - lastFix >= interval;
  }

  function describe(
    duty: DutyRecord,
    { timestamp, coords }: LocationFix,
    reading: DutyMovementReading,
  ): Omit<DutyPosition, "batteryPct" | "charging" | "motion"> {
    const speedMps = reading.speedMps ?? reading.cadenceSpeedMps;
    return {
      clientId: deps.random.uuid(),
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

  return { recordDutyFixes };
}
