import { DRIVER_DUTY, type DutyPosition, type DutyTransition } from "./duty.ts";
import { TRIP_TRACKING_MAX_MS } from "./vocabulary.ts";

/** A trip on the timeline of a duty, in epoch ms; lists of trips are ordered by their start. */
export interface DutyTripSpan {
  start: number;
  /** Null while the trip runs. */
  finish: number | null;
}

type Transition = Pick<DutyTransition, "kind" | "recordedAt">;
type Sample = Pick<DutyPosition, "recordedAt" | "speedKmh">;

/** When the tracking of a trip ends. */
export function dutyTripEnd({ start, finish }: DutyTripSpan): number {
  return Math.min(finish ?? Infinity, start + TRIP_TRACKING_MAX_MS);
}

/** When a duty ends: a while after the last trip of an unbroken chain, never later than its cap. */
export function dutyLimit(
  dutyStart: number,
  trips: readonly DutyTripSpan[],
  transitions: readonly Transition[],
): number {
  const ends = transitions.filter(({ kind }) => kind === "end").map(timeOf);
  const cap = Math.min(dutyStart + DRIVER_DUTY.maxMs, ...ends);
  let limit = cap;
  let latestEnd = 0;
  for (const trip of trips) {
    if (trip.start >= limit) break;
    const end = dutyTripEnd(trip);
    const endedBefore = end < dutyStart || (end === dutyStart && trip.finish === null);
    if (endedBefore) continue;
    latestEnd = Math.max(latestEnd, end);
    limit = Math.min(cap, latestEnd + DRIVER_DUTY.afterTripMs);
  }
  return limit;
}

/** The trip that runs at a time; of overlapping ones the later. */
export function dutyTripAt<Trip extends DutyTripSpan>(
  trips: readonly Trip[],
  time: number,
): Trip | undefined {
  return trips.filter((trip) => trip.start <= time && time < dutyTripEnd(trip)).at(-1);
}

/** Whether position sharing was on at a time, and since when that held. */
export function dutyTrackingAt(
  initialStatusAt: number,
  transitions: readonly Transition[],
  time: number,
): { tracking: "on" | "off"; statusAt: string } {
  const later = transitions.findIndex((transition) => timeOf(transition) > time);
  const last = transitions
    .slice(0, later === -1 ? undefined : later)
    .filter(({ kind }) => kind === "tracking_on" || kind === "tracking_off")
    .at(-1);
  return {
    tracking: last?.kind === "tracking_on" ? "on" : "off",
    statusAt: new Date(last ? timeOf(last) : initialStatusAt).toISOString(),
  };
}

/** Whether a new position is due, given the earlier ones in time order. */
export function dutySampleDue(samples: readonly Sample[], candidate: Sample): boolean {
  const newest = samples.at(-1);
  if (!newest) return true;
  const time = timeOf(candidate);
  const parked = time - slowSince(samples, candidate) >= DRIVER_DUTY.parkedAfterMs;
  const interval = parked ? DRIVER_DUTY.parkedIntervalMs : DRIVER_DUTY.movingIntervalMs;
  return time - timeOf(newest) >= interval;
}

/** Start of the run of slow samples that the candidate continues. */
function slowSince(samples: readonly Sample[], candidate: Sample): number {
  let since = timeOf(candidate);
  if (!isSlow(candidate)) return since;
  for (const sample of [...samples].reverse()) {
    if (!isSlow(sample) || since - timeOf(sample) > DRIVER_DUTY.parkedIntervalMs) break;
    since = timeOf(sample);
  }
  return since;
}

const isSlow = ({ speedKmh }: Sample) => speedKmh !== null && speedKmh < DRIVER_DUTY.movingMinKmh;
const timeOf = ({ recordedAt }: { recordedAt: string }) => Date.parse(recordedAt);
