import { type TripEventInput } from "@tarvo/domain/delivery/events";
import { type Clock } from "../async/clock";
import { fallBackTo } from "../async/ignore";
import {
  deleteStopDrafts,
  draftFromHeld,
  draftTimes,
  type DraftKind,
  readDraft,
  type StopDraft,
  writeDraft,
} from "./drafts";
import { type DriverQueue, type DriverStorage, type EnqueueRequest, type UndoneStop } from "./queue";
import { dateDeparture, type RecordTime } from "./steps";

export interface OperationsOptions {
  subject: string;
  now: Clock["now"];
  recordTime: RecordTime;
  /** The server's time; null while it isn't known. */
  serverNow: () => number | null;
  /** Null until the phone's database is open. */
  opened: () => { storage: DriverStorage; queue: DriverQueue } | null;
  /** Stores the trips on show if a full disk has prevented that before. */
  cacheDays: () => Promise<void>;
  /** Called with steps that have just been stored together. */
  recorded: (steps: readonly TripEventInput[]) => void;
  /** Brings the snapshot up to date with the outbox. */
  reloadOutbox: () => Promise<void>;
  /** Starts sending, without waiting for it. */
  send: (options: { force: boolean }) => void;
}

/** What the driver does on the screens: each is stored on the phone before it returns, then sent. */
export function createOperations(options: OperationsOptions) {
  const { subject, now, recordTime, serverNow, opened, cacheDays, recorded, reloadOutbox, send } = options;

  const times = () => draftTimes(now(), serverNow());

  function open(): { storage: DriverStorage; queue: DriverQueue } {
    const found = opened();
    if (!found) throw new Error("The phone database is not open");
    return found;
  }

  async function reopenDraft({ held, events, photos }: UndoneStop): Promise<void> {
    const [draft] = events.map((event) => draftFromHeld(event, photos)).filter((found) => found !== null);
    if (!draft) throw new Error("Nothing to reopen");
    const { tripId, stopId } = held;
    const { updatedAt } = times();
    await writeDraft(open().storage.kv, subject, { ...draft, tripId, stopId, updatedAt });
  }

  async function changeRefused(change: (queue: DriverQueue) => Promise<unknown>): Promise<void> {
    await change(open().queue);
    await reloadOutbox();
    send({ force: true });
  }

  return {
    /** Stores all photos and steps of the request, or fails and stores none. */
    async enqueue(request: EnqueueRequest): Promise<void> {
      const { queue } = open();
      // The trips on show are stored first, since after a restart the step might not fit an older copy of them, and
      // the stop would look undone.
      await cacheDays();
      const events = await Promise.all(
        request.events.map(async (step) => ({ ...step, body: await dateDeparture(step.body, recordTime) })),
      );
      await queue.add({ ...request, events });
      recorded(request.events.map(({ body }) => body));
      await reloadOutbox();
      send({ force: false });
    },

    /** Takes the closing of a stop back and opens its form again; null when it is too late for that. */
    async undo(stopId: string): Promise<{ tripId: string; kind: DraftKind } | null> {
      const { queue } = open();
      const undone = await queue.undo(stopId, reopenDraft).catch(fallBackTo(null));
      await reloadOutbox();
      return undone && { tripId: undone.held.tripId, kind: undone.held.kind };
    },

    retry: (id: string) => changeRefused((queue) => queue.retry(id)),
    discard: (id: string) => changeRefused((queue) => queue.discard(id)),

    /** The half-filled forms of stops that the driver has begun to close. */
    drafts: {
      read: async (stopId: string, kind: DraftKind) =>
        readDraft(open().storage.kv, subject, stopId, kind, times().ageTime),
      write: async (draft: StopDraft) =>
        writeDraft(open().storage.kv, subject, { ...draft, updatedAt: times().updatedAt }),
      clear: async (stopId: string) => deleteStopDrafts(open().storage.sql, subject, stopId),
    },
  };
}
