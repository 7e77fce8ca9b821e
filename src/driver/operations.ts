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
import { type DayFetching, type DriverTracking } from "./fetch-days";
import { followShift } from "./follow-shift";
import { type DriverQueue, type DriverStorage, type EnqueueRequest, type UndoneStop } from "./queue";
import { type Schedule } from "./schedule";
import { type ServerClock } from "./server-clock";
import { type SnapshotStore } from "./snapshot";
import { dateDeparture, type RecordTime } from "./steps";

export interface OperationsOptions {
  subject: string;
  clock: Pick<Clock, "now">;
  recordTime: RecordTime;
  serverClock: Pick<ServerClock, "known">;
  storage: DriverStorage;
  queue: DriverQueue;
  snapshot: Pick<SnapshotStore, "isOpen">;
  days: Pick<DayFetching, "cacheDays">;
  schedule: Pick<Schedule, "sendStored">;
  tracking: DriverTracking;
  /** Brings the snapshot up to date with the outbox. */
  reloadOutbox: () => Promise<void>;
}

/** What the driver does on the screens: each is stored on the phone before it returns, then sent. */
export function createOperations(options: OperationsOptions) {
  const { subject, clock, recordTime, serverClock, snapshot, days, schedule, tracking, reloadOutbox } =
    options;

  const times = () => draftTimes(clock.now(), serverClock.known());

  /** The driver can do nothing before the screens show what is stored. */
  function opened(): Pick<OperationsOptions, "storage" | "queue"> {
    if (!snapshot.isOpen()) throw new Error("The phone database is not open");
    return options;
  }

  async function reopenDraft({ held, events, photos }: UndoneStop): Promise<void> {
    const [draft] = events.map((event) => draftFromHeld(event, photos)).filter((found) => found !== null);
    if (!draft) throw new Error("Nothing to reopen");
    const { tripId, stopId } = held;
    const { updatedAt } = times();
    await writeDraft(opened().storage.kv, subject, { ...draft, tripId, stopId, updatedAt });
  }

  async function changeRefused(change: (queue: DriverQueue) => Promise<unknown>): Promise<void> {
    await change(opened().queue);
    await reloadOutbox();
    schedule.sendStored({ force: true });
  }

  return {
    /** Stores all photos and steps of the request, or fails and stores none. */
    async enqueue(request: EnqueueRequest): Promise<void> {
      const { queue } = opened();
      // The trips on show are stored first, since after a restart the step might not fit an older copy of them, and
      // the stop would look undone.
      await days.cacheDays();
      const events = await Promise.all(
        request.events.map(async (step) => ({ ...step, body: await dateDeparture(step.body, recordTime) })),
      );
      await queue.add({ ...request, events });
      const steps = request.events.map(({ body }) => body);
      void followShift(subject, steps, tracking);
      await reloadOutbox();
      schedule.sendStored({ force: false });
    },

    /** Takes the closing of a stop back and opens its form again; null when it is too late for that. */
    async undo(stopId: string): Promise<{ tripId: string; kind: DraftKind } | null> {
      const { queue } = opened();
      const undone = await queue.undo(stopId, reopenDraft).catch(fallBackTo(null));
      await reloadOutbox();
      return undone && { tripId: undone.held.tripId, kind: undone.held.kind };
    },

    retry: (id: string) => changeRefused((queue) => queue.retry(id)),
    discard: (id: string) => changeRefused((queue) => queue.discard(id)),

    /** The half-filled forms of stops that the driver has begun to close. */
    drafts: {
      read: async (stopId: string, kind: DraftKind) =>
        readDraft(opened().storage.kv, subject, stopId, kind, times().ageTime),
      write: async (draft: StopDraft) =>
        writeDraft(opened().storage.kv, subject, { ...draft, updatedAt: times().updatedAt }),
      clear: async (stopId: string) => deleteStopDrafts(opened().storage.sql, subject, stopId),
    },
  };
}
