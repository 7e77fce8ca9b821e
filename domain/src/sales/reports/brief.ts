/*
 * Shapes the owner's brief as a short stack of cards. A card carries a message key with parameters
 * instead of finished text, an optional metric with its unit, and up to five items.
 */
import * as z from "zod";
import { itemNames, utcDateTime, yearMonth } from "../../fields.ts";

/** One thing the owner should know today. */
export const BriefCardSchema = z.object({
  id: z.string(),
  kind: z.enum([
    "running_out",
    "out_of_stock",
    "stagnant_cash",
    "top_mover",
    "falling_item",
    "reorder_cost",
    "transfer_opportunity",
    "stale_data",
    "record",
  ]),
  severity: z.enum(["info", "success", "warning", "danger"]),
  priority: z.int(),
  messageKey: z.string(),
  params: z.record(z.string(), z.union([z.string(), z.number()])),
  metric: z.object({ value: z.number(), unit: z.enum(["SAR", "items", "pct", "days", "qty"]) }).nullable(),
  items: z.array(z.object({ ...itemNames, value: z.number() })).max(5),
  href: z.string(),
});
export type BriefCard = z.infer<typeof BriefCardSchema>;

/**
 * A ninth card fails the parse and isn't cut off, so choose the cards before building the brief.
 */
export const BriefSchema = z.object({
  generatedAt: utcDateTime,
  anchorMonth: yearMonth,
  dataAsOf: utcDateTime.nullable(),
  cards: z.array(BriefCardSchema).max(8),
});
export type Brief = z.infer<typeof BriefSchema>;
