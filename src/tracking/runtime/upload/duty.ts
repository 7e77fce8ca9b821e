import { DRIVER_DUTY, type DriverDutyAck, type DriverDutyBatch } from "@tarvo/domain/delivery/duty";
import { isDue } from "../../../async/backoff";
import { ignore } from "../../../async/ignore";
import { withTimeLimit } from "../../../async/time-limit";
import { type Database } from "../../../device/database";
import { DutyHeldError } from "../../../services/platform/driver-api";
import { DriverApiError } from "../../../services/platform/outcomes";
import { createSqliteKv } from "../../../services/sql/key-value";
import { type SharedDeps } from "../../base/contracts";
import {
  buildDutyBatch,
  deferDutyUpload,
  deleteAcceptedRecords,
  DUTY_BATCH_MAX,
  type DutyUpload,
  hasQueuedEnd,
  LANE_REST_MS,
  nextDutyUpload,
} from "../../base/duty-lanes";
import { readDuty } from "../../base/duty-record";
import { fleetAckResult, type FleetOutcome, saveFleetDay, saveFleetDelivery } from "../../base/fleet-store";
import { dutyUploadAfterKey } from "../../base/keys";
import { type Authority } from "../authority";
import { type Safety } from "../safety/create";

const AFTER_BATCH_MS = DRIVER_DUTY.movingIntervalMs;
const AFTER_FAILURE_MS = 60_000;
export const END_FLUSH_MS = 3_000;
const END_FLUSH_PASSES = 2;

/** The fewest records that go at once while more wait: ten positions pass a firewall that lets only 8 KB through. */
const BATCH_MIN = 10;

/**
 * Statuses that may be due to a lane's own records, and so may come back for ever. After one of them only that lane
 * rests, while the others go on.
 */
const LANE_STATUSES: (number | null)[] = [400, 404, 409, 413, 422, 500];

const OUTCOME_OF_STATUS: Record<number, FleetOutcome> = { 200: "unconfirmed", 409: "held" };

export type DutySender = ReturnType<typeof createDutySender>;

