import { type TripEvent, type TripEventInput, TripEventSchema } from "@tarvo/domain/delivery/events";
import { type Clock } from "../async/clock";
import { ignore } from "../async/ignore";
import { type Database, type Statements } from "../device/database";
import { type DriverApi } from "../services/platform/driver-api";
import { type EventAnswer, notApplied, rejectionText, toSendError } from "../services/platform/outcomes";
import { createSqliteKv, driverKey, type KvStore, prefixedKv } from "../services/sql/key-value";
import {
  createSqliteOutbox,
  DRIVER_OUTBOX_TABLE,
  EVENT_KIND,
  type OutboxStore,
  type SyncOp,
} from "../services/sql/outbox";
import { createSyncQueue, LAST_SYNC_KEY, SyncSendError } from "../services/sql/sync-queue";
import { createRowReader, isStep, payloadOf, PHOTO_KIND, photoText, stepsFirst } from "./outbox-rows";
import { type PhotoFiles } from "./photo-files";
import { type PhotoRests } from "./photo-rests";
import { type QueuedPhoto } from "./photos";
import { sendPhoto } from "./send-photo";
import { type QueuedStep } from "./steps";
import { type DriverEventOp, type DriverOp, type DriverPhotoOp } from "./types";
import { type HeldStop, heldStops, liveHold, UNDO_MARGIN_MS } from "./undo";

const RETRY_BASE_MS = 5_000;
const RETRY_MAX_MS = 300_000;

export interface DriverStorage {
  sql: Statements;
  store: OutboxStore;
  kv: KvStore;
}

/** The first statement opens the database. If that fails, the next one tries again. */
export function driverStorage(getDb: () => Promise<Database>): DriverStorage {
  const sql: Statements = {
    run: async (...statement) => (await getDb()).run(...statement),
    first: async (...statement) => (await getDb()).first(...statement),
    all: async (...statement) => (await getDb()).all(...statement),
  };
  return { sql, store: createSqliteOutbox(sql, DRIVER_OUTBOX_TABLE), kv: createSqliteKv(sql) };
}

export interface DriverQueueOptions extends DriverStorage {
  subject: string;
  api: Pick<DriverApi, "postEvent" | "photoUploadUrl" | "photoComplete">;
  apiBaseUrl: string;
  files: Pick<PhotoFiles, "size" | "upload" | "remove">;
  photoRests: PhotoRests;
  /** Who is signed in on this phone, by its tokens; null also when this queue is to send no more. */
  currentIdentity: () => Promise<string | null>;
  isOnline: () => Promise<boolean>;
  newId: () => string;
  now: Clock["now"];
  /**
   * Called before the event leaves the outbox. Its failure changes nothing. "unseen" tells that no page is left to show
   * the answer: the event stays, so that the driver's next queue hears the answer again.
   */
  onEventSent?: (event: TripEvent, answer: EventAnswer) => Promise<void | "unseen">;
}

/** Steps and photos that belong together. Until their holds end they can be taken back and aren't sent. */
export interface EnqueueRequest {
  photos?: readonly { photo: QueuedPhoto; holdUntil: number | null }[];
  events: readonly QueuedStep[];
}

/** The outbox at one moment. */
export interface OutboxViews {
  pending: DriverOp[];
  rejected: DriverOp[];
  /** Rows of this driver that are in neither list, because they can't be read any more. */
  unreadable: number;
  /** Rows of other drivers. */
  others: number;
}

export interface UndoneStop {
  held: HeldStop;
  events: TripEvent[];
  photos: QueuedPhoto[];
}

export type DriverQueue = ReturnType<typeof createDriverQueue>;

/**
 * One driver's steps and photos on their way to the server. Steps keep their order; photos, which may take minutes,
 * are sent apart from them. Nothing is ever given up: what the server refuses is parked until the driver retries or
 * discards it.
 */
