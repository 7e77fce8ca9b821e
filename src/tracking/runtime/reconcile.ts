/*
 * Reads the stored driver and duty and passes the work to the duty if there is one, otherwise to
 * the trips. Callers and the duty timer enter through the same serialized function, so their runs
 * queue up.
 */
import { readDuty } from "../base/duty-record";
import { type TrackingStatus, type TrackingOperations } from "../base/operations";
import { type Runtime } from "./runtime";

export type ReconcileOps = Pick<TrackingOperations, "reconcileTrackingState" | "reconcileTripTracking">;

/** Brings the phone in line with what is stored: records what may be recorded, and nothing else. */
export function reconcileOps(rt: Runtime): ReconcileOps {
  const { deps } = rt;

  async function reconcile(subject: string | null): Promise<TrackingStatus> {
    const servicesEnabled = await rt.deps.location.servicesEnabled();
    const db = await deps.getDb();
    await rt.recording.watchdog.cleanUpEnded(db, true);
    const driver = await deps.storedDriver();
    const duty = await readDuty(db);
    if (!duty) return { servicesEnabled, grant: await rt.trips.reconcile(subject, driver, servicesEnabled) };
    // False only if the duty belongs to the stored driver but somebody else is asked about. With a
    // duty of A and driver A, asking for B gives a null grant; with driver C, the duty is
    // reconciled with C as owner.
    const isOurs = duty.subject === subject || duty.subject !== driver?.subject;
    const owner = driver ? driver.subject : subject;
    return { servicesEnabled, grant: isOurs ? await rt.duties.reconcile(duty, owner) : null };
  }

  const reconcileTrackingState = (subject: string | null) => rt.serialize(() => reconcile(subject));
  rt.duties.timer.onDue(reconcileTrackingState);
  return {
    reconcileTrackingState,
    reconcileTripTracking: async (subject) => (await reconcileTrackingState(subject)).grant,
  };
}
