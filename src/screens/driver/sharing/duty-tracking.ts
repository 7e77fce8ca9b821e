import { type DiagnosticReason } from "@tarvo/domain/delivery/diagnostics";
import { type TripDetail } from "@tarvo/domain/delivery/trips";
import { isOpenTrip } from "../../../driver/trips";
import { type DutyStatus } from "../../../tracking";
import { type DutySummary } from "./duty-summary-chip";

/** Why a driver isn't tracked: he hasn't read the notice, hasn't started his shift, or something interrupts it. */
export type WhyUntracked = "notice" | "start" | DiagnosticReason;

/**
 * Whether a driver is tracked on the road, or why not; null if he isn't but needn't be told so. "ended": his shift has
 * ended by itself, which he is told once the next status says so, too, since a departure starts another one only after a
 * moment.
 */
export type DutyTracking = "tracked" | "ended" | WhyUntracked | null;

/**
 * What a status of the shift tells. `before` is what the last one told: a driver who had yet to read the notice is then
 * asked to start his shift, as is one whose shift has ended by itself. Any other has ended it on purpose.
 */
export function dutyTracking(before: DutyTracking, status: DutyStatus, isOnRoad: boolean): DutyTracking {
  const { active, tracking, noticeRead, deferred, endedByItself, interruptionReason = "unknown" } = status;
  // The notice is asked for before the departure, too, since a driver reads it while he is parked.
  if (!active && !noticeRead) return deferred ? null : "notice";
  if (!isOnRoad) return null;
  if (active && tracking) return "tracked";
  if (active) return noticeRead ? interruptionReason : null;
  if (before === "notice" || before === "start" || (before === "ended" && endedByItself)) return "start";
  return endedByItself ? "ended" : null;
}

/** What the home page tells: only a reason that concerns its trip, and none while the shift's state can't be read. */
export function whyUntracked(
  tracked: DutyTracking,
  duty: DutySummary,
  trip: Pick<TripDetail, "status"> | null,
): WhyUntracked | null {
  if (duty === false || duty === "driver.summary.dutyUnknown" || !trip) return null;
  if (tracked === "tracked" || tracked === "ended") return null;
  const isConcerned = tracked === "notice" ? isOpenTrip(trip) : trip.status === "in_progress";
  return isConcerned ? tracked : null;
}
