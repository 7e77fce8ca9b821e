import { fallBackTo, ignore } from "../../../async/ignore";
import { type StoredDriver } from "../../../services/sign-in/identity";
import { type SharedDeps } from "../../base/contracts";
import { readGrant, type TrackingGrant } from "../../base/grant";
import { tripsWithQueuedSteps } from "../../base/queued-trip-steps";
import { type Authority } from "../authority";
import { type Recording } from "../recording/create";
import { type StopReason } from "../recording/stop-reason";
import { type Cohort } from "./cohort";

/** Keeps a shared trip recorded for as long as its grant allows it, and ends what nothing allows. */
export function createTripReconciling(
  deps: SharedDeps,
  authority: Authority,
  recording: Recording,
  cohort: Cohort,
) {
  const { clock, native } = deps;

  async function reconcile(
    subject: string | null,
    driver: StoredDriver | null,
    servicesEnabled: boolean,
  ): Promise<TrackingGrant | null> {
    const db = await deps.getDb();
    const grant = await readGrant(db);
    if (!grant) {
      await recording.grant.stopIfMissing(db);
      return null;
    }
    const isDrivers = grant.subject === driver?.subject;
    if (grant.subject !== subject && isDrivers) return null;

    const stop = async (why: StopReason, mode?: "interruption") => {
      await recording.grant.stop(grant, why, mode);
      return null;
    };
    const inspect = async () => {
      if (isDrivers) await recording.watchdog.inspect(grant.subject);
    };
    const isValid = () => !authority.isRevoked(grant) && clock.now() < grant.expiresAt;

    const isForeign = grant.subject !== subject || (driver !== null && !isDrivers);
    if (grant.dutyId !== undefined || isForeign || !isValid()) return stop("no longer allowed");
    // Ends sharing if the driver has finished the trip, but the app ended before it could stop.
    const { finishes } = await tripsWithQueuedSteps(db, grant.subject);
    if (finishes.has(grant.tripId)) return stop("trip over");
    if (!(await authority.sessionAllowsDuty(grant.subject)) || !(await authority.hasConsentMarker(grant)))
      return stop("no consent");

    const allowed = await cohort.allowsTrip(grant);
    if (allowed === false) return stop("cohort changed");
    if (allowed === null) {
      await cohort.suspendTrip(grant);
      return null;
    }
    if (!servicesEnabled) {
      await inspect();
      return stop("location off", "interruption");
    }

    const isRecording = await recording.phone.isRecording();
    if (!isRecording) {
      await inspect();
      if (!deps.appState.isActive()) {
        await recording.phone.suspend("not recording");
        return null;
      }
      const canRestart = isRecording === false && isValid();
      if (!canRestart || !(await restart(grant, isValid).catch(fallBackTo(false)))) {
        deps.diagnostics.recordFieldError(grant.subject, "restart_failed").catch(ignore);
        return stop("start failed", isValid() ? "interruption" : undefined);
      }
    }

    const current = await deps.storedDriver();
    if ((current && current.subject !== grant.subject) || !isValid()) return stop("no longer allowed");
    if (!(await isPermitted(grant))) {
      await inspect();
      return stop("not permitted", "interruption");
    }
    if (current) await recording.watchdog.arm(grant);
    if (!isValid()) return stop("no longer allowed");
    recording.grant.stopAtExpiry(grant);
    return grant;
  }

  async function restart(grant: TrackingGrant, isValid: () => boolean): Promise<boolean> {
    const isStored = () => authority.isStoredDriver(grant.subject);
    if (!(await isStored()) || !(await isPermitted(grant))) return false;
    if (!(await recording.phone.start(grant, isValid))) return false;
    return (
      (await authority.hasConsentMarker(grant)) &&
      (await isStored()) &&
      (await deps.location.servicesEnabled())
    );
  }

  function isPermitted({ safetyVersion }: TrackingGrant): Promise<boolean> {
    return native.trackingPermissions({ mayPrompt: false, background: safetyVersion === 1 });
  }

  return reconcile;
}
