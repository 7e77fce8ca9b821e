import { type Chain, createChain } from "../async/chain";
import { fallBackTo, ignore } from "../async/ignore";
import { type FlushResult } from "../services/sql/sync-queue";
import { type DriverQueue } from "./queue";
import { type SnapshotStore } from "./snapshot";
import { type DriverOp } from "./types";

/** What a driver's runtimes share, since a stopped one may still be sending its last row. */
export interface DriverTurns {
  /** For sending steps and loading trips, one at a time, so that no answer overtakes another. */
  inOrder: Chain;
  /** For photos. A turn of `inOrder` must never wait for one of these, because each upload waits for a turn there. */
  photosInOrder: Chain;
}

export function createDriverTurns(): DriverTurns {
  return { inOrder: createChain(), photosInOrder: createChain() };
}

export interface SendingOptions {
  turns: DriverTurns;
  snapshot: SnapshotStore;
  queue: Pick<DriverQueue, "flushSteps" | "flushPhotos">;
  /** Brings the snapshot up to date with the outbox and the network. */
  updateSnapshot: () => Promise<void>;
  /** Loads the trips again if that has failed or steps have changed them. */
  loadDueTrips: () => Promise<void>;
  isOver: () => boolean;
}

/**
 * Sends the outbox: steps in the turns of whoever asks for it, photos in a line of their own, because an upload takes
 * minutes on a weak network and no step may wait for it. There a photo takes the whole line, so that steps and trips
 * fail beside it; they have their turn before the next photo.
 */
export function createSending(options: SendingOptions) {
  const { turns, snapshot, queue, updateSnapshot, loadDueTrips, isOver } = options;
  /**
   * Whether the platform has refused the sign-in since it last took or refused a step or photo. No row counts that as an
   * attempt.
   */
  let isRefused = false;
  let passes = 0;
  /** The pass of photos that waits for its turn. */
  let nextPhotos: { force: boolean } | null = null;
  /** Whether the pass of photos has come to an upload, beside which something may have failed. */
  let hasUploaded = false;

  async function showSending<Result>(work: () => Promise<Result>): Promise<Result> {
    // A pass with nothing to send shows nothing, since there is one every half minute.
    const show = () => snapshot.set({ syncing: passes > 0 && snapshot.get().pending.length > 0 });
    passes += 1;
    show();
    return work().finally(() => {
      passes -= 1;
      show();
    });
  }

  async function sendDue(kind: "steps" | "photos", force: boolean): Promise<FlushResult | null> {
    const flush = kind === "steps" ? queue.flushSteps : queue.flushPhotos;
    const result = await flush({ force }).catch(fallBackTo(null));
    if (result?.held || result?.sent || result?.rejected) isRefused = result.held === true;
    await updateSnapshot();
    // The outbox tells what has failed: a pass leaves out what waits for its next try.
    const hasFailed = snapshot.get().pending.some(({ attempts }) => attempts > 0);
    snapshot.set({ syncFailed: result === null || isRefused || hasFailed });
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

  /** Sends the steps and loads the trips that have failed. */
  async function catchUp(): Promise<void> {
    if (isOver()) return;
    // Only the steps: photos that followed them would lead back here, without end where they fail.
    if (snapshot.get().pending.some(isFailedStep)) await sendDue("steps", true);
    await loadDueTrips();
  }

  return {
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

    /** Uploads one photo, after what has failed beside the one before it. */
    async upload<Result>(send: () => Promise<Result>): Promise<Result> {
      // Takes the photo before this one off the list, if it has arrived.
      await updateSnapshot();
      await turns.inOrder(() => catchUp().catch(ignore));
      hasUploaded = true;
      return send();
    },
  };
}

export function isFailedStep({ kind, attempts }: DriverOp): boolean {
  return kind === "event" && attempts > 0;
}
