import { backoffMs } from "../../../async/backoff";
import { ignore } from "../../../async/ignore";
import { type Database } from "../../../device/database";
import { DriverApiError } from "../../../services/platform/outcomes";
import { type SharedDeps } from "../../base/contracts";
import { readGrant } from "../../base/grant";
import {
  deleteAccepted,
  dropTripPositions,
  nextTripBatch,
  postponeTrip,
  pruneTripPositions,
} from "../../base/trip-position-queue";
import { type GrantKeeper } from "../recording/grant";

const RETRY_MIN_MS = 15_000;

/** Sends the positions that were shared trip by trip. */
export function createTripSender({ clock, ageTime, getDb, scopedApi }: SharedDeps, grants: GrantKeeper) {
  /**
   * False when the pass is over. If the server takes only a part of a trip's batch, the trip has had its turn, since
   * the rest may never be taken and must not hold up the others.
   */
  async function sendNextBatch(db: Database, subject: string, heldTrips: string[]): Promise<boolean> {
    const next = await nextTripBatch(db, subject, clock.now(), heldTrips);
    if (!next) return false;
    const { batch, attempts } = next;
    try {
      const { accepted } = await scopedApi(subject).postPositions(batch);
      await deleteAccepted(db, subject, accepted);
      if (accepted.length < batch.positions.length) heldTrips.push(batch.tripId);
      return true;
    } catch (error) {
      ignore(error);
      await settleFailure(db, subject, { tripId: batch.tripId, attempts, error });
      return false;
    }
  }

  async function settleFailure(
    db: Database,
    subject: string,
    { tripId, attempts, error }: { tripId: string; attempts: number; error: unknown },
  ): Promise<void> {
    if (!(error instanceof DriverApiError) || error.outcome.kind === "hold") return;
    const { outcome, status, forbidden } = error;
    if (forbidden || (status === 404 && outcome.kind === "rejected")) {
      // The trip is no longer this driver's, so its sharing stops. A duty goes on, since these positions are from
      // before it.
      const isOnDuty = (await readGrant(db))?.dutyId !== undefined;
      if (!isOnDuty) await grants.stopTrip(subject, tripId, "trip over").catch(ignore);
      return dropTripPositions(db, subject, tripId);
    }
    const asked = outcome.kind === "retry" ? (outcome.retryAfterMs ?? 0) : 0;
    const wait = Math.max(RETRY_MIN_MS, backoffMs(attempts + 1), asked);
    await postponeTrip(db, subject, tripId, { attempts: attempts + 1, retryAt: clock.now() + wait });
  }

  return async (subject: string): Promise<void> => {
    const db = await getDb();
    const old = ageTime();
    if (old !== null) await pruneTripPositions(db, old);
    const heldTrips: string[] = [];
    while (await sendNextBatch(db, subject, heldTrips));
  };
}
