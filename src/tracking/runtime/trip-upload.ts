import { backoffMs, isDue } from "../../async/backoff";
import { type Database } from "../../device/database";
import { DriverApiError } from "../../services/platform/outcomes";
import { readGrant } from "../base/grant";
import { type TrackingOperations } from "../base/operations";
import {
  deleteAccepted,
  dropTripPositions,
  nextTripBatch,
  postponeTrip,
  pruneTripPositions,
} from "../base/trip-position-queue";
import { type DutyUploadOps } from "./duty-upload";
import { type Runtime } from "./runtime";

const RETRY_MIN_MS = 15_000;
const DIAGNOSTICS_SPACING_MS = 60_000;

export type TripUploadOps = Pick<TrackingOperations, "flushTripPositions">;

type Needs = Pick<DutyUploadOps, "sendDutyBatch">;

/** Sends everything that tracking has queued: safety records first, then the duty, then the trips' positions. */
export function tripUploadOps(rt: Runtime, ops: Needs): TripUploadOps {
  const { clock, ageTime, appState, getDb, scopedApi, diagnostics } = rt.deps;
  let running: Promise<void> | null = null;
  let drained: { subject: string; nextAt: number } | null = null;

  async function sendPositions(subject: string): Promise<void> {
    if (!(await rt.authority.isStoredDriver(subject))) return;
    await rt.safety.send(subject);
    const db = await getDb();
    const old = ageTime();
    if (old !== null) await pruneTripPositions(db, old);
    await ops.sendDutyBatch(subject);
    const heldTrips: string[] = [];
    while (await sendNextBatch(db, subject, heldTrips));
  }

  /**
   * False when the pass is over. A trip of which the server leaves something, perhaps for good, has had its turn:
   * it must not keep the others.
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
      // The trip is no longer this driver's. A duty goes on: these positions are from before it.
      const isOnDuty = (await readGrant(db))?.dutyId !== undefined;
      if (!isOnDuty) await rt.recording.grant.stopTrip(subject, tripId).catch(() => undefined);
      return dropTripPositions(db, subject, tripId);
    }
    const asked = outcome.kind === "retry" ? (outcome.retryAfterMs ?? 0) : 0;
    const wait = Math.max(RETRY_MIN_MS, backoffMs(attempts + 1), asked);
    await postponeTrip(db, subject, tripId, { attempts: attempts + 1, retryAt: clock.now() + wait });
  }

  function drainDiagnostics(subject: string): void {
    const now = clock.now();
    const mustWait = drained?.subject === subject && !isDue(drained.nextAt, now, DIAGNOSTICS_SPACING_MS);
    if (!appState.isActive() || mustWait) return;
    drained = { subject, nextAt: now + DIAGNOSTICS_SPACING_MS };
    diagnostics.drainFieldDiagnostics(subject).catch(() => undefined);
  }

  return {
    flushTripPositions: (subject) => {
      running ??= sendPositions(subject)
        .then(() => drainDiagnostics(subject))
        .finally(() => (running = null));
      return running;
    },
  };
}
