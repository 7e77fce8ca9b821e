import * as z from "zod";
import { calendarDate, codeText, uuid } from "../../fields.ts";

export const DispatchDayPlanInputSchema = z.strictObject({
  branchCode: codeText,
  date: calendarDate,
  action: z.enum(["open", "replan", "publish"]),
});
export type DispatchDayPlanInput = z.infer<typeof DispatchDayPlanInputSchema>;

/** Why an order is not on a trip. The planner finds only "vehicle" and "driver" by itself. */
const WAITING_REASONS = ["site", "load", "vehicle", "driver", "replan"] as const;
export type WaitingReason = (typeof WAITING_REASONS)[number];

const plannedStop = z.object({
  id: uuid,
  number: z.string(),
  area: z.string(),
  customerName: z.string().nullable(),
  customerNameEn: z.string().nullable(),
  promisedDate: calendarDate.nullable(),
  /** The places in the delivery order and in the loading order. */
  sequence: z.int(),
  loadPosition: z.int(),
});

/** A branch's delivery day: its trips, and the orders that must wait. */
export const DispatchDayPlanSchema = z.object({
  branchCode: z.string(),
  date: calendarDate,
  published: z.boolean(),
  trips: z.array(
    z.object({
      id: uuid,
      published: z.boolean(),
      truckCode: z.string(),
      driverCode: z.string(),
      driverName: z.string(),
      driverNameEn: z.string().nullish(),
      /** Where the order of the stops comes from: the roads, straight lines, or a trip that was there before. */
      source: z.enum(["google", "straight_line", "existing"]),
      stops: z.array(plannedStop),
    }),
  ),
  waiting: z.array(z.object({ key: z.string(), number: z.string(), reason: z.enum(WAITING_REASONS) })),
});
export type DispatchDayPlan = z.infer<typeof DispatchDayPlanSchema>;
