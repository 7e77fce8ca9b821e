/*
 * Sends a driver's queued safety records in passes. A pass takes crashes until none is ready or
 * its limit is reached, then makes one telemetry request and looks at crashes again, so a new
 * crash needn't wait for all the telemetry. Records that the server names as accepted are
 * confirmed or deleted; the others are postponed with a result code and a time for the next try.
 * The lists of failed crashes and finished trips last for one pass, while `delivered` and
 * `nextPruneAt` outlive it.
 */
import {
  CrashRecordSchema,
  SAFETY_TRIP_UNKNOWN,
  type SafetyAck,
  type SafetyBatch,
  SafetyBatchSchema,
  SafetyResponseSchema,
} from "@tarvo/domain/delivery/safety";
import { z } from "zod";
import { backoffMs } from "../../../async/backoff";
import { fallBackTo, ignore } from "../../../async/ignore";
import { createSingleFlight } from "../../../async/single-flight";
import { type Database } from "../../../device/database";
import { DriverApiError, sameId } from "../../../services/platform/outcomes";
import { readRecord } from "../../../services/sql/stored-record";
import { type SharedDeps, type TrackingApi } from "../../base/contracts";
import {
  confirmCrash,
  confirmRevision,
  CRASH_RETRY_MAX_MS,
  crashKey,
  deleteTelemetry,
  nextCrash,
  nextRefusedRow,
  nextRevision,
  nextTripTelemetry,
  postponeCrash,
  postponeTelemetry,
  type QueuedCrash,
  readTelemetry,
  ROUTINE_RETRY_MAX_MS,
  SAFETY_INVALID_ROW,
  SAFETY_TRIP_UNKNOWN_RESULT,
  SAFETY_UNCONFIRMED,
  type TelemetryRow,
  UNPLACED_CRASH_RETRY_MS,
  UNPLACED_ROUTINE_RETRY_MS,
} from "../../base/safety-queue";
import { pruneSafety } from "../../base/safety-schema";
import { expireCrashes } from "../../base/safety-store";
import { type Authority } from "../authority";

const PRUNE_SPACING_MS = 3_600_000;
const CRASHES_PER_PASS = 50;
const TELEMETRY_REQUESTS_PER_PASS = 3;

/** The result of sending when nothing went wrong. Any other result is the code of the failure. */
const SENT = null;

