import { readCohort } from "../base/cohort";
import { readDuty } from "../base/duty-record";
import { deleteGrant, newTrackingGrant, readGrant, type TrackingGrant } from "../base/grant";
import {
  type TripTrackingRequest,
  type TripTrackingResult,
  type TrackingOperations,
} from "../base/operations";
import { type CohortOps } from "./cohort";
import { type Runtime } from "./runtime";

type Refusal = Exclude<TripTrackingResult, "started">;

export type TripTrackingOps = Pick<TrackingOperations, "startTripTracking">;

type Needs = Pick<CohortOps, "isDutyPilot">;

/** Sharing the position of one trip, for drivers who share trip by trip. */
export function tripTrackingOps(rt: Runtime, ops: Needs): TripTrackingOps {
  const { deps } = rt;
  const { clock } = deps;

  function startTripTracking(request: TripTrackingRequest): Promise<TripTrackingResult> {
    const trip = { subject: request.subject, tripId: request.trip.id };
    return rt.recording.grant.whileStarting(trip, async (isWanted) => {
      return (await findRefusal(request, isWanted)) ?? (await rt.serialize(() => start(request, isWanted)));
    });
  }

  async function findRefusal(request: TripTrackingRequest, isWanted: () => boolean): Promise<Refusal | null> {
    const { subject, trip, safetyConsent } = request;
    if (!(await deps.location.canTrack()) || !newTrackingGrant(subject, trip, clock.now()))
      return "unavailable";
    if (!(await rt.authority.sessionAllowsDuty(subject))) return "unavailable";
    if (!(await rt.authority.isStoredDriver(subject)) || !isWanted()) return "unavailable";
    if (!(await rt.deps.location.servicesEnabled())) return "services_off";
    // The drive is watched on duty only.
    if (safetyConsent) return "unverified";
    if ((await ops.isDutyPilot(subject).catch(() => null)) !== false) return "unverified";
    return (await deps.native.trackingPermissions({ mayPrompt: true })) ? null : "denied";
  }

  async function start(request: TripTrackingRequest, isWanted: () => boolean): Promise<TripTrackingResult> {
    const { subject, trip, officeWall, notificationTitle, notificationBody } = request;
    const fresh = newTrackingGrant(subject, trip, clock.now());
    if (!fresh || !(await rt.authority.isStoredDriver(subject)) || !isWanted()) return "unavailable";
    if (!(await rt.deps.location.servicesEnabled())) return "services_off";
    rt.authority.grantStops.note();
    if (!(await sharesByTrip(subject))) return "unverified";
    await replaceStoredGrant();
    if (!isWanted()) return "unavailable";

    const grant = {
      ...fresh,
      consentId: deps.random.uuid(),
      serviceNotice: { notificationTitle, notificationBody },
      legacyLocationOnly: true,
      ...(officeWall && { officeWallVersion: 1 as const }),
    };
    try {
      return await record(grant, isWanted);
    } catch (error) {
      rt.authority.revoke(grant);
      await withdraw().catch(() => undefined);
      throw error;
    }
  }

  async function sharesByTrip(subject: string): Promise<boolean> {
    const db = await deps.getDb();
    if (!(await rt.authority.sessionAllowsDuty(subject)) || (await readDuty(db))) return false;
    return (await readCohort(db, subject)) === false;
  }

  async function replaceStoredGrant(): Promise<void> {
    const db = await deps.getDb();
    const whenStored = await db.exclusive(async (tx) => {
      const stored = await readGrant(tx);
      const finish = stored && (await rt.safety.drive.finish(tx, stored));
      if (stored) await deleteGrant(tx);
      return finish;
    });
    whenStored?.();
    rt.recording.grant.cancelExpiry();
    await rt.recording.phone.stop();
  }

  /** Stores the grant and turns recording on; leaves nothing behind unless it has started. */
  async function record(
    grant: TrackingGrant & { consentId: string },
    isWanted: () => boolean,
  ): Promise<TripTrackingResult> {
    const isConfirmed = await rt.recording.grant.start(grant, isWanted);
    if (!(await rt.deps.location.servicesEnabled())) {
      await withdraw();
      return "services_off";
    }
    if (!isConfirmed || !(await rt.authority.isStoredDriver(grant.subject)) || !isWanted()) {
      await withdraw();
      return "unavailable";
    }
    await rt.recording.watchdog.arm(grant);
    if (!isWanted() || clock.now() >= grant.expiresAt) {
      await rt.recording.grant.stop(grant);
      return "unavailable";
    }
    rt.authority.confirm(grant);
    rt.safety.drive.activate(grant);
    rt.recording.grant.stopInTime(grant);
    return "started";
  }

  async function withdraw(): Promise<void> {
    await rt.recording.phone.stop().catch(() => undefined);
    await deleteGrant(await deps.getDb());
  }

  return { startTripTracking };
}
