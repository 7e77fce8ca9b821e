import { type StoredDriver } from "../../services/sign-in/identity";
import { readDuty } from "../base/duty-record";
import { readGrant, type TrackingGrant } from "../base/grant";
import { type TrackingStatus, type TrackingOperations } from "../base/operations";
import { type CohortOps } from "./cohort";
import { type Runtime } from "./runtime";

export type ReconcileOps = Pick<TrackingOperations, "reconcileTrackingState" | "reconcileTripTracking">;

type Needs = Pick<CohortOps, "legacyLocationAllowed">;

/** Brings the phone in line with what is stored: records what may be recorded, and nothing else. */
export function reconcileOps(rt: Runtime, ops: Needs): ReconcileOps {
  const { deps } = rt;
  const { clock, native } = deps;

  async function reconcile(subject: string | null): Promise<TrackingStatus> {
    const servicesEnabled = await rt.deps.location.servicesEnabled();
    const db = await deps.getDb();
    await rt.recording.watchdog.cleanUpEnded(db, true);
    const driver = await deps.storedDriver();
    const duty = await readDuty(db);
    if (!duty) return { servicesEnabled, grant: await reconcileTrip(subject, driver, servicesEnabled) };
    const isOurs = duty.subject === subject || duty.subject !== driver?.subject;
    const owner = driver ? driver.subject : subject;
    return { servicesEnabled, grant: isOurs ? await rt.duties.reconcile(duty, owner) : null };
  }

  async function reconcileTrip(
    subject: string | null,
    driver: StoredDriver | null,
    servicesEnabled: boolean,
  ): Promise<TrackingGrant | null> {
    const db = await deps.getDb();
    const grant = await readGrant(db);
    if (!grant) {
      await rt.recording.grant.stopIfMissing(db);
      return null;
    }
    const isDrivers = grant.subject === driver?.subject;
    if (grant.subject !== subject && isDrivers) return null;

    const stop = async (mode?: "interruption") => {
      await rt.recording.grant.stop(grant, mode);
      return null;
    };
    const inspect = async () => {
      if (isDrivers) await rt.recording.watchdog.inspect(grant.subject);
    };
    const isValid = () => !rt.authority.isRevoked(grant) && clock.now() < grant.expiresAt;

    const isForeign = grant.subject !== subject || (driver !== null && !isDrivers);
    if (grant.dutyId !== undefined || isForeign || !isValid()) return stop();
    if (
      !(await rt.authority.sessionAllowsDuty(grant.subject)) ||
      !(await rt.authority.hasConsentMarker(grant))
    )
      return stop();

    const allowed = await ops.legacyLocationAllowed(db, grant);
    if (allowed === false) return stop();
    if (allowed === null) {
      await rt.recording.watchdog.disarm(grant.subject);
      await rt.recording.phone.suspend();
      rt.recording.grant.stopInTime(grant);
      return null;
    }
    if (!servicesEnabled) {
      await inspect();
      return stop("interruption");
    }

    const notice = await rt.recording.phone.isRecording();
    if (!notice) {
      await inspect();
      rt.safety.drive.cancel();
      if (!deps.appState.isActive()) {
        await rt.recording.phone.suspend();
        return null;
      }
      const canRestart = notice === false && isValid();
      if (!canRestart || !(await restart(grant, isValid).catch(() => false))) {
        deps.diagnostics.recordFieldError(grant.subject, "restart_failed").catch(() => undefined);
        return stop(isValid() ? "interruption" : undefined);
      }
    }

    const current = await deps.storedDriver();
    if ((current && current.subject !== grant.subject) || !isValid()) return stop();
    if (!(await isPermitted(grant))) {
      await inspect();
      return stop("interruption");
    }
    if (current) await rt.recording.watchdog.arm(grant);
    if (!isValid()) return stop();
    rt.safety.drive.activate(grant);
    rt.recording.grant.stopInTime(grant);
    return grant;
  }

  async function restart(grant: TrackingGrant, isValid: () => boolean): Promise<boolean> {
    const isStored = () => rt.authority.isStoredDriver(grant.subject);
    if (!(await isStored()) || !(await isPermitted(grant))) return false;
    if (!(await rt.recording.phone.start(grant, isValid))) return false;
    return (
      (await rt.authority.hasConsentMarker(grant)) &&
      (await isStored()) &&
      (await rt.deps.location.servicesEnabled())
    );
  }

  function isPermitted({ safetyVersion }: TrackingGrant): Promise<boolean> {
    return native.trackingPermissions({ mayPrompt: false, background: safetyVersion === 1 });
  }

  const reconcileTrackingState = (subject: string | null) => rt.serialize(() => reconcile(subject));
  rt.duties.timer.onDue(reconcileTrackingState);
  return {
    reconcileTrackingState,
    reconcileTripTracking: async (subject) => (await reconcileTrackingState(subject)).grant,
  };
}
