/*
 * Safety output gets into the database by two ways: what the drive reports through its
 * onMotionFound callback, and a crash raised through simulateSafety. Both take their turn in the
 * serialize chain, check the grant before the transaction and again inside it, and end with the
 * ids of the crashes that were stored. The crash watches are woken only after that turn is over.
 * Output whose writing failed stays with the drive and goes along with a later store.
 */
import { type SafetyOutput } from "@tarvo/domain/delivery/safety-detector";
import { readDuty } from "../base/duty-record";
import { readGrant, type TrackingGrant } from "../base/grant";
import { type TrackingOperations } from "../base/operations";
import { type DutyReconcileOps } from "./duty-reconcile";
import { type Runtime } from "./runtime";

type DetectedOutputOps = Pick<TrackingOperations, "simulateSafety">;

type Needs = Pick<DutyReconcileOps, "reconcileDuty">;

/** Stores what the motion sensors have found, and the crashes that test drivers raise by hand. */
export function detectedOutputOps(rt: Runtime, ops: Needs): DetectedOutputOps {
  const { clock, getDb } = rt.deps;

  const mayRecord = async (grant: TrackingGrant) =>
    (await rt.deps.location.servicesEnabled()) && (await rt.recording.phone.mayRecord(grant));
  // The end itself counts as over: with expiresAt at 1000, a clock of 999 still passes and 1000
  // doesn't.
  const isOver = (grant: TrackingGrant) =>
    rt.authority.isRevoked(grant) || rt.authority.isSigningOut() || clock.now() >= grant.expiresAt;

  // A refusal drops the output, while an error thrown in here makes store() keep it for later.
  async function mayStore(grant: TrackingGrant): Promise<boolean> {
    const db = await getDb();
    const stored = await readGrant(db);
    if (grant.dutyId === undefined || stored?.consentId !== grant.consentId || isOver(grant)) return false;
    if (!(await rt.authority.hasConsentMarker(grant))) return false;
    if (await mayRecord(grant)) return true;
    const duty = await readDuty(db);
    const isItsDuty = duty?.id === grant.dutyId && duty.subject === grant.subject;
    // The `false` answers the question about permissions in advance, so the duty is switched off
    // as interrupted even if a look at the permissions alone would have passed. A failure here
    // doesn't change the refusal.
    if (isItsDuty) await ops.reconcileDuty(duty, grant.subject, false).catch(() => undefined);
    return false;
  }

  /** Gives the ids of the new crashes. */
  async function store(grant: TrackingGrant, output: SafetyOutput): Promise<string[]> {
    let found = output;
    try {
      if (!(await mayStore(grant))) return [];
      const db = await getDb();
      return await db.exclusive(async (tx) => {
        // The awaits since mayStore() leave time for a sign-out, a revocation or the expiry.
        if (isOver(grant)) return [];
        rt.safety.drive.keepUnstored(grant, output);
        // From here `found` holds the new output together with what was left from before, so a
        // failed write puts back both. Before this line it is still the new output alone.
        found = rt.safety.drive.takeUnstored(grant);
        return rt.safety.store.persistOutput(tx, grant, found, clock.now());
      });
    } catch {
      // The detector tells a crash only once: what can't be written now must be written later.
      rt.safety.drive.keepUnstored(grant, found);
      return [];
    }
  }

  async function saveMotion(grant: TrackingGrant, output: SafetyOutput): Promise<void> {
    const crashIds = await rt.serialize(() => store(grant, output));
    for (const id of crashIds) void rt.safety.crashWatch.wake(id, grant.subject);
    if (output.events.length > 0) rt.safety.send(grant.subject).catch(() => undefined);
  }

  async function simulateSafety(subject: string, tripId: string): Promise<boolean> {
    // Begun before the first await, so that a stop during the look at the test driver is noticed
    // too.
    const isStopped = rt.authority.dutyStops.watch();
    if (!(await rt.authority.isTestDriver(subject))) return false;
    const crashIds = await rt.serialize(async () => {
      const db = await getDb();
      const grant = await readGrant(db);
      const isAsked = grant?.dutyId !== undefined && grant.subject === subject && grant.tripId === tripId;
      if (!isAsked || isStopped() || isOver(grant)) return [];
      if (!(await mayRecord(grant)) || !(await rt.authority.hasConsentMarker(grant))) return [];
      const output = rt.safety.drive.testCrash(grant);
      if (!output) return [];
      return db.exclusive(async (tx) => {
        const stored = await readGrant(tx);
        // Another grant may have replaced this one since it was read; the crash must not be stored
        // under a consent that no longer holds.
        const holds = stored?.consentId === grant.consentId && !isStopped();
        if (!holds || isOver(grant)) return [];
        return rt.safety.store.persistTestCrash(tx, grant, output, clock.now());
      });
    });
    for (const id of crashIds) void rt.safety.crashWatch.wake(id, subject);
    return crashIds.length > 0;
  }

  rt.safety.drive.onMotionFound(saveMotion);
  return { simulateSafety };
}
