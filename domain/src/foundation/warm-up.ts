import * as z from "zod";
import { ErrorSchema } from "./session-records.ts";

/** Error code of a 503 answer while the paused database starts. */
export const DATABASE_WAKING = "database_waking";
/** The server's count of such answers. */
export const DATABASE_WAKING_METRIC = { namespace: "Tarvo/Api", name: "DatabaseWakingResponses" } as const;
/** Idle minutes after which the database pauses itself. */
export const DATABASE_AUTO_PAUSE_MINUTES = 5;

export const WARMUP_SLOW_AFTER_MS = 60_000;
export const WARMUP_MIN_POLL_MS = 1_000;
export const WARMUP_MAX_POLL_MS = 10_000;
export const WARMUP_FAILED_PROBE_DELAY_MS = 3_000;
/** For callers that check an idle database again now and then. */
export const WARMUP_IDLE_RECHECK_MS = 240_000;

export const DatabaseWakingErrorSchema = z.object({
  error: ErrorSchema.shape.error.extend({
    code: z.literal(DATABASE_WAKING),
    details: z.object({ retryAfterSeconds: z.int().min(1) }),
  }),
});

/** The answer of GET /v1/health/db once the database is up. */
export const DbHealthSchema = z.object({ status: z.literal("ready") });

export type WarmupState = {
  readonly phase: "idle" | "checking" | "waking" | "slow" | "ready";
  /** When the check began or, while waking and slow, when the first waking answer came. */
  readonly since: number | null;
  readonly nextProbeAt: number | null;
};

export type WarmupEvent =
  | {
      type: "start" | "reset" | "retry" | "request-ok" | "probe-ready" | "probe-failed" | "tick";
      at: number;
    }
  | { type: "request-waking" | "probe-waking"; at: number; retryAfterSeconds: number };

/** The next state; the very same record when nothing changes. */
export function warmupReducer(state: WarmupState, event: WarmupEvent): WarmupState {
  const { phase } = state;
  const { at } = event;
  switch (event.type) {
    case "reset":
      return resting("idle");
    case "start":
      return phase === "checking" || phase === "waking" ? state : checkingSince(at);
    case "retry":
      return phase === "slow" ? checkingSince(at) : state;
    case "request-ok":
    case "probe-ready":
      return phase === "idle" || phase === "ready" ? state : resting("ready");
    case "request-waking":
      return phase === "waking" || phase === "slow"
        ? state
        : { phase: "waking", since: at, nextProbeAt: at + probeDelay(event.retryAfterSeconds) };
    case "probe-waking": {
      const nextProbeAt = at + probeDelay(event.retryAfterSeconds);
      if (phase === "checking") return { phase: "waking", since: at, nextProbeAt };
      return phase === "waking" ? slowWhenLong({ ...state, nextProbeAt }, at) : state;
    }
    case "probe-failed":
      if (phase === "checking") return resting("idle");
      return phase === "waking"
        ? slowWhenLong({ ...state, nextProbeAt: at + WARMUP_FAILED_PROBE_DELAY_MS }, at)
        : state;
    case "tick":
      return phase === "waking" ? slowWhenLong(state, at) : state;
  }
}

function resting(phase: "idle" | "ready"): WarmupState {
  return { phase, since: null, nextProbeAt: null };
}

function checkingSince(at: number): WarmupState {
  return { phase: "checking", since: at, nextProbeAt: null };
}

function slowWhenLong(waking: WarmupState, at: number): WarmupState {
  const long = waking.since !== null && at - waking.since >= WARMUP_SLOW_AFTER_MS;
  return long ? { phase: "slow", since: waking.since, nextProbeAt: null } : waking;
}

/**
 * How long to wait before the next probe. An answer whose delay can't be read must not make the phone ask without
 * pause.
 */
function probeDelay(retryAfterSeconds: number): number {
  return Math.min(WARMUP_MAX_POLL_MS, Math.max(WARMUP_MIN_POLL_MS, retryAfterSeconds * 1000 || 0));
}

/** What a screen tells its user about the wait. */
export function warmupBanner(state: WarmupState): "waking" | "slow" | "none" {
  return state.phase === "waking" || state.phase === "slow" ? state.phase : "none";
}