/** Sends crashes and what else was found on drives, the most urgent first. */
export function createSafetyUpload({ clock, ageTime, getDb, scopedApi }: SharedDeps, authority: Authority) {
  let nextPruneAt = 0;
  /** What the server has confirmed, since that can't be noted on a full disk and would leave again with each pass. */
  const delivered = new Set<string>();

  async function prune(db: Database): Promise<void> {
    const now = ageTime();
    // Without a known age time nothing is pruned. `nextPruneAt` moves on only after the
    // transaction succeeds, so a failed pruning is tried again at the next pass.
    if (now === null || now < nextPruneAt) return;
    await db.exclusive((tx) => pruneSafety(tx, now));
    nextPruneAt = now + PRUNE_SPACING_MS;
  }

  /**
   * Sends a crash or its revision, which has arrived only if the server confirms its id and nothing else. Returns the
   * result.
   */
  async function deliver<Content>(
    id: string,
    content: Content,
    post: (content: Content) => Promise<SafetyAck>,
  ): Promise<number | null> {
    // The key is the whole content, not just the id: the same crash with another answer gives
    // another key and is sent again.
    const key = JSON.stringify(content);
    if (delivered.has(key)) return SENT;
    const { accepted, failure } = await answerTo(post(content));
    if (failure !== undefined) return failure;
    if (accepted.length !== 1 || !names(accepted, id)) return SAFETY_UNCONFIRMED;
    delivered.add(key);
    return SENT;
  }

  const send = createSingleFlight(async (subject: string) => {
    if (!(await authority.isStoredDriver(subject))) return;
    const db = await getDb();
    // A call for help must not wait until there is room to tidy up.
    await prune(db).catch(ignore);
    await createPass(db, subject, scopedApi(subject)).run();
  });

  function createPass(db: Database, subject: string, api: TrackingApi) {
    // Keeps a crash that failed out of the rest of this pass, even if its postponement couldn't be
    // written. Without it, the loop would take the same crash again at once.
    const failedCrashes: string[] = [];
    const doneTrips: string[] = [];
    let crashesTaken = 0;
    let probed = false;

    async function run(): Promise<void> {
      // Looks for crashes again at the end, since only this pass can send an answer that was given during it.
      while ((await sendNextCrash()) || (await sendNextTelemetry()) || (await sendNextCrash()));
    }

    async function sendNextCrash(): Promise<boolean> {
      if (crashesTaken >= CRASHES_PER_PASS) return false;
      const crash = await nextCrash(db, subject, clock.now(), failedCrashes);
      if (!crash) return false;
      crashesTaken += 1;
      // An alert leaves also when the phone has no room to note anything about it.
      if (crash.answer === null) await expireCrashes(db, subject, clock.now()).catch(ignore);
      const sending = crash.ack ? sendRevision(crash) : sendCrash(crash);
      // A database error counts as unconfirmed too. If the server had accepted the crash but
      // `confirmCrash` failed, `delivered` holds its key, so the next try skips the request and
      // only repeats the confirmation.
      const result = await sending.catch(fallBackTo(SAFETY_UNCONFIRMED));
      if (result === SENT) return true;
      failedCrashes.push(crashKey(crash));
      const retryAt = clock.now() + crashDelay(crash, result);
      await postponeCrash(db, crash, { result, retryAt }).catch(ignore);
      return true;
    }

    async function sendCrash({ id, trip, payload, answer }: QueuedCrash): Promise<number | null> {
      const stored = readRecord(z.looseObject({ clientId: z.literal(id).optional() }), payload);
      // The id and answer from the queue's own columns replace those in the payload. A crash that
      // nobody has answered leaves as "no_answer".
      const crash = CrashRecordSchema.safeParse({ ...stored, clientId: id, answer: answer ?? "no_answer" });
      // A record that can't be read or doesn't fit the schema is never posted; it is postponed
      // like any other failure.
      if (!stored || !crash.success || !isTripId(trip)) return SAFETY_INVALID_ROW;
      const batch: SafetyBatch = { tripId: trip, events: [], distances: [], crashes: [crash.data] };
      const result = await deliver(id, batch, api.postSafety);
      if (result === SENT) await confirmCrash(db, id, crash.data.recordedAt);
      return result;
    }

    async function sendRevision({ id, trip }: QueuedCrash): Promise<number | null> {
      const revision = await nextRevision(db, id);
      if (!revision) return SENT;
      const response = SafetyResponseSchema.safeParse({ ...revision, tripId: trip, clientId: id });
      if (!response.success) return SAFETY_INVALID_ROW;
      const result = await deliver(id, response.data, api.respondSafety);
      // Confirms the revision number that was sent, not merely the crash, since the driver may
      // have answered again during the request.
      if (result === SENT) await confirmRevision(db, id, revision.revision);
      return result;
    }

    async function sendNextTelemetry(): Promise<boolean> {
      // The probe uses up one of the three requests: after it, two trips can still be sent, and
      // without it three.
      if (doneTrips.length + Number(probed) >= TELEMETRY_REQUESTS_PER_PASS) return false;
      // A row that was refused before goes alone, so that the server's answer is about this row
      // and not about others in its batch.
      const refused = probed ? null : await nextRefusedRow(db, subject, clock.now());
      if (refused) {
        probed = true;
        await sendTelemetry(refused.trip, [refused], true);
        return true;
      }
      const rows = await nextTripTelemetry(db, subject, clock.now(), doneTrips);
      const trip = rows[0]?.trip;
      if (trip === undefined) return false;
      // Noted before sending, so a trip gets one ordinary request in a pass, whatever comes of it.
      doneTrips.push(trip);
      await sendTelemetry(trip, rows, false);
      return true;
    }

    async function sendTelemetry(tripId: string, rows: TelemetryRow[], isProbe: boolean): Promise<void> {
      const batch: SafetyBatch = { tripId, crashes: [], events: [], distances: [] };
      const sent = new Set<string>();
      // With an invalid trip id no row is sent, and all of them are postponed below as invalid.
      for (const row of isTripId(tripId) ? rows : []) {
        const telemetry = readTelemetry(row);
        if (!telemetry) continue;
        sent.add(row.id);
        if (telemetry.kind === "events") batch.events.push(telemetry.record);
        else batch.distances.push(telemetry.record);
      }
      // If no row could be read there is no request, but the rows still go through the
      // postponement below.
      const answer = sent.size > 0 ? await answerTo(api.postSafety(batch)) : { accepted: [] };
      const isAccepted = ({ id }: TelemetryRow) => sent.has(id) && names(answer.accepted, id);

      // Deletions and postponements are committed together. The request is over by then, so the
      // network doesn't hold the transaction open.
      await db.exclusive(async (tx) => {
        await deleteTelemetry(
          tx,
          rows.filter(isAccepted).map(({ id }) => id),
        );
        for (const row of rows) {
          if (isAccepted(row)) continue;
          // Three cases: a row that was left out is invalid, one in a failed request gets that
          // failure's code, and one that the server passed over in a good answer is unconfirmed.
          const result = sent.has(row.id) ? (answer.failure ?? SAFETY_UNCONFIRMED) : SAFETY_INVALID_ROW;
          const retryAt = clock.now() + telemetryDelay(row, result, isProbe);
          await postponeTelemetry(tx, row, { result, retryAt });
        }
      });
    }

    return { run };
  }

  return send;
}

