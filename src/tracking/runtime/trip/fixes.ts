import { type Statements } from "../../../device/database";
import { type LocationFix } from "../../../device/location";
import { type SharedDeps } from "../../base/contracts";
import { eligibleTripFixes, tripFixFromLocation } from "../../base/fixes";
import { saveGrant, type TrackingGrant } from "../../base/grant";
import { queueTripPosition } from "../../base/trip-position-queue";
import { type Recording } from "../recording/create";

/** Queues those few positions of a shared trip that the server gets. */
export function createTripFixes({ clock, random, recordTime }: SharedDeps, recording: Recording) {
  async function keep(
    tx: Statements,
    grant: TrackingGrant,
    fixes: readonly LocationFix[],
    isCurrent: () => boolean,
  ): Promise<void> {
    const { last } = grant;
    const since = recording.phone.recordsSince(grant);
    const recent = fixes.filter(({ timestamp }) => timestamp >= since);
    for (const fix of eligibleTripFixes(grant, recent.map(tripFixFromLocation), clock.now())) {
      if (!isCurrent()) break;
      await queueTripPosition(tx, grant, random.uuid(), { ...fix, recordedAt: recordTime(fix.recordedAt) });
      grant.last = fix;
    }
    if (grant.last !== last) await saveGrant(tx, grant);
  }

  return { keep };
}
