import { DRIVER_DUTY } from "@tarvo/domain/delivery/duty";
import { DRIVING_SAFETY } from "@tarvo/domain/delivery/safety";
import { type LocationFix, type LocationUpdateOptions } from "../location";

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

/** The location module's own part: fast fixes on the road, few while parked, and a trace of these decisions. */
export function createAdaptiveSampling(now: () => number) {
  const traces = new Map<string, { expiresAt: number; trace: Trace }>();
  let options: LocationUpdateOptions | null = null;
  let mode: "fast" | "parked" = "fast";
  let reason: Decision = "registered";
  let changedAt = 0;
  let stillSince: number | null = null;
  let lastFixAt: number | null = null;
  let requests = 0;
  /** Without a sensor that wakes it the phone stays fast. */
  let wakeArmed = true;

  const currentTrace = (): Trace | null => {
    const { tarvoDutyTraceScope: scope, tarvoDutyTraceExpiresAt: expiresAt = 0 } = options ?? {};
    if (scope === undefined || now() >= expiresAt) return null;
    const kept = traces.get(scope) ?? { expiresAt, trace: { ...NOTHING, events: [] } };
    traces.set(scope, kept);
    return kept.trace;
  };
  const decide = (next: RequestMode, why: Decision) => {
    changedAt = now();
    reason = why;
    if (next !== "none") mode = next;
    const trace = currentTrace();
    if (!trace) return;
    const { events, ...counts } = trace;
    const action = next === "none" ? "remove" : "register";
    events.push({
      ...counts,
      at: now(),
      request: requests,
      action,
      outcome: "applied",
      mode: next,
      reason: why,
    });
    if (events.length > KEPT_EVENTS) events.shift();
  };

  return {
    setWakeArmed: (armed: boolean) => void (wakeArmed = armed),
    register: (next: LocationUpdateOptions) => {
      const changed = options !== null;
      options = next.tarvoAdaptiveDuty ? next : null;
      if (!options) return;
      requests += 1;
      stillSince = null;
      decide("fast", changed ? "options_changed" : "registered");
    },
    remove: () => {
      if (options) decide("none", "unregistered");
      options = null;
    },
    /** The phone feels whether it moves, also between two fixes. */
    feel: (moving: boolean) => {
      if (!options) return;
      if (moving) {
        stillSince = null;
        if (mode === "parked") decide("fast", "motion_wake");
        return;
      }
      stillSince ??= now();
      if (mode === "fast" && wakeArmed && now() - stillSince >= DRIVER_DUTY.parkedAfterMs)
        decide("parked", "stationary");
    },
    see: ({ timestamp, coords: { accuracy } }: LocationFix) => {
      lastFixAt = timestamp;
      const trace = currentTrace();
      if (!trace) return;
      trace.fixes += 1;
      trace.lastFixAt = timestamp;
      if (accuracy === null) trace.unknownAccuracy += 1;
      else if (accuracy <= DRIVING_SAFETY.maxAccuracyM) trace.within25 += 1;
      else trace.over25 += 1;
    },
    isParked: () => options !== null && mode === "parked",
    parkedIntervalMs: () => options?.tarvoParkedIntervalMs ?? 0,
    state: () => {
      if (!options) return null;
      const moving = stillSince === null;
      return {
        mode,
        changedAt,
        reason: reason === "options_changed" ? "registered" : reason,
        fastReason:
          mode === "parked"
            ? null
            : moving
              ? "movement"
              : wakeArmed
                ? "collecting_evidence"
                : "wake_not_armed",
        wakeArmed,
        wake: "significant_motion",
        lastFixAt,
        fastIntervalMs: options.timeIntervalMs,
        parkedIntervalMs: options.tarvoParkedIntervalMs,
      };
    },
    trace: (scope: string): Trace => structuredClone(traces.get(scope)?.trace ?? { ...NOTHING, events: [] }),
    clear: (scope: string) => void traces.delete(scope),
  };
}

const NOTHING: Counts = { fixes: 0, within25: 0, over25: 0, unknownAccuracy: 0, lastFixAt: null };
