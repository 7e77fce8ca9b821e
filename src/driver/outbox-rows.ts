import { TripEventSchema } from "@tarvo/domain/delivery/events";
import { EVENT_KIND, type SyncOp } from "../services/sql/outbox";
import { readQueuedPhoto } from "./photos";
import { type DriverEventOp, type DriverOp, type DriverPhotoOp } from "./types";

export const PHOTO_KIND = "driver.photo";

/** The payload of a row, of which any part may be damaged. */
interface Payload {
  subject?: unknown;
  holdUntil?: unknown;
  event?: unknown;
  photo?: unknown;
}

export function payloadOf({ payload }: SyncOp): Payload {
  return typeof payload === "object" && payload !== null ? payload : {};
}

/** A text of the photo in a row, also when the photo as a whole can't be read. */
export function photoText(row: SyncOp, field: "clientId" | "uri"): string | null {
  const photo = payloadOf(row).photo as Record<string, unknown> | null | undefined;
  const text = photo?.[field];
  return typeof text === "string" ? text : null;
}

export const isStep = ({ kind }: SyncOp) => kind === EVENT_KIND;

export function stepsFirst(rows: SyncOp[]): SyncOp[] {
  return [...rows.filter(isStep), ...rows.filter((row) => !isStep(row))];
}

/**
 * Reads rows one by one; null for a row that can't be read. An unchanged row gives the same object, so that screens
 * need not look at it again, and its payload is checked only once, since a signature takes long.
 */
export function createRowReader(holdOf: (row: SyncOp) => number | null) {
  let known = new Map<string, DriverOp | null>();

  function read(row: SyncOp): DriverOp | null {
    const last = known.get(row.id);
    if (last === null) return null;
    const { id, createdAt, attempts, lastError, nextAttemptAt, status } = row;
    const state = { id, createdAt, attempts, lastError, nextAttemptAt, status, holdUntil: holdOf(row) };
    if (last && isSameState(last, state)) return last;
    const content = last ?? readContent(row);
    const op = content && { ...content, ...state };
    known.set(id, op);
    return op;
  }

  return {
    read,
    readAll: (rows: readonly SyncOp[]) => rows.map(read).filter((op) => op !== null),
    /** Forgets what was read of all other rows. */
    keepOnly: (rows: readonly SyncOp[]) => {
      const ids = new Set(rows.map(({ id }) => id));
      known = new Map([...known].filter(([id]) => ids.has(id)));
    },
  };
}

type RowState = Omit<DriverEventOp, "kind" | "event">;
type Content = Pick<DriverEventOp, "kind" | "event"> | Pick<DriverPhotoOp, "kind" | "photo">;

function isSameState(one: RowState, other: RowState): boolean {
  return (Object.keys(other) as (keyof RowState)[]).every((field) => one[field] === other[field]);
}

function readContent(row: SyncOp): Content | null {
  const payload = payloadOf(row);
  if (row.kind === EVENT_KIND) {
    const event = TripEventSchema.safeParse(payload.event);
    return event.success ? { kind: "event", event: event.data } : null;
  }
  const photo = readQueuedPhoto(payload.photo);
  return photo && { kind: "photo", photo };
}
