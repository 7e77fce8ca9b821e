import { addDays, HOUR_MS } from "./days.ts";
import { SUPPLIER_DELIVERY_RULES, type SupplierDeliveryStatus } from "./delivery-rules.ts";

const { checkHours, claimDays, invoiceDays, climbStepHours, maxLevel } = SUPPLIER_DELIVERY_RULES;

export const checkDueAt = (arrivedAt: Date, hours: number = checkHours) =>
  new Date(arrivedAt.getTime() + hours * HOUR_MS);
export const claimDueAt = (checkedAt: Date, days: number = claimDays) => addDays(checkedAt, days);
export const invoiceDueAt = (arrivedAt: Date) => addDays(arrivedAt, invoiceDays);

/** The level that late work has reached: 0 before it is due, 1 from that instant on, one more with each step. */
export function climbLevel(
  dueAt: Date,
  now: Date,
  stepHours: number = climbStepHours,
  topLevel: number = maxLevel,
): number {
  const late = now.getTime() - dueAt.getTime();
  return late < 0 ? 0 : Math.min(topLevel, 1 + Math.floor(late / (stepHours * HOUR_MS)));
}

/** The level whose people answer: the lowest from `level` up that has any. */
export function answerableLevel(level: number, staffed: readonly number[]): number | null {
  const able = staffed.filter((other) => other >= level);
  return able.length > 0 ? Math.min(...able) : null;
}

export type ClockedDelivery = {
  status: SupplierDeliveryStatus;
  checkDueAt: Date;
  checkedAt: Date | null;
};
export type DeliveryClock = { kind: "check" | "claim"; dueAt: Date; late: boolean; level: number };

/** What a delivery waits for and when that is due; null when it waits for nothing. */
export function deliveryClock(delivery: ClockedDelivery, now: Date): DeliveryClock | null {
  if (delivery.status === "awaiting_check") return clockOf("check", delivery.checkDueAt, now);
  if (delivery.status !== "short" || !delivery.checkedAt) return null;
  return clockOf("claim", claimDueAt(delivery.checkedAt), now);
}

function clockOf(kind: DeliveryClock["kind"], dueAt: Date, now: Date): DeliveryClock {
  return { kind, dueAt, late: now >= dueAt, level: climbLevel(dueAt, now) };
}
