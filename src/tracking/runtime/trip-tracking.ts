import { readCohort } from "../base/cohort";
import { readDuty } from "../base/duty-record";
import {
  deleteGrant,
  type GrantFilter,
  matches,
  newTrackingGrant,
  readGrant,
  saveGrant,
  type TrackingGrant,
} from "../base/grant";
import { CONSENT_MARKER_KEY } from "../base/keys";
import {
  type TripTrackingRequest,
  type TripTrackingResult,
  type TrackingOperations,
} from "../base/operations";
import { type CohortOps } from "./cohort";
import { type GrantOps } from "./grant";
import { type NativeUpdateOps } from "./native-updates";
import { type Runtime } from "./runtime";
import { type WatchdogOps } from "./watchdog";

type Refusal = Exclude<TripTrackingResult, "started">;

export type TripTrackingOps = Pick<TrackingOperations, "startTripTracking" | "stopTripTracking">;

type Needs = Pick<WatchdogOps, "armTrackingWatchdog"> &
  GrantOps &
  Pick<NativeUpdateOps, "registerAndConfirm" | "stopNative" | "trackingServicesEnabled"> &
  Pick<CohortOps, "isDutyPilot">;

/** Sharing the position of one trip, for drivers who share trip by trip. */
export function tripTrackingOps(rt: Runtime, ops: Needs): TripTrackingOps {
  const { deps, state } = rt;
  const { clock } = deps;

  async function startTripTracking(request: TripTrackingRequest): Promise<TripTrackingResult> {
    const own = { subject: request.subject, tripId: request.trip.id };
    state.pendingStart = own;
    // A stop, or a later start, takes the place of this one.
    const isWanted = () => state.pendingStart === own;
    try {
      return (await findRefusal(request, isWanted)) ?? (await rt.serialize(() => start(request, isWanted)));
    } finally {
      if (isWanted()) state.pendingStart = null;
    }
  }

  async function findRefusal(request: TripTrackingRequest, isWanted: () => boolean): Promise<Refusal | null> {
    const { subject, trip, safetyConsent } = request;
    if (!(await deps.location.canTrack()) || !newTrackingGrant(subject, trip, clock.now()))
      return "unavailable";
    if (!(await rt.authority.sessionAllowsDuty(subject))) return "unavailable";
    if (!(await rt.authority.isStoredDriver(subject)) || !isWanted()) return "unavailable";
    if (!(await ops.trackingServicesEnabled())) return "services_off";
    // The drive is watched on duty only.
    if (safetyConsent) return "unverified";
    if ((await ops.isDutyPilot(subject).catch(() => null)) !== false) return "unverified";
    return (await deps.native.trackingPermissions({ mayPrompt: true })) ? null : "denied";
  }

  async function start(request: TripTrackingRequest, isWanted: () => boolean): Promise<TripTrackingResult> {
    const { subject, trip, officeWall, notificationTitle, notificationBody } = request;
    const fresh = newTrackingGrant(subject, trip, clock.now());
    if (!fresh || !(await rt.authority.isStoredDriver(subject)) || !isWanted()) return "unavailable";
    if (!(await ops.trackingServicesEnabled())) return "services_off";
    rt.authority.grantStops.note();
    if (!(await sharesByTrip(subject))) return "unverified";
    await replaceStoredGrant();
    if (!isWanted()) return "unavailable";

    const grant: TrackingGrant = {
      ...fresh,
      consentId: deps.random.uuid(),
      serviceNotice: { notificationTitle, notificationBody },
      legacyLocationOnly: true,
      ...(officeWall && { officeWallVersion: 1 }),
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
    ops.cancelExpiry();
    await ops.stopNative();
  }

  /** Stores the grant and turns recording on; leaves nothing behind unless it has started. */
  async function record(grant: TrackingGrant, isWanted: () => boolean): Promise<TripTrackingResult> {
    const db = await deps.getDb();
    await deps.secureStore.set(CONSENT_MARKER_KEY, grant.consentId!, "afterFirstUnlock");
    await db.exclusive((tx) => saveGrant(tx, grant));
    const isConfirmed = await ops.registerAndConfirm(grant, isWanted);
    if (!(await ops.trackingServicesEnabled())) {
      await withdraw();
      return "services_off";
    }
    if (!isConfirmed || !(await rt.authority.isStoredDriver(grant.subject)) || !isWanted()) {
      await withdraw();
      return "unavailable";
    }
    await ops.armTrackingWatchdog(grant);
    if (!isWanted() || clock.now() >= grant.expiresAt) {
      await ops.stopMatchingGrant(grant);
      return "unavailable";
    }
    rt.authority.confirm(grant);
    rt.safety.drive.activate(grant);
    ops.scheduleExpiry(grant);
    return "started";
  }

  async function withdraw(): Promise<void> {
    await ops.stopNative().catch(() => undefined);
    await deleteGrant(await deps.getDb());
  }

  function stopTripTracking(subject?: string, tripId?: string): Promise<void> {
    const filter: GrantFilter = { subject, tripId };
    if (state.pendingStart && matches(filter, state.pendingStart)) state.pendingStart = null;
    rt.authority.revoke(filter);
    rt.authority.grantStops.note();
    return rt.serialize(() => ops.stopMatchingGrant(filter));
  }

  return { startTripTracking, stopTripTracking };
}
