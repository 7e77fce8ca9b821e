import * as z from "zod";
import { calendarDate, count, queryNumber } from "../../fields.ts";
import { ShopKnownSchema } from "./shop-facts.ts";

export const VisitPlanQuerySchema = z.object({
  date: calendarDate.optional(),
  limit: queryNumber(z.int().min(1).max(100)).default(50),
});
export type VisitPlanQuery = z.infer<typeof VisitPlanQuerySchema>;

/** The customers due for a visit on one day, in the order to show them. */
export const VisitPlanSchema = z.object({
  date: calendarDate,
  /** Counts of everyone who is due; `items` may hold fewer. */
  counts: z.object({ total: z.int(), overdue: z.int(), followUp: z.int(), neverVisited: z.int() }),
  items: z.array(
    z.object({
      customerNo: z.string(),
      name: z.string(),
      nameEn: z.string().nullish(),
      district: z.string().nullable(),
      districtEn: z.string().nullish(),
      reason: z.enum(["follow_up", "cadence", "never_visited"]),
      dueDate: calendarDate.nullable(),
      overdueDays: count,
      nextAction: z.string().nullable(),
      lat: z.number().nullable(),
      lng: z.number().nullable(),
      known: ShopKnownSchema,
    }),
  ),
});
export type VisitPlan = z.infer<typeof VisitPlanSchema>;
export type VisitPlanItem = VisitPlan["items"][number];
