import { type TripEvent } from "@tarvo/domain/delivery/events";
import { SignatureStrokesSchema } from "@tarvo/domain/delivery/signature";
import { type TripDetail } from "@tarvo/domain/delivery/trips";
import { z } from "zod";
import { type Statements } from "../device/database";
import { driverKey, type KvStore } from "../services/sql/key-value";
import { readRecord } from "../services/sql/stored-record";
import { FailFormSchema } from "./failure";
import { DeliverFormSchema, OTHER_RECEIVER } from "./handover";
import { type QueuedPhoto, type Shot } from "./photos";
import { isOpenStop } from "./trips";

/** A draft is no longer read this long after its last change. */
const DRAFT_TTL_MS = 24 * 3_600_000;
/** A draft this young stays even when its stop looks closed. */
const DRAFT_FRESH_MS = 60_000;
/** Typed text is stored this long after the last keystroke. */
export const DRAFT_TEXT_DELAY_MS = 400;

const ShotSchema = z.object({
  clientId: z.string(),
  uri: z.string(),
  bytes: z.number(),
  capturedAt: z.string().nullable().catch(null),
});

const draftOf = <Kind extends string, Form extends z.ZodType>(kind: Kind, form: Form) =>
  z.object({
    kind: z.literal(kind),
    tripId: z.string(),
    stopId: z.string(),
    /**
     * When the draft was last changed, by the phone's clock or the server's, whichever was ahead; empty if the server's
     * time was not known.
     */
    updatedAt: z.string(),
    form,
    shots: z.array(ShotSchema),
    strokes: SignatureStrokesSchema.nullable().default(null),
  });

const StopDraftSchema = z.discriminatedUnion("kind", [
  draftOf("deliver", DeliverFormSchema),
  draftOf("fail", FailFormSchema),
]);

/** The form of a stop that is being closed, as far as the driver has come. */
export type StopDraft = z.infer<typeof StopDraftSchema>;
export type DraftKind = StopDraft["kind"];

export function draftKey(subject: string, stopId: string, kind: DraftKind): string {
  return driverKey(subject, `draft:${stopId}:${kind}`);
}

export function parseDraft(text: string | null): StopDraft | null {
  return readRecord(StopDraftSchema, text);
}

export async function readDraft(
  kv: Pick<KvStore, "get">,
  subject: string,
  stopId: string,
  kind: DraftKind,
  now: number,
): Promise<StopDraft | null> {
  const draft = parseDraft(await kv.get(draftKey(subject, stopId, kind)));
  return draft && !expiredDraft(draft, now) ? draft : null;
}

export async function writeDraft(kv: Pick<KvStore, "set">, subject: string, draft: StopDraft): Promise<void> {
  await kv.set(draftKey(subject, draft.stopId, draft.kind), JSON.stringify(draft));
}

export async function deleteStopDrafts(db: Statements, subject: string, stopId: string): Promise<void> {
  await db.run("DELETE FROM kv WHERE key IN (?, ?)", [
    draftKey(subject, stopId, "deliver"),
    draftKey(subject, stopId, "fail"),
  ]);
}

interface DraftTimes {
  /** The date of a draft that is stored now. */
  updatedAt: string;
  /** The time by which the age of stored drafts is reckoned. */
  ageTime: number;
}

/**
 * The times for dating and judging drafts. The phone's clock may be wrong, or just have been set right, so in doubt a
 * draft counts as young: its photos are deleted with it.
 */
export function draftTimes(phoneNow: number, serverNow: number | null): DraftTimes {
  if (serverNow === null) return { updatedAt: "", ageTime: -Infinity };
  return {
    updatedAt: new Date(Math.max(phoneNow, serverNow)).toISOString(),
    ageTime: Math.min(phoneNow, serverNow),
  };
}

export function expiredDraft({ updatedAt }: Pick<StopDraft, "updatedAt">, now: number): boolean {
  return updatedAt !== "" && !(ageOf(updatedAt, now) <= DRAFT_TTL_MS);
}

/** What is known of the driver's trips. A stop of these trips that isn't open any more needs no draft. */
export interface DraftScope {
  tripIds: ReadonlySet<string>;
  openStopIds: ReadonlySet<string>;
}

/**
 * `trips` must have been loaded since the app started, since a cached day may be outdated, and must include the waiting
 * steps.
 */
export function draftScopeOf(trips: readonly TripDetail[]): DraftScope {
  const openStops = trips.flatMap((trip) => trip.stops.filter(isOpenStop));
  return {
    tripIds: new Set(trips.map(({ id }) => id)),
    openStopIds: new Set(openStops.map(({ id }) => id)),
  };
}