export function createDriverQueue(options: DriverQueueOptions) {
  const { sql, store, subject, api, apiBaseUrl, files, photoRests, currentIdentity, now, onEventSent } =
    options;
  const kv = prefixedKv(options.kv, driverKey(subject, ""));
  /** Rows that may leave before their hold ends. */
  const released = new Set<string>();

  const isOwn = (row: SyncOp) => payloadOf(row).subject === subject;
  const isOthers = (row: SyncOp) => row.kind.startsWith("driver.") && !isOwn(row);
  const holdOf = (row: SyncOp) => {
    const { holdUntil } = payloadOf(row);
    return released.has(row.id) || typeof holdUntil !== "number" ? null : liveHold(holdUntil, now());
  };
  const { read, readAll, keepOnly } = createRowReader(holdOf);

  const listPending = async () => stepsFirst((await store.listPending()).filter(isOwn));
  const listRejected = async () => (await store.listRejected()).filter(isOwn);
  const findRejected = async (id: string) => (await listRejected()).find((row) => row.id === id);
  const pending = async () => readAll(await listPending());

  async function send(row: SyncOp): Promise<void> {
    if ((await currentIdentity()) !== subject || !isOwn(row)) {
      throw new SyncSendError("hold", "Queued by another session");
    }
    const op = read(row);
    if (!op) {
      throw new SyncSendError("rejected", rejectionText("unreadable", "The saved step cannot be read"));
    }
    // The hold ends before anything is sent, so that nobody takes back what the server may have, also after a lost
    // answer and a restart.
    const { holdUntil } = payloadOf(row);
    if (typeof holdUntil === "number") await endHold(sql, holdUntil).catch(ignore);
    if (op.kind === "photo") return sendOrRest(op);
    const answer = await api.postEvent(op.event).catch((error: unknown) => {
      throw toSendError(error);
    });
    const seen = await onEventSent?.(op.event, answer).catch(ignore);
    if (seen === "unseen") throw new SyncSendError("hold", "Nobody has seen the answer");
    const reason = notApplied(op.event, answer);
    if (reason !== null) throw new SyncSendError("rejected", rejectionText("not_applied", reason));
  }

  async function sendOrRest({ id, photo }: DriverPhotoOp): Promise<void> {
    const upload: PhotoFiles["upload"] = async (...file) => {
      const status = await files.upload(...file);
      photoRests.begin(id);
      return status;
    };
    await sendPhoto(photo, api, { ...files, upload }, { apiBaseUrl });
    photoRests.end(id);
    photoRests.endAll();
  }

  const only = (isWanted: (row: SyncOp) => boolean): OutboxStore => {
    const wanted = async () => (await listPending()).filter(isWanted);
    return {
      ...store,
      listPending: wanted,
      listRejected,
      pendingCount: async () => (await wanted()).length,
    };
  };
  const rules = {
    kv,
    isOnline: options.isOnline,
    newId: options.newId,
    now,
    baseDelayMs: RETRY_BASE_MS,
    maxDelayMs: RETRY_MAX_MS,
    maxAttempts: Infinity,
    notBefore: (row: SyncOp) => holdOf(row) ?? photoRests.endOf(row.id),
  };
  const stepQueue = createSyncQueue({
    ...rules,
    store: only(isStep),
    send,
    lane: () => "steps",
    defer: (row, rejected) => {
      const op = read(row);
      return op !== null && waitsForRefused(op, readAll(rejected));
    },
  });
  const photoQueue = createSyncQueue({ ...rules, store: only((row) => !isStep(row)), send });

  function restore(ids: readonly string[]): void {
    stepQueue.restore(ids);
    photoQueue.restore(ids);
  }

  /** Keeps what belongs to one closing from leaving; false when any of it may have left. */
  function withdraw(ids: readonly string[]): boolean {
    if (stepQueue.withdraw(ids) && photoQueue.withdraw(ids)) return true;
    restore(ids);
    return false;
  }

  /** Stores all photos and steps of the request or none; an invalid event throws. */
  async function add({ photos = [], events }: EnqueueRequest): Promise<SyncOp[]> {
    const steps = events.map(({ body, holdUntil }) => ({ event: TripEventSchema.parse(body), holdUntil }));
    return stepQueue.enqueueAll([
      ...photos.map((entry) => ({ kind: PHOTO_KIND, payload: { subject, ...entry } })),
      ...steps.map((entry) => ({ kind: EVENT_KIND, payload: { subject, ...entry } })),
    ]);
  }

  return {
    flushSteps: stepQueue.flush,
    flushPhotos: photoQueue.flush,
    pending,
    rejected: async () => readAll(await listRejected()),
    add,
    addEvent: async (body: TripEventInput, holdUntil: number | null = null) =>
      (await add({ events: [{ body, holdUntil }] }))[0]!,
    addPhoto: async (photo: QueuedPhoto, holdUntil: number | null = null) =>
      (await add({ photos: [{ photo, holdUntil }], events: [] }))[0]!,

    async views(): Promise<OutboxViews> {
      const rows = await store.listKept();
      const own = rows.filter(isOwn);
      keepOnly(own);
      const ops = readAll(stepsFirst(own));
      return {
        pending: ops.filter(({ status }) => status === "pending"),
        rejected: readAll(own).filter(({ status }) => status === "rejected"),
        unreadable: own.length - ops.length,
        others: rows.filter(isOthers).length,
      };
    },

    /** When something was last sent. */
    lastSyncAt: () => kv.get(LAST_SYNC_KEY),

    /** Makes a refused row new again; false when this driver has no such row. */
    async retry(id: string): Promise<boolean> {
      const row = await findRejected(id);
      if (!row) return false;
      photoRests.end(id);
      await store.requeue(id);
      return true;
    },

    /** Gives up a refused row, and deletes the file if the row is a photo's. */
    async discard(id: string): Promise<boolean> {
      const row = await findRejected(id);
      if (!row) return false;
      await store.remove(id);
      const uri = photoText(row, "uri");
      if (uri !== null) await files.remove(uri).catch(ignore);
      return true;
    },

    /** For callers outside, as `others` is. */
    held: async (at = now()): Promise<HeldStop[]> => heldStops(await pending(), at),

    /**
     * Takes the closing of a stop back while it is held and nothing of it has been tried; null when it is too
     * late. `reopen` runs before the rows go: when it fails they stay and will be sent.
     */
    async undo(
      stopId: string,
      reopen?: (undone: UndoneStop) => Promise<unknown>,
    ): Promise<UndoneStop | null> {
      const ops = await pending();
      const held = heldStops(ops, now() + UNDO_MARGIN_MS).find((stop) => stop.stopId === stopId);
      if (!held || ops.some((op) => isFinish(op) && op.event.tripId === held.tripId)) return null;
      const taken = ops.filter(({ id }) => held.opIds.includes(id));
      if (taken.some(({ attempts }) => attempts > 0) || !withdraw(held.opIds)) return null;
      const undone: UndoneStop = {
        held,
        events: taken.flatMap((op) => (op.kind === "event" ? [op.event] : [])),
        photos: taken.flatMap((op) => (op.kind === "photo" ? [op.photo] : [])),
      };
      try {
        await reopen?.(undone);
        await store.removeMany(held.opIds);
        return undone;
      } catch (error) {
        restore(held.opIds);
        throw error;
      }
    },

    /** Lets everything that is held leave with the next pass, and returns how much that is. */
    async releaseHolds(): Promise<number> {
      const held = (await listPending()).filter((row) => holdOf(row) !== null);
      for (const { id } of held) released.add(id);
      return held.length;
    },

    others: async () => (await store.listKept()).filter(isOthers).length,
  };
}

