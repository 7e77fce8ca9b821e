import { DRIVER_DUTY } from "@tarvo/domain/delivery/duty";
import { DRIVING_SAFETY } from "@tarvo/domain/delivery/safety";
import { type LocationFix, type LocationUpdateOptions } from "../location";
import { type WorldClock } from "./virtual-clock";

type RequestMode = "fast" | "parked" | "none";
type Decision = "registered" | "stationary" | "motion_wake" | "options_changed" | "unregistered";

interface Counts {
  fixes: number;
  within25: number;
  over25: number;
  unknownAccuracy: number;
  lastFixAt: number | null;
}

interface Trace extends Counts {
  events: (Counts & {
    at: number;
    request: number;
    action: "register" | "remove";
    outcome: "applied";
    mode: RequestMode;
    reason: Decision;
  })[];
}

const KEPT_EVENTS = 32;

/** The location service's own part: fast fixes on the road, few while parked, and a trace of these decisions. */
export function createAdaptiveSampling({ now, elapsed }: Pick<WorldClock, "now" | "elapsed">) {
  let kept: { scope: string; expiresAt: number; trace: Trace } | null = null;
  let options: LocationUpdateOptions | null = null;
  let mode: "fast" | "parked" = "fast";
  let reason: Decision = "registered";
  let fastReason = "collecting_evidence";
  let changedAt = 0;
  let stillSince: number | null = null;
  let lastFixAt: number | null = null;
  /** Whether the phone has a sensor that wakes it; without one it never records less while parked. */
  let canWake = true;
  let wakeArmed = false;

  const currentTrace = () => (kept?.scope === options?.tarvoDutyTraceScope ? kept?.trace : undefined);
  const decide = (next: RequestMode, why: Decision) => {
    changedAt = now();
    reason = why;
    if (next !== "none") mode = next;
    const trace = currentTrace();
    if (!trace) return;
    const { events, ...counts } = trace;
    const request = events.at(-1)?.request ?? 0;
    events.push({
      ...counts,
      at: now(),
      request: next === "none" ? request : request + 1,
      action: next === "none" ? "remove" : "register",
      outcome: "applied",
      mode: next,
      reason: why,
    });
    if (events.length > KEPT_EVENTS) events.shift();
  };
  const count = ({ timestamp, coords: { accuracy } }: LocationFix) => {
    lastFixAt = timestamp;
    const trace = currentTrace();
    if (!trace) return;
    trace.fixes += 1;
    trace.lastFixAt = timestamp;
    if (accuracy === null) trace.unknownAccuracy += 1;
    else if (accuracy <= DRIVING_SAFETY.maxAccuracyM) trace.within25 += 1;
    else trace.over25 += 1;
  };

  return {
    setWakeArmed: (armed: boolean) => void (canWake = armed),
    register: (next: LocationUpdateOptions) => {
      const changed = options !== null;
      options = next.tarvoAdaptiveDuty ? next : null;
      if (!options) return;
      const { tarvoDutyTraceScope: scope, tarvoDutyTraceExpiresAt: expiresAt = 0 } = options;
      if (scope !== undefined) {
        const trace = kept?.scope === scope ? kept.trace : { ...NOTHING, events: [] };
        kept = { scope, expiresAt, trace };
      }
      stillSince = lastFixAt = null;
      wakeArmed = false;
      fastReason = "collecting_evidence";
      decide("fast", changed ? "options_changed" : "registered");
    },
    remove: () => {
      if (options) decide("none", "unregistered");
      options = null;
    },
    /** Takes in whether the phone moves, which it feels also between two fixes. */
    feel: (moving: boolean) => {
      if (!options || !moving) return;
      stillSince = null;
      fastReason = "movement";
      if (mode !== "parked") return;
      wakeArmed = false;
      decide("fast", "motion_wake");
    },
    see: (fix: LocationFix) => {
      if (!options) return;
      count(fix);
      const { accuracy, speed } = fix.coords;
      if (mode === "parked" || speed) return;
      if (accuracy === null || accuracy > DRIVING_SAFETY.maxAccuracyM) {
        fastReason = "inaccurate_fix";
        return;
      }
      stillSince ??= elapsed();
      const isStill = elapsed() - stillSince >= DRIVER_DUTY.parkedAfterMs;
      fastReason = isStill ? "wake_not_armed" : "collecting_evidence";
      if (!isStill || !canWake) return;
      wakeArmed = true;
      decide("parked", "stationary");
    },
    isParked: () => options !== null && mode === "parked",
    parkedIntervalMs: () => options?.tarvoParkedIntervalMs ?? 0,
    state: () =>
      options && {
        mode,
        changedAt,
        reason: reason === "options_changed" ? "registered" : reason,
        fastReason: mode === "parked" ? null : fastReason,
        wakeArmed,
        wake: "significant_motion",
        lastFixAt,
        fastIntervalMs: options.timeIntervalMs,
        parkedIntervalMs: options.tarvoParkedIntervalMs,
      },
    trace: (scope: string): Trace | null =>
      kept?.scope === scope && now() < kept.expiresAt ? structuredClone(kept.trace) : null,
    clear: (scope: string) => {
      if (kept?.scope === scope) kept = null;
    },
  };
}

const NOTHING: Counts = { fixes: 0, within25: 0, over25: 0, unknownAccuracy: 0, lastFixAt: null };
