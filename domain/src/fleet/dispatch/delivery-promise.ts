/*
 * Works out the first day on which an order can be delivered and the week a day belongs to, and
 * defines the shapes of cut-offs, late reasons and the report on kept promises. Days stay
 * YYYY-MM-DD text throughout: nextDeliveryDay cuts the day and the time out of the Riyadh ISO
 * text, and weekday reads a day as midnight UTC, so the machine's time zone plays no part.
 */
import * as z from "zod";
import { calendarDate, codeText, trimmedText, utcDateTime, uuid } from "../../fields.ts";
import { riyadhIso } from "../../foundation/riyadh-time.ts";
import { addCalendarDays } from "./calendar-days.ts";

/** The Riyadh time from which an order no longer makes the next delivery day. */
export const DELIVERY_CUTOFF = "16:00";

/**
 * Weekdays below this number, Sunday 0 to Thursday 4, are working days.
 */
const FRIDAY = 5;

/** The first working day on which an order placed now can be delivered. */
export function nextDeliveryDay(orderedAt: Date, cutoff: string = DELIVERY_CUTOFF): string {
  const ordered = riyadhIso(orderedAt);
  const day = ordered.slice(0, 10);
  // Times in HH:MM with leading zeros sort correctly as text. 16:00 is already late, while
  // 15:59:59 is cut to 15:59 and is not.
  const isLate = isWorkingDay(day) && ordered.slice(11, 16) >= cutoff;
  const next = workingDayAfter(day);
  // Late on a Thursday, next is Sunday and the order moves on to Monday.
  return isLate ? workingDayAfter(next) : next;
}

/**
 * Calls itself until the weekend is over, at most three steps: from Thursday over Friday and
 * Saturday to Sunday.
 */
function workingDayAfter(day: string): string {
  const next = addCalendarDays(day, 1);
  return isWorkingDay(next) ? next : workingDayAfter(next);
}

const isWorkingDay = (day: string) => weekday(day) < FRIDAY;

/** Delivery weeks begin on Sunday and are named by it. */
export function deliveryWeek(day: string): string {
  return addCalendarDays(day, -weekday(day));
}

/** 0 for Sunday to 6 for Saturday. */
const weekday = (day: string) => new Date(day).getUTCDay();

export const DeliveryPromiseQuery = z.object({
  branchCode: codeText.optional(),
  week: calendarDate.optional(),
});
export type DeliveryPromiseQuery = z.infer<typeof DeliveryPromiseQuery>;

/**
 * The pattern insists on two-digit hours because nextDeliveryDay compares text: "9:00" would sort
 * after "16:00".
 */
export const DeliveryCutoffSchema = z.strictObject({
  branchCode: codeText,
  cutoff: z.string().regex(/^(?:[01]\d|2[0-3]):[0-5]\d$/),
});
export type DeliveryCutoff = z.infer<typeof DeliveryCutoffSchema>;

export const DeliveryLateReasonSchema = z.strictObject({ reason: trimmedText(1, 500) });
export type DeliveryLateReason = z.infer<typeof DeliveryLateReasonSchema>;

/** How well the promised days are kept. */
export const DeliveryPromiseReportSchema = z.object({
  latestImport: utcDateTime.nullable(),
  branches: z.array(DeliveryCutoffSchema.extend({ twoPersonLoading: z.boolean() })),
  alerts: z.array(
    z.object({
      id: uuid,
      number: z.string(),
      branchCode: z.string().nullable(),
      due: calendarDate,
      kind: z.enum(["late", "at_risk"]),
      reason: z.string().nullable(),
    }),
  ),
  invoiceIssues: z.array(
    z.object({
      number: z.string(),
      invoice: z.string(),
      issue: z.enum(["amount", "customer", "missing", "duplicate"]),
    }),
  ),
  rates: z.array(
    z.object({
      week: calendarDate,
      group: z.enum(["branch", "driver", "salesman"]),
      name: z.string().nullable(),
      nameEn: z.string().nullable(),
      due: z.int(),
      onTime: z.int(),
      percent: z.number(),
    }),
  ),
});
export type DeliveryPromiseReport = z.infer<typeof DeliveryPromiseReportSchema>;
