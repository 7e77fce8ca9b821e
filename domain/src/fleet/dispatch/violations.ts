import { addCalendarDays } from "./calendar-days.ts";
import { type TrafficViolation } from "./violation-records.ts";

export const VIOLATION_STATUSES = ["open", "objected", "paid", "cancelled"] as const;
export type ViolationStatus = (typeof VIOLATION_STATUSES)[number];

/** Who bears the fine. */
export const VIOLATION_CHARGES = ["driver", "company"] as const;
export type ViolationCharge = (typeof VIOLATION_CHARGES)[number];

/** How the driver was found: the trip at that time, who held the vehicle, its usual driver, or by hand. */
export const VIOLATION_ATTRIBUTIONS = ["trip", "custody", "usual_driver", "manual"] as const;
export type ViolationAttribution = (typeof VIOLATION_ATTRIBUTIONS)[number];

export const VIOLATION_URGENCIES = ["overdue", "due_soon", "open", "waiting", "settled"] as const;
export type ViolationUrgency = (typeof VIOLATION_URGENCIES)[number];

export const VIOLATION_DUE_SOON_DAYS = 5;

/** A driver with this many violations within the window is marked as repeating them. */
export const VIOLATION_REPEAT_COUNT = 3;
export const VIOLATION_REPEAT_WINDOW_DAYS = 90;

type Deadlines = Pick<TrafficViolation, "status" | "objectionBy" | "objectionClosedOn" | "payBy">;

/** The last day to object while that is still possible, then the last day to pay. */
export function nextViolationDeadline(violation: Deadlines, today: string): string | null {
  if (isSettled(violation)) return null;
  const { objectionBy, objectionClosedOn, payBy } = violation;
  return objectionBy && !objectionClosedOn && objectionBy >= today ? objectionBy : payBy;
}

export function violationUrgency(violation: Deadlines, today: string): ViolationUrgency {
  const { status, objectionBy, objectionClosedOn, payBy } = violation;
  if (isSettled(violation)) return "settled";
  if (payBy && payBy < today) return "overdue";
  if (status === "objected") return "waiting";

  const deadline = nextViolationDeadline(violation, today);
  if (deadline) return deadline <= addCalendarDays(today, VIOLATION_DUE_SOON_DAYS) ? "due_soon" : "open";
  const pastObjecting = objectionClosedOn || (objectionBy && objectionBy < today);
  return pastObjecting ? "due_soon" : "open";
}

function isSettled({ status }: Deadlines): boolean {
  return status === "paid" || status === "cancelled";
}

export function isSpeeding(description: string | null | undefined): boolean {
  return /سرعة|speed/i.test(description ?? "");
}
