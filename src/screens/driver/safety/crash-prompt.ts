import { type Clock } from "../../../async/clock";
import { fallBackTo, ignore } from "../../../async/ignore";
import { createState } from "../../../async/state";
import { type AppStatePort } from "../../../device/app-state";
import { type NotificationsPort } from "../../../device/notifications";
import { type CrashAnswer, crashFromNotice, type CrashRow, type TrackingOperations } from "../../../tracking";
import { crashPromptPoll, shownCrash } from "./crash";

export interface CrashPromptDeps {
  subject: string;
  clock: Clock;
  appState: AppStatePort;
  notifications: Pick<NotificationsPort, "onTapped">;
  tracking: Pick<
    TrackingOperations,
    "answerCrash" | "clearCrashNotice" | "flushDrivingSafety" | "onCrashChanged" | "recentCrashes"
  >;
}

export interface CrashPromptState {
  crashes: readonly CrashRow[];
  /** When the crashes were read; epoch ms. */
  now: number;
  /** The crash that the driver picked, on the screen or by tapping a notice. */
  focusedId: string | null;
  /** The crash whose question the driver has closed. */
  closedId: string | null;
  busy: boolean;
  saveFailed: boolean;
}

export type CrashPrompt = ReturnType<typeof createCrashPrompt>;

const AFTER_FAILURE_MS = 30_000;

/** Follows a driver's possible crashes: what to ask about, and what became of the answers. */
export function createCrashPrompt({ subject, clock, appState, notifications, tracking }: CrashPromptDeps) {
  const { getState, subscribe, change } = createState<CrashPromptState>({
    crashes: [],
    now: clock.now(),
    focusedId: null,
    closedId: null,
    busy: false,
    saveFailed: false,
  });
  let started = false;
  let reading = false;
  let readAgain = false;
  let hasRead = false;
  let cancelRead = () => {};
  /** The crash of a notice that the driver tapped. Always read, however many other crashes there are. */
  let noticedId: string | null = null;
  let taps = 0;

  function update(changes: Partial<CrashPromptState>): void {
    if (started) change(changes);
  }

  async function read(): Promise<void> {
    if (!started || !appState.isActive()) return;
    if (reading) {
      readAgain = true;
      return;
    }
    reading = true;
    const delay = await readCrashes().catch(fallBackTo(AFTER_FAILURE_MS));
    reading = false;
    cancelRead();
    if (started) cancelRead = clock.after(readAgain ? 0 : delay, () => void read());
    readAgain = false;
  }

  /** Reads the crashes, and returns how many ms to wait until the next read. */
  async function readCrashes(): Promise<number> {
    const crashes = await tracking.recentCrashes(subject, noticedId);
    const now = clock.now();
    update({ crashes, now });
    if (!hasRead) closeSettled();
    hasRead = true;
    const { delay, flush } = crashPromptPoll(crashes, now);
    if (flush) tracking.flushDrivingSafety(subject).catch(ignore);
    return delay;
  }

  /**
   * After a start of the app, closes the question if the driver has answered that he is all right and the answer is
   * sent. If the question came back at every start, drivers would learn to tap it away.
   */
  function closeSettled(): void {
    const crash = currentCrash(getState());
    if (crash?.latest === "ok" && !crash.pending && getState().focusedId === null) close();
  }

  function showNewest(): void {
    noticedId = null;
    update({ focusedId: null, closedId: null });
    void read();
  }

  async function showNoticed(data: Record<string, unknown>): Promise<void> {
    if (data.kind !== "tripSafety") return;
    const tap = ++taps;
    if (typeof data.crashId !== "string") return;
    const crashes = await tracking.recentCrashes(subject, data.crashId);
    const crash = crashFromNotice(crashes, data);
    if (!crash || tap !== taps) return;
    noticedId = crash.id;
    update({ crashes, now: clock.now() });
    show(crash.id);
    void read();
  }

  function show(id: string): void {
    update({ focusedId: id, closedId: null, saveFailed: false });
  }

  async function respond(answer: CrashAnswer): Promise<void> {
    const crash = currentCrash(getState());
    if (!crash || getState().busy) return;
    update({ busy: true });
    try {
      await tracking.answerCrash(subject, crash.id, answer);
    } catch (error) {
      ignore(error);
      update({ busy: false, saveFailed: true });
      return;
    }
    // Sends the answer at once, since the next read of the crashes, which sends it too, only comes while the app is in
    // the foreground.
    tracking.flushDrivingSafety(subject).catch(ignore);
    noticedId = null;
    tracking.clearCrashNotice(crash.id).catch(ignore);
    const crashes = await tracking.recentCrashes(subject).catch(() => getState().crashes);
    update({ crashes, focusedId: null, saveFailed: false, busy: false });
    // Goes on reading, to show when the answer has arrived.
    void read();
  }

  /** Closes the question, unless it still waits for an answer. */
  function close(): void {
    const crash = currentCrash(getState());
    if (crash?.answer) update({ closedId: crash.id });
  }

  return {
    subscribe,
    getState,
    respond,
    show,
    close,
    reopen: () => update({ closedId: null }),

    /** Follows the driver's crashes until the returned function is called. */
    start: () => {
      started = true;
      const stops = [
        appState.onChange(() => void read()),
        tracking.onCrashChanged(showNewest),
        notifications.onTapped((data) => void showNoticed(data).catch(ignore)),
      ];
      void read();
      return () => {
        started = false;
        cancelRead();
        for (const stop of stops) stop();
      };
    },
  };
}

export function currentCrash({ crashes, focusedId }: CrashPromptState): CrashRow | null {
  return shownCrash(crashes, focusedId);
}
