import { fallBackTo, ignore } from "../../../async/ignore";
import { readCohort } from "../../base/cohort";
import { type SharedDeps } from "../../base/contracts";
import { readDuty } from "../../base/duty-record";
import { deleteGrant, newTrackingGrant, type TrackingGrant } from "../../base/grant";
import { type TripTrackingRequest, type TripTrackingResult } from "../../base/operations";
import { type Authority } from "../authority";
import { type Recording } from "../recording/create";
import { type StopReason } from "../recording/stop-reason";
import { type Cohort } from "./cohort";

type Refusal = Exclude<TripTrackingResult, "started">;

/** Begins to share the position on one trip, for drivers who share trip by trip. */
export function createTripSharing(
  deps: SharedDeps,
  authority: Authority,
  recording: Recording,
  cohort: Cohort,
) {
  const { clock } = deps;

  async function findRefusal(request: TripTrackingRequest, isWanted: () => boolean): Promise<Refusal | null> {
    const { subject, trip, safetyConsent } = request;
    if (!(await deps.location.canTrack()) || !newTrackingGrant(subject, trip, clock.now()))
      return "unavailable";
    if (!(await authority.sessionAllowsDuty(subject))) return "unavailable";
    if (!(await authority.isStoredDriver(subject)) || !isWanted()) return "unavailable";
    if (!(await deps.location.servicesEnabled())) return "services_off";
    // Refused, since a drive is watched on duty only.
    if (safetyConsent) return "unverified";
    if ((await cohort.isPilot(subject).catch(fallBackTo(null))) !== false) return "unverified";
    return (await deps.native.trackingPermissions({ mayPrompt: true })) ? null : "denied";
  }

  async function start(request: TripTrackingRequest, isWanted: () => boolean): Promise<TripTrackingResult> {
    const { subject, trip, officeWall, notificationTitle, notificationBody } = request;
    const fresh = newTrackingGrant(subject, trip, clock.now());
    if (!fresh || !(await authority.isStoredDriver(subject)) || !isWanted()) return "unavailable";
    if (!(await deps.location.servicesEnabled())) return "services_off";
    authority.grantStopSignal.note();
    if (!(await sharesByTrip(subject))) return "unverified";
    await recording.grant.stop({}, "replaced");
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
      authority.revoke(grant);
      await withdraw("start failed").catch(ignore);
      throw error;
    }
  }

  async function sharesByTrip(subject: string): Promise<boolean> {
    const db = await deps.getDb();
    if (!(await authority.sessionAllowsDuty(subject)) || (await readDuty(db))) return false;
    return (await readCohort(db, subject)) === false;
  }

  /** Stores the grant and turns recording on; leaves nothing behind unless it has started. */
  async function record(
    grant: TrackingGrant & { consentId: string },
    isWanted: () => boolean,
  ): Promise<TripTrackingResult> {
    const isConfirmed = await recording.grant.start(grant, isWanted);
    if (!(await deps.location.servicesEnabled())) {
      await withdraw("location off");
      return "services_off";
    }
    if (!isConfirmed || !(await authority.isStoredDriver(grant.subject)) || !isWanted()) {
      await withdraw(isConfirmed ? "no longer allowed" : "start failed");
      return "unavailable";
    }
    await recording.watchdog.arm(grant);
    if (!isWanted() || clock.now() >= grant.expiresAt) {
      await recording.grant.stop(grant, "no longer allowed");
      return "unavailable";
    }
    authority.confirm(grant);
    recording.grant.stopAtExpiry(grant);
    return "started";
  }

  async function withdraw(why: StopReason): Promise<void> {
    await recording.phone.stop(why).catch(ignore);
    await deleteGrant(await deps.getDb());
  }

  return (request: TripTrackingRequest): Promise<TripTrackingResult> => {
    const trip = { subject: request.subject, tripId: request.trip.id };
    return recording.grant.whileStarting(trip, async (isWanted) => {
      return (await findRefusal(request, isWanted)) ?? (await deps.serialize(() => start(request, isWanted)));
    });
  };
}