/** Photos that still wait or were refused, of any driver: their files must stay. */
export async function queuedPhotoIds(store: Pick<OutboxStore, "listKept">): Promise<string[]> {
  const ids = (await store.listKept()).map((row) => photoText(row, "clientId"));
  return ids.filter((id) => id !== null);
}

export function nextHoldEnd(ops: readonly DriverOp[], now: number): number | null {
  const ends = ops.map(({ holdUntil }) => liveHold(holdUntil, now)).filter((end) => end !== null);
  return ends.length > 0 ? Math.min(...ends) : null;
}

/** The end of a trip is not sent while a refused step of that trip is still on the phone. */
export function waitsForRefused(op: DriverOp, rejected: readonly DriverOp[]): boolean {
  const isOfTrip = (other: DriverOp, tripId: string) =>
    other.kind === "event" && other.event.tripId === tripId;
  return isFinish(op) && rejected.some((other) => isOfTrip(other, op.event.tripId));
}

function isFinish(op: DriverOp): op is DriverEventOp {
  return op.kind === "event" && op.event.type === "trip.completed";
}

/** Ends the hold of all that was saved together, which is known by the moment until which it is held. */
async function endHold(sql: Statements, holdUntil: number): Promise<void> {
  await sql.run(
    `UPDATE ${DRIVER_OUTBOX_TABLE} SET payload = json_set(payload, '$.holdUntil', NULL)
     WHERE CASE WHEN json_valid(payload) THEN json_extract(payload, '$.holdUntil') END = ?`,
    [holdUntil],
  );
}
