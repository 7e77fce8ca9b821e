import { type DiagnosticReason } from "@tarvo/domain/delivery/diagnostics";
import { type DutyStatus } from "../../../tracking/base/operations";
import { tripInProgressId } from "../trip/trip-in-progress";
import { type DutySummary } from "./duty-summary-chip";

/** Why a driver isn't tracked: he hasn't read the notice, hasn't started his shift, or something interrupts it. */
export type WhyUntracked = "notice" | "start" | DiagnosticReason;

/** Whether a driver on the road is tracked, or why not; null if he isn't but needn't be told so. */
export type DutyTracking = "tracked" | WhyUntracked | null;

/**
 * What a status of the shift tells. `before` is what the last one told: a driver who had yet to read the notice is then
 * asked to start his shift, while any other has ended it on purpose.
 */
export function dutyTracking(before: DutyTracking, status: DutyStatus, isOnRoad: boolean): DutyTracking {
  const { active, tracking, noticeRead, deferred, interruptionReason = "unknown" } = status;
  if (!isOnRoad) return null;
  if (active && tracking) return "tracked";
  if (active) return noticeRead ? interruptionReason : null;
  if (!noticeRead) return deferred ? null : "notice";
  return before === "notice" || before === "start" ? "start" : null;
}

/** What the home page tells: nothing with another trip or day on show, nor while the shift's state can't be read. */
export function whyUntracked(
  tracked: DutyTracking,
  duty: DutySummary,
  trip: Parameters<typeof tripInProgressId>[0],
): WhyUntracked | null {
  const isReadable = duty !== false && duty !== "driver.summary.dutyUnknown";
  return isReadable && tripInProgressId(trip) !== null && tracked !== "tracked" ? tracked : null;
}