export function staleDraft(draft: StopDraft, scope: DraftScope, now: number): boolean {
  return (
    expiredDraft(draft, now) || (scope.tripIds.has(draft.tripId) && !scope.openStopIds.has(draft.stopId))
  );
}

/** Deletes the drafts that nobody will open again, of any driver, and returns their photos. */
export async function pruneDrafts(
  db: Statements,
  subject: string,
  scope: DraftScope,
  { updatedAt, ageTime }: DraftTimes,
): Promise<Shot[]> {
  const ownPrefix = driverKey(subject, "draft:");
  const isKept = (key: string, draft: StopDraft) =>
    key.startsWith(ownPrefix)
      ? ageOf(draft.updatedAt, ageTime) < DRAFT_FRESH_MS || !staleDraft(draft, scope, ageTime)
      : !expiredDraft(draft, ageTime);

  const shots: Shot[] = [];
  for (const { key, value } of await storedDrafts(db)) {
    const draft = parseDraft(value);
    // A date in the future comes from a clock that has been set right since, so it is as good as none. This holds for
    // the signed-in driver's drafts alone, since for others it may be the present time that is wrong.
    const isFromFuture = key.startsWith(ownPrefix) && draft !== null && draft.updatedAt > updatedAt;
    const isUndated = draft?.updatedAt === "" || isFromFuture;
    if (isUndated) {
      const dated = JSON.stringify({ ...draft, updatedAt });
      await db.run("UPDATE kv SET value = ? WHERE key = ? AND value IS ?", [dated, key, value]);
    }
    if (isUndated || (draft && isKept(key, draft))) continue;
    // Deletes the draft only as it was read, since the driver may have gone on writing.
    const { changes } = await db.run("DELETE FROM kv WHERE key = ? AND value IS ?", [key, value]);
    if (changes > 0) shots.push(...(draft?.shots ?? salvagedShots(value)));
  }
  return shots;
}

/** Ids of the photos that belong to a draft of any driver. */
export async function draftPhotoIds(db: Statements): Promise<Set<string>> {
  const drafts = (await storedDrafts(db)).map(({ value }) => parseDraft(value));
  return new Set(drafts.flatMap((draft) => draft?.shots.map(({ clientId }) => clientId) ?? []));
}

type Reopened<Draft> = Draft extends unknown ? Omit<Draft, "tripId" | "stopId" | "updatedAt"> : never;

/** The form as it was before the driver closed the stop; null for a step that closes none. */
export function draftFromHeld(event: TripEvent, photos: readonly QueuedPhoto[]): Reopened<StopDraft> | null {
  const lateReason = "lateReason" in event && event.lateReason ? { lateReason: event.lateReason } : {};
  if (event.type === "stop.failed") {
    const form = { reason: event.reason, note: event.note ?? "", ...lateReason };
    return { kind: "fail", form, shots: photos.map(shotOf), strokes: null };
  }
  if (event.type !== "stop.delivered") return null;
  const chosen = event.receiverContactId;
  return {
    kind: "deliver",
    form: {
      who: chosen ?? OTHER_RECEIVER,
      otherName: chosen ? "" : event.receiverName,
      otherRole: event.receiverRole ?? "receiver",
      saveOther: chosen ? true : event.saveReceiver,
      noPhoto: event.noPhotoReason ?? "",
      noSignature: event.noSignatureReason ?? "",
      partial: event.partial,
      notes: event.notes ?? "",
      ...lateReason,
    },
    shots: photos.filter(({ clientId }) => event.photoClientIds.includes(clientId)).map(shotOf),
    strokes: event.signature,
  };
}

function shotOf({ clientId, uri, bytes, capturedAt }: QueuedPhoto): Shot {
  return { clientId, uri, bytes, capturedAt };
}

function storedDrafts(db: Statements): Promise<{ key: string; value: string | null }[]> {
  return db.all("SELECT key, value FROM kv WHERE key LIKE 'driver:%:draft:%'");
}

const SalvagedSchema = z.object({
  shots: z.array(
    ShotSchema.extend({ bytes: z.number().catch(0) })
      .nullable()
      .catch(null),
  ),
});

/** The photos that can still be read of a damaged draft. */
function salvagedShots(text: string | null): Shot[] {
  return readRecord(SalvagedSchema, text)?.shots.filter((shot) => shot !== null) ?? [];
}

/** Milliseconds since a stored time; NaN when it is none. */
function ageOf(time: string, now: number): number {
  return now - Date.parse(time);
}