/** Sends the records of duty shifts, and says on the phone what became of them. */
export function createDutySender(
  { clock, getDb, scopedApi, diagnostics }: SharedDeps,
  authority: Authority,
  safety: Pick<Safety, "upload">,
) {
  /**
   * The pause after a batch. It is kept in memory, since several of them a minute aren't worth a write to the phone's
   * flash.
   */
  let paused: { subject: string; until: number } | null = null;

  /**
   * How many of a duty's records go at once: half as many after each failure, since a weak network or a firewall may
   * let only short requests through, and twice as many after each receipt. Each duty has its own number, since the
   * short batches of an open one say nothing about the long ones of a former one.
   */
  const batchSizes = new Map<string, number>();
  const batchSize = (duty: string) => batchSizes.get(duty) ?? DUTY_BATCH_MAX;
  const resizeBatch = (duty: string, factor: number) => {
    const size = Math.floor(factor * batchSize(duty));
    batchSizes.set(duty, Math.max(BATCH_MIN, Math.min(size, DUTY_BATCH_MAX)));
  };

  /**
   * Sends a driver's next batch; true when the server took a whole one. A `signal` comes with the end of a shift, which
   * no pause holds up.
   */
  async function sendBatch(subject: string, signal?: AbortSignal): Promise<boolean> {
    const startedAt = clock.now();
    const isPaused = paused?.subject === subject && !isDue(paused.until, startedAt, AFTER_BATCH_MS);
    if (!signal && isPaused) return false;
    const db = await getDb();
    const kv = createSqliteKv(db);
    const waitUntil = (at: number) => kv.set(dutyUploadAfterKey(subject), String(at));
    const uploadAfter = Number(await kv.get(dutyUploadAfterKey(subject))) || 0;
    if (!signal && !isDue(uploadAfter, startedAt, AFTER_FAILURE_MS)) return false;
    const duty = await readDuty(db);
    const openDuty = duty?.subject === subject ? duty.id : null;

    // The end of a duty must not wait behind thousands of positions.
    const preferences = [signal ? "last end" : "control", "current", "ordinary", "control"] as const;
    for (const preference of preferences) {
      if (signal?.aborted || !(await authority.isStoredDriver(subject))) return false;
      const lane = await nextDutyUpload(db, subject, clock.now(), preference, openDuty);
      if (!lane) return false;
      const batch = await buildDutyBatch(db, subject, lane, batchSize(lane.duty));
      if (!batch) {
        await deferDutyUpload(db, subject, { ...lane, restMs: LANE_REST_MS }, clock.now());
        continue;
      }
      if (signal?.aborted) return false;
      paused = { subject, until: startedAt + AFTER_BATCH_MS };
      // The end of a shift is sent even in the pause after a failure, and ends that pause.
      if (uploadAfter > startedAt) await waitUntil(startedAt);
      try {
        const receipt = await scopedApi(subject).postDuty(batch, signal);
        resizeBatch(lane.duty, 2);
        if (await settleReceipt(db, subject, { lane, batch, receipt })) return true;
      } catch (error) {
        ignore(error);
        const status = await settleFailure(db, subject, { batch, error });
        // A refusal with a receipt counts as one, or ten records held back would keep those behind them on the phone.
        resizeBatch(lane.duty, error instanceof DutyHeldError ? 2 : 1 / 2);
        if (!LANE_STATUSES.includes(status)) {
          await waitUntil(startedAt + AFTER_FAILURE_MS);
          return false;
        }
        await deferDutyUpload(db, subject, lane, clock.now());
      }
    }
    return false;
  }

  /** Stores what a receipt says of a batch; true when the server took the whole batch. */
  async function settleReceipt(
    db: Database,
    subject: string,
    { lane, batch, receipt }: { lane: DutyUpload; batch: DriverDutyBatch; receipt: DriverDutyAck },
  ): Promise<boolean> {
    const now = clock.now();
    const isWhole = receipt.accepted.length >= batch.transitions.length + batch.positions.length;
    const retired = await db.exclusive(async (tx) => {
      await deleteAcceptedRecords(tx, subject, batch.dutyId, receipt.accepted);
      const retiredPositions = await saveFleetDay(tx, subject, batch, receipt, now);
      // A lane of which the server has taken a part goes on sooner than a refused one.
      if (!isWhole) await deferDutyUpload(tx, subject, { ...lane, restMs: LANE_REST_MS }, now);
      await saveFleetDelivery(tx, subject, now, { ...fleetAckResult(batch, receipt), code: null });
      return retiredPositions;
    });
    if (retired > 0) diagnostics.recordFieldError(subject, "duty_positions_discarded").catch(ignore);
    return isWhole;
  }

  /** Notes the failure and returns its HTTP status; null when nothing answered. */
  async function settleFailure(
    db: Database,
    subject: string,
    { batch, error }: { batch: DriverDutyBatch; error: unknown },
  ): Promise<number | null> {
    const now = clock.now();
    const code = error instanceof DriverApiError ? error.status : null;
    const outcome = code === null ? "offline" : (OUTCOME_OF_STATUS[code] ?? "failed");
    await saveFleetDelivery(db, subject, now, { outcome, code }).catch(ignore);
    if (error instanceof DutyHeldError) {
      const { receipt } = error;
      await db.exclusive((tx) => saveFleetDay(tx, subject, batch, receipt, now, 409)).catch(ignore);
    }
    return code;
  }

  async function deliverEnd(subject: string, signal: AbortSignal): Promise<void> {
    if (!(await authority.isStoredDriver(subject))) return;
    const db = await getDb();
    for (let pass = 0; pass < END_FLUSH_PASSES; pass += 1) {
      if (signal.aborted || !(await hasQueuedEnd(db, subject))) return;
      if (!(await sendBatch(subject, signal))) return;
    }
  }

  return {
    sendBatch,
    /** Tries for a few seconds to tell the server that the duty has ended; never fails. */
    sendEnd: async (subject: string): Promise<void> => {
      safety.upload(subject).catch(ignore);
      const deliver = (signal: AbortSignal) => deliverEnd(subject, signal);
      await withTimeLimit(clock, END_FLUSH_MS, deliver).catch(ignore);
    },
  };
}
