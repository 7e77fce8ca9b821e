/*
 * Takes findings of the motion sensors, checks that their grant still holds, and writes them in
 * one transaction. New crashes are then asked about, and an upload is started if there were
 * events. Findings whose writing fails go back to the detector's unstored ones and are written
 * along with the next output.
 */
import { type SafetyOutput } from "@tarvo/domain/delivery/safety-detector";
import { ignore } from "../../../async/ignore";
import { type SharedDeps } from "../../base/contracts";
import { type DutyRecord, readDuty } from "../../base/duty-record";
import { readGrant, type TrackingGrant } from "../../base/grant";
import { type Authority } from "../authority";
import { type Recording } from "../recording/create";
import { type Safety } from "../safety/create";

/** Stores what the motion sensors have found on a duty's trip. */
export function createFoundStorage(
  { clock, getDb, location, serialize }: SharedDeps,
  authority: Authority,
  safety: Safety,
  recording: Recording,
  reconcile: (duty: DutyRecord, subject: string, permitted: boolean) => Promise<unknown>,
) {
  async function mayStore(grant: TrackingGrant): Promise<boolean> {
    const db = await getDb();
    const stored = await readGrant(db);
    // A grant that has been replaced since the finding no longer counts.
    if (grant.dutyId === undefined || stored?.consentId !== grant.consentId) return false;
    if (authority.isOver(grant) || !(await authority.hasConsentMarker(grant))) return false;
    if ((await location.servicesEnabled()) && (await recording.phone.mayRecord(grant))) return true;
    const duty = await readDuty(db);
    const isItsDuty = duty?.id === grant.dutyId && duty.subject === grant.subject;
    // The phone can't record right now, so the duty is reconciled with `permitted` false, which
    // spares asking for the permissions again.
    if (isItsDuty) await reconcile(duty, grant.subject, false).catch(ignore);
    return false;
  }

  /** Returns the ids of the new crashes. */
  async function store(grant: TrackingGrant, output: SafetyOutput): Promise<string[]> {
    let found = output;
    try {
      if (!(await mayStore(grant))) return [];
      const db = await getDb();
      return await db.exclusive(async (tx) => {
        // Asked again, as the grant may have ended during the wait for the database.
        if (authority.isOver(grant)) return [];
        safety.drive.keepUnstored(grant, output);
        // Takes the new output together with what failed earlier. From here on `found` holds both,
        // so a failing write puts both back.
        found = safety.drive.takeUnstored(grant);
        return safety.store.persistOutput(tx, grant, found, clock.now());
      });
    } catch (error) {
      ignore(error);
      // The detector tells of a crash only once, so what can't be written now is kept for later.
      safety.drive.keepUnstored(grant, found);
      return [];
    }
  }

  return async (grant: TrackingGrant, output: SafetyOutput): Promise<void> => {
    // Only the storing is serialized; questions and upload follow outside, so they don't hold up
    // other work.
    const crashIds = await serialize(() => store(grant, output));
    for (const id of crashIds) void safety.crashWatch.askAbout(id, grant.subject);
    if (output.events.length > 0) safety.upload(grant.subject).catch(ignore);
  };
}