const isTripId = (trip: string) => SafetyBatchSchema.shape.tripId.safeParse(trip).success;
const names = (accepted: readonly string[], id: string) => accepted.some((one) => sameId(one, id));

/**
 * Turns a rejected request into an answer that accepts nothing, so callers can handle both in one
 * way.
 */
async function answerTo(request: Promise<SafetyAck>): Promise<SafetyAck & { failure?: number }> {
  return request.catch((error: unknown) => ({ accepted: [], failure: safetyFailureCode(error) }));
}

/** How a failed request is noted with the records that it carried. */
function safetyFailureCode(error: unknown): number {
  if (!(error instanceof DriverApiError)) return SAFETY_UNCONFIRMED;
  const { status, code } = error;
  // A `DriverApiError` without a status is noted as 0. That is why callers compare with undefined
  // or null and don't test whether the code is truthy.
  if (status === null) return 0;
  if (status === 404 && code === SAFETY_TRIP_UNKNOWN) return SAFETY_TRIP_UNKNOWN_RESULT;
  return status >= 400 && status <= 599 ? status : SAFETY_UNCONFIRMED;
}

function crashDelay({ attempts, last_result: previous }: QueuedCrash, result: number): number {
  const isRefusal = (code: number | null) => code === 400 || code === 422;
  // One refusal isn't enough: a first 400 gets the normal backoff, and a 422 right after it gets
  // the fixed delay. An unknown trip gets the fixed delay at once.
  const isStuck = result === SAFETY_TRIP_UNKNOWN_RESULT || (isRefusal(result) && isRefusal(previous));
  return isStuck ? UNPLACED_CRASH_RETRY_MS : backoffMs(attempts + 1, 2_000, CRASH_RETRY_MAX_MS);
}

function telemetryDelay({ attempts }: TelemetryRow, result: number, isProbe: boolean): number {
  // A refusal counts against a row only if it was sent alone; a 413 for a full batch may be due to
  // its size, so its rows get the normal backoff.
  const isStuck = result === SAFETY_TRIP_UNKNOWN_RESULT || (isProbe && [400, 413, 422].includes(result));
  return isStuck ? UNPLACED_ROUTINE_RETRY_MS : backoffMs(attempts + 1, 5_000, ROUTINE_RETRY_MAX_MS);
}
