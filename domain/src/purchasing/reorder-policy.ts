import * as z from "zod";
import { count, utcDateTime } from "../fields.ts";

export const ABC_CLASSES = ["A", "B", "C", "D"] as const;
export type AbcClass = (typeof ABC_CLASSES)[number];

export const SERVICE_LEVELS = [0.5, 0.8, 0.85, 0.9, 0.95, 0.975, 0.99] as const;
export type ServiceLevel = (typeof SERVICE_LEVELS)[number];

/** How an item's order-up-to level was reached. `policy` is false for the plain one-month rule. */
export const ReorderPolicySchema = z.object({
  policy: z.boolean(),
  abc: z.enum(ABC_CLASSES).nullable(),
  leadTimeDays: count,
  leadSource: z.enum(["supplier", "default", "none"]),
  reviewDays: count,
  coverMonths: z.number(),
  cycleQty: z.number(),
  serviceLevel: z.literal(SERVICE_LEVELS).nullable(),
  sigma: z.number().nullable(),
  safetyQty: z.number(),
  safetyCapped: z.boolean(),
  buffer: z.enum(["safety", "minimum", "none"]),
  target: z.number(),
});
export type ReorderPolicy = z.infer<typeof ReorderPolicySchema>;

/** What a supplier was already asked for, and since when. */
export const OnOrderSchema = z.object({
  qty: z.number().positive(),
  sentAt: utcDateTime,
});
export type OnOrder = z.infer<typeof OnOrderSchema>;
