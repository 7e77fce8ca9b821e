import { type Chain, createChain } from "../async/chain";
import { type Clock } from "../async/clock";
import { fallBackTo, ignore } from "../async/ignore";
import { REQUEST_TIMEOUT_MS } from "../services/platform/driver-request";
import { type FlushResult } from "../services/sql/sync-queue";
import { type DriverQueue } from "./queue";
import { type SnapshotStore } from "./snapshot";
import { type DriverOp } from "./types";

const TRIES_BESIDE_PHOTO = 4;

/** What a driver's runtimes share, since a stopped one may still be sending its last row. */
export interface DriverTurns {
  /** For sending steps and loading trips, one at a time, so that no answer overtakes another. */
  inOrder: Chain;
  /** For photos. A turn of `inOrder` must never wait for one of these, because each upload waits for a turn there. */
  photosInOrder: Chain;
  /** Whether a photo is on its way, which on a weak network leaves no room for anything else. */
  isUploading: boolean;
}

export function createDriverTurns(): DriverTurns {
  return { inOrder: createChain(), photosInOrder: createChain(), isUploading: false };
}

export interface SendingOptions {
  turns: DriverTurns;
  clock: Clock;
  snapshot: SnapshotStore;
  /** Null until the phone's database is open. */
  queue: () => Pick<DriverQueue, "flushSteps" | "flushPhotos"> | null;
  /** Brings the snapshot up to date with the outbox and the network. */
  updateSnapshot: () => Promise<void>;
  /** Loads the trips again if that has failed or steps have changed them. */
  loadDueTrips: () => Promise<void>;
  isOver: () => boolean;
}

/**
 * Sends the outbox: steps in the turns of whoever asks for it, photos in a line of their own, because an upload takes
 * minutes on a weak network and no step may wait for it.
 */
export function createSending(options: SendingOptions) {
  const { turns, clock, snapshot, queue, updateSnapshot, loadDueTrips, isOver } = options;
  /** Kept apart, since a good pass of photos says nothing of steps that have failed, nor the other way round. */
  const hasFailed = { steps: false, photos: false };
  let passes = 0;
  /** The pass of photos that waits for its turn. */
  let nextPhotos: { force: boolean } | null = null;
  /** Whether the pass of photos has come to an upload, beside which steps and trips may have failed. */
  let hasUploaded = false;

  async function showSending<Result>(work: () => Promise<Result>): Promise<Result> {
    passes += 1;
    snapshot.set({ syncing: true });
    return work().finally(() => {
      passes -= 1;
      snapshot.set({ syncing: passes > 0 });
    });
  }

  async function sendDue(kind: "steps" | "photos", force: boolean): Promise<FlushResult | null> {
    const outbox = queue();
    if (!outbox) return null;
    const flush = kind === "steps" ? outbox.flushSteps : outbox.flushPhotos;
    const result = await flush({ force }).catch(fallBackTo(null));
    hasFailed[kind] = result === null || result.failed > 0;
    snapshot.set({
      syncFailed: hasFailed.steps || hasFailed.photos,
      ...(result?.held ? { authRequired: true } : result?.sent && { authRequired: false }),
    });
    await updateSnapshot();
    return result;
  }

  /** At most one pass waits for its turn, because it will send whatever is due by then. */
  function sendPhotos(force: boolean): void {
    if (nextPhotos) {
      nextPhotos.force ||= force;
      return;
    }
    const pass = (nextPhotos = { force });
    const send = async () => {
      nextPhotos = null;
      hasUploaded = false;
      await sendDue("photos", pass.force);
      if (hasUploaded) await turns.inOrder(catchUp);
    };
    showSending(() => turns.photosInOrder(send)).catch(ignore);
  }

  /** Sends the steps and loads the trips that have failed, since on a weak network a photo leaves no room beside it. */
  async function catchUp(): Promise<void> {
    if (isOver()) return;
    // Only the steps: photos that followed them would lead back here, without end where they fail.
    if (snapshot.get().pending.some(isFailedStep)) await sendDue("steps", true);
    await loadDueTrips();
  }

  /**
   * Tries again what runs out of time beside a photo; any other failure is told at once. To be called in a turn of
   * `inOrder`, because the next photo waits for its end.
   */
  async function retryBesidePhoto<Result>(
    attempt: () => Promise<Result>,
    tries = TRIES_BESIDE_PHOTO,
  ): Promise<Result> {
    const { isUploading } = turns;
    const startedAt = clock.now();
    return attempt().catch((error: unknown) => {
      const ranOutOfTime = clock.now() - startedAt >= REQUEST_TIMEOUT_MS;
      if (!isUploading || !ranOutOfTime || tries === 1) throw error;
      return retryBesidePhoto(attempt, tries - 1);
    });
  }

  return {
    retryBesidePhoto,

    /**
     * Sends the steps that are due, and then the photos unless a step could not be sent. To be called in a turn of
     * `inOrder`; `force` also sends what waits after a failure.
     */
    sendSteps: (force: boolean): Promise<FlushResult | null> =>
      showSending(async () => {
        const result = await sendDue("steps", force);
        if (result?.failed === 0 && !result.held) sendPhotos(force);
        return result;
      }),

    /** Uploads one photo, after the steps and trips that had no room beside the one before it. */
    async upload<Result>(send: () => Promise<Result>): Promise<Result> {
      // Takes the photo before this one off the list, if it has arrived.
      await updateSnapshot();
      await turns.inOrder(async () => {
        await catchUp().catch(ignore);
        turns.isUploading = true;
        hasUploaded = true;
      });
      return send().finally(() => (turns.isUploading = false));
    },
  };
}

function isFailedStep({ kind, attempts }: DriverOp): boolean {
  return kind === "event" && attempts > 0;
}
