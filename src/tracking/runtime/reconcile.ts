import { type StoredDriver } from "../../services/sign-in/identity";
import { readDuty } from "../base/duty-record";
import { readGrant, type TrackingGrant } from "../base/grant";
import { LOCATION_TASK } from "../base/keys";
import { type TrackingStatus, type TrackingOperations } from "../base/operations";
import { type CohortOps } from "./cohort";
import { type DutyReconcileOps } from "./duty-reconcile";
import { type GrantOps } from "./grant";
import { type NativeUpdateOps } from "./native-updates";
import { type Runtime } from "./runtime";
import { type WatchdogOps } from "./watchdog";

export type ReconcileOps = Pick<TrackingOperations, "reconcileTrackingState" | "reconcileTripTracking">;

type Needs = WatchdogOps &
  Pick<GrantOps, "scheduleExpiry" | "stopMatchingGrant"> &
  Pick<
    NativeUpdateOps,
    | "registerAndConfirm"
    | "stopIfGrantIsMissing"
    | "suspendNativeTracking"
    | "trackingServicesEnabled"
    | "tripServiceNotice"
  > &
  Pick<CohortOps, "legacyLocationAllowed"> &
  Pick<DutyReconcileOps, "reconcileDuty">;

/** Brings the phone in line with what is stored: records what may be recorded, and nothing else. */
export function reconcileOps(rt: Runtime, ops: Needs): ReconcileOps {
  const { deps } = rt;
  const { clock, location, native } = deps;

  async function reconcile(subject: string | null): Promise<TrackingStatus> {
    const servicesEnabled = await ops.trackingServicesEnabled();
    const db = await deps.getDb();
    await rt.endedWatchdogs.retryWatchdogCleanup(db, true);
    const driver = await deps.storedDriver();
    const duty = await readDuty(db);
    if (!duty) return { servicesEnabled, grant: await reconcileTrip(subject, driver, servicesEnabled) };
    const isOurs = duty.subject === subject || duty.subject !== driver?.subject;
    const owner = driver ? driver.subject : subject;
    return { servicesEnabled, grant: isOurs ? await ops.reconcileDuty(duty, owner) : null };
  }

  async function reconcileTrip(
    subject: string | null,
    driver: StoredDriver | null,
    servicesEnabled: boolean,
  ): Promise<TrackingGrant | null> {
    const db = await deps.getDb();
    const grant = await readGrant(db);
    if (!grant) {
      await ops.stopIfGrantIsMissing(db);
      return null;
    }
    const isDrivers = grant.subject === driver?.subject;
    if (grant.subject !== subject && isDrivers) return null;

    const stop = async (interruption = false) => {
      await ops.stopMatchingGrant(grant, interruption);
      return null;
    };
    const inspect = async () => {
      if (isDrivers) await ops.inspectWatchdog(grant.subject);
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
      await ops.disarmTrackingWatchdog(grant.subject);
      await ops.suspendNativeTracking();
      ops.scheduleExpiry(grant);
      return null;
    }
    if (!servicesEnabled) {
      await inspect();
      return stop(true);
    }

    const notice = (await location.isUpdating(LOCATION_TASK)) ? await ops.tripServiceNotice() : false;
    if (!notice) {
      await inspect();
      rt.safety.drive.cancel();
      if (!deps.appState.isActive()) {
        await ops.suspendNativeTracking();
        return null;
      }
      const canRestart = notice === false && isValid();
      if (!canRestart || !(await restart(grant, isValid).catch(() => false))) {
        deps.diagnostics.recordFieldError(grant.subject, "restart_failed").catch(() => undefined);
        return stop(isValid());
      }
    }

    const current = await deps.storedDriver();
    if ((current && current.subject !== grant.subject) || !isValid()) return stop();
    if (!(await isPermitted(grant))) {
      await inspect();
      return stop(true);
    }
    if (current) await ops.armTrackingWatchdog(grant);
    if (!isValid()) return stop();
    rt.safety.drive.activate(grant);
    ops.scheduleExpiry(grant);
    return grant;
  }

  async function restart(grant: TrackingGrant, isValid: () => boolean): Promise<boolean> {
    const isStored = () => rt.authority.isStoredDriver(grant.subject);
    if (!(await isStored()) || !(await isPermitted(grant))) return false;
    if (!(await ops.registerAndConfirm(grant, isValid))) return false;
    return (
      (await rt.authority.hasConsentMarker(grant)) &&
      (await isStored()) &&
      (await ops.trackingServicesEnabled())
    );
  }

  function isPermitted({ safetyVersion }: TrackingGrant): Promise<boolean> {
    return native.trackingPermissions({ mayPrompt: false, background: safetyVersion === 1 });
  }

  const reconcileTrackingState = (subject: string | null) => rt.serialize(() => reconcile(subject));
  return {
    reconcileTrackingState,
    reconcileTripTracking: async (subject) => (await reconcileTrackingState(subject)).grant,
  };
}
