import { DRIVER_DUTY } from "@tarvo/domain/delivery/duty";
import { DRIVING_SAFETY } from "@tarvo/domain/delivery/safety";
import { type TrackingGrant } from "./grant";
import { type NativeDutyRequest } from "./location-extensions";

export const DUTY_SAMPLING = {
  tripFixIntervalMs: 1000,
  dutyFixIntervalMs: 5000,
  parkedFixIntervalMs: 30_000,
  backgroundBatchMs: DRIVER_DUTY.movingIntervalMs,
  tripMotionIntervalMs: 40,
  dutyMotionIntervalMs: 100,
} as const;

/** How often the phone records, and what becomes of its fixes. */
export interface SamplingPlan {
  mode: "off" | "trip_safety" | "legacy_trip" | "duty_trip" | "duty_moving";
  /** Changes nothing, since the phone's recording doesn't read it; `distanceIntervalM` likewise. */
  accuracy: "best" | "high" | "balanced";
  timeIntervalMs: number;
  distanceIntervalM: number;
  /**
   * While the app is out of sight, fixes are collected for this long and handed over together; with 0 each is handed
   * over at once.
   */
  deferredUpdatesIntervalMs: number;
  /** How the phone itself records less while parked; null if it doesn't. */
  adaptive: { parkedIntervalMs: number; parkedAfterMs: number } | null;
  /** Longest gap between two fixes of one movement. */
  movementGapMs: number;
  /** How often the motion sensors are read. `fused`: also the rotation, and the acceleration without gravity. */
  motion: { intervalMs: number; fused: boolean } | null;
}

export type SamplingRequest =
  { kind: "off" } | { kind: "trip"; safety: boolean } | { kind: "duty"; trip: boolean; platform: string };

const OFF: SamplingPlan = {
  mode: "off",
  accuracy: "balanced",
  timeIntervalMs: 0,
  distanceIntervalM: 0,
  deferredUpdatesIntervalMs: 0,
  adaptive: null,
  movementGapMs: DRIVING_SAFETY.maxGapMs,
  motion: null,
};

const WATCHED_TRIP: SamplingPlan = {
  ...OFF,
  mode: "trip_safety",
  accuracy: "best",
  timeIntervalMs: DUTY_SAMPLING.tripFixIntervalMs,
  motion: { intervalMs: DUTY_SAMPLING.tripMotionIntervalMs, fused: true },
};

const ADAPTIVE = {
  parkedIntervalMs: DUTY_SAMPLING.parkedFixIntervalMs,
  parkedAfterMs: DRIVER_DUTY.parkedAfterMs,
};

export function samplingPlan(request: SamplingRequest): SamplingPlan {
  if (request.kind === "off") return OFF;
  if (request.kind === "trip") {
    const shared = { ...OFF, mode: "legacy_trip", timeIntervalMs: DRIVER_DUTY.movingIntervalMs } as const;
    return request.safety ? WATCHED_TRIP : shared;
  }
  const onAndroid = request.platform === "android";
  const adaptive = onAndroid ? ADAPTIVE : null;
  if (request.trip) return { ...WATCHED_TRIP, mode: "duty_trip", adaptive };
  return {
    ...OFF,
    mode: "duty_moving",
    accuracy: "high",
    timeIntervalMs: DUTY_SAMPLING.dutyFixIntervalMs,
    deferredUpdatesIntervalMs: onAndroid ? DUTY_SAMPLING.backgroundBatchMs : 0,
    adaptive,
    movementGapMs: 3 * DUTY_SAMPLING.dutyFixIntervalMs,
    motion: { intervalMs: DUTY_SAMPLING.dutyMotionIntervalMs, fused: false },
  };
}

export function grantSamplingPlan(
  grant: Pick<TrackingGrant, "tripId" | "dutyId" | "safetyVersion">,
): SamplingPlan {
  if (grant.dutyId === undefined) return samplingPlan({ kind: "trip", safety: grant.safetyVersion === 1 });
  return samplingPlan({ kind: "duty", trip: grant.tripId !== grant.dutyId, platform: "android" });
}

/** For callers outside; the app itself doesn't use it. */
export function fixesPerHour({ timeIntervalMs, adaptive }: SamplingPlan): { moving: number; parked: number } {
  const perHour = (intervalMs: number) => (intervalMs === 0 ? 0 : Math.round(3_600_000 / intervalMs));
  const moving = perHour(timeIntervalMs);
  return { moving, parked: adaptive ? perHour(adaptive.parkedIntervalMs) : moving };
}

/** What the phone does right now, as far as it can tell. */
export function samplingMode(
  plan: SamplingPlan | null | undefined,
  request: NativeDutyRequest,
): "off" | "trip" | "moving" | "parked" | "unknown" {
  if (!plan || plan.mode === "off" || request.kind === "inactive") return "off";
  const onTheRoad = plan.mode === "duty_trip" || plan.mode === "trip_safety" ? "trip" : "moving";
  if (request.kind === "unavailable") return plan.adaptive ? "unknown" : onTheRoad;
  return request.mode === "fast" ? onTheRoad : request.mode;
}
