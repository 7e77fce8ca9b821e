/*
 * Makes one serialized pass over the stored duty and driver, and leaves the work to `duties` if a
 * duty exists, otherwise to `trips`.
 */
import { readDuty } from "../../base/duty-record";
import { type TrackingStatus } from "../../base/operations";
import { type Parts } from "../parts";

export type Reconcile = ReturnType<typeof createReconcile>;

/** Brings the phone in line with what is stored: records what may be recorded, and nothing else. */
export function createReconcile({ deps, recording, duties, trips }: Parts) {
  async function reconcile(subject: string | null): Promise<TrackingStatus> {
    const servicesEnabled = await deps.location.servicesEnabled();
    const db = await deps.getDb();
    await recording.watchdog.cleanUpEnded(db, true);
    const driver = await deps.storedDriver();
    const duty = await readDuty(db);
    if (!duty) return { servicesEnabled, grant: await trips.reconcile(subject, driver, servicesEnabled) };
    // False only if the duty belongs to the stored driver while the caller named someone else. The
    // duty is then left alone and the grant is null.
    const isOurs = duty.subject === subject || duty.subject !== driver?.subject;
    const owner = driver ? driver.subject : subject;
    return { servicesEnabled, grant: isOurs ? await duties.reconcile(duty, owner) : null };
  }

  return (subject: string | null) => deps.serialize(() => reconcile(subject));
}
