/*
 * Stores a made-up crash for the duty trip being recorded and has the driver asked about it. The
 * checks run in the serialized step, while the question comes after it, so the chain doesn't wait
 * for an answer.
 */
import { fallBackTo } from "../../../async/ignore";
import { readGrant } from "../../base/grant";
import { type Parts } from "../parts";

/** Lets test drivers try out the question that follows a crash. */
export function createTestCrash({ deps, authority, safety, recording }: Parts) {
  const { clock, getDb, location, scopedApi, serialize } = deps;

  const isTestDriver = (subject: string): Promise<boolean> =>
    scopedApi(subject).testDriver(subject).catch(fallBackTo(false));

  async function simulate(subject: string, tripId: string): Promise<boolean> {
    const isStopped = authority.dutyStopSignal.watch();
    if (!(await isTestDriver(subject))) return false;
    const crashIds = await serialize(async () => {
      const db = await getDb();
      const grant = await readGrant(db);
      const isAsked = grant?.dutyId !== undefined && grant.subject === subject && grant.tripId === tripId;
      if (!isAsked || isStopped() || authority.isOver(grant)) return [];
      if (!(await location.servicesEnabled()) || !(await recording.phone.mayRecord(grant))) return [];
      const crash = (await authority.hasConsentMarker(grant)) && safety.drive.testCrash(grant);
      if (!crash) return [];
      return db.exclusive(async (tx) => {
        // The grant is read again in the transaction: if its consent was replaced during the
        // checks above, nothing is stored.
        const isStored = (await readGrant(tx))?.consentId === grant.consentId;
        if (!isStored || isStopped() || authority.isOver(grant)) return [];
        return safety.store.persistTestCrash(tx, grant, crash, clock.now());
      });
    });
    // Not awaited, so `simulate` returns true once a crash is stored, not once it is answered.
    for (const id of crashIds) void safety.crashWatch.askAbout(id, subject);
    return crashIds.length > 0;
  }

  return { isTestDriver, simulate };
}
