import { WARMUP_SLOW_AFTER_MS, warmupReducer, type WarmupEvent, type WarmupState } from "./warm-up.ts";

export type WarmupProbeAnswer = { status: "ready" } | { status: "waking"; retryAfterSeconds: number };

export type WarmupTimers = {
  setTimeout(callback: () => void, delayMs: number): unknown;
  clearTimeout(handle: unknown): void;
};

export type WarmupControllerOptions = {
  /** Asks the health endpoint once, with a time limit of its own; a rejection is a failed probe. */
  probe: () => Promise<WarmupProbeAnswer>;
  now?: () => number;
  timers?: WarmupTimers;
};

export type WarmupController = ReturnType<typeof createWarmupController>;

/** Waits for the paused database: asks one request at a time, and stops asking once the wait is long. */
export function createWarmupController({
  probe,
  now = platformNow,
  timers = platformTimers,
}: WarmupControllerOptions) {
  let state: WarmupState = { phase: "idle", since: null, nextProbeAt: null };
  let disposed = false;
  /** Grows when a new check begins or the wait ends: a probe sent before that has nothing left to say. */
  let epoch = 0;
  let probing = false;
  let probeTimer: unknown = null;
  let slowTimer: unknown = null;
  const listeners = new Set<(state: WarmupState) => void>();

  function dispatch(event: WarmupEvent) {
    if (disposed) return;
    const next = warmupReducer(state, event);
    if (next === state) return;
    if (event.type === "reset" || next.phase === "checking" || next.phase === "ready") epoch += 1;
    state = next;
    try {
      for (const listener of [...listeners]) if (listeners.has(listener)) listener(state);
    } finally {
      reschedule();
    }
  }

  function stopTimers() {
    if (probeTimer !== null) timers.clearTimeout(probeTimer);
    if (slowTimer !== null) timers.clearTimeout(slowTimer);
    probeTimer = slowTimer = null;
  }

  function reschedule() {
    stopTimers();
    if (disposed) return;
    if (state.phase === "checking") void runProbe();
    if (state.phase !== "waking") return;
    const { since, nextProbeAt } = state;
    const delayUntil = (time: number) => Math.max(0, time - now());
    slowTimer = timers.setTimeout(
      () => dispatch({ type: "tick", at: now() }),
      delayUntil((since ?? 0) + WARMUP_SLOW_AFTER_MS),
    );
    if (probing) return;
    probeTimer = timers.setTimeout(
      () => {
        probeTimer = null;
        void runProbe();
      },
      delayUntil(nextProbeAt ?? 0),
    );
  }

  async function runProbe() {
    if (disposed || probing) return;
    probing = true;
    const sentIn = epoch;
    try {
      const event = await probeEvent();
      if (epoch === sentIn) dispatch(event);
    } finally {
      probing = false;
      reschedule();
    }
  }

  async function probeEvent(): Promise<WarmupEvent> {
    try {
      const answer = await probe();
      return answer.status === "ready"
        ? { type: "probe-ready", at: now() }
        : { type: "probe-waking", at: now(), retryAfterSeconds: answer.retryAfterSeconds };
    } catch {
      return { type: "probe-failed", at: now() };
    }
  }

  return {
    /** Begins a check, unless one is under way. */
    start: () => dispatch({ type: "start", at: now() }),
    /** Goes on after a slow wait. */
    retry: () => dispatch({ type: "retry", at: now() }),
    reset: () => dispatch({ type: "reset", at: now() }),
    /** An ordinary request succeeded. */
    reportOk: () => dispatch({ type: "request-ok", at: now() }),
    /** An ordinary request was told that the database is waking. */
    reportWaking: (retryAfterSeconds: number) =>
      dispatch({ type: "request-waking", at: now(), retryAfterSeconds }),
    getState: () => state,
    subscribe(listener: (state: WarmupState) => void) {
      listeners.add(listener);
      return () => {
        listeners.delete(listener);
      };
    },
    dispose() {
      disposed = true;
      stopTimers();
      listeners.clear();
    },
  };
}

/* eslint-disable no-restricted-syntax -- defaults for callers without a clock of their own */
const platformNow = () => Date.now();

/** Called through functions of our own: browsers refuse a detached setTimeout. */
const platformTimers: WarmupTimers = {
  setTimeout: (callback, delayMs) => setTimeout(callback, delayMs),
  clearTimeout: (handle) => clearTimeout(handle as ReturnType<typeof setTimeout>),
};
