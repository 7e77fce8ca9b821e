import * as z from "zod";
import { count, looseDate, queryNumber, trimmedText, utcDateTime, yearMonth } from "../../../fields.ts";
import { StockAgeBasisSchema } from "../../stock-age.ts";
import { DEAD_STOCK_STATUSES, MATCH_STRENGTHS, PROFILE_CLARITIES } from "./dead-stock.ts";
import { SUBSTITUTE_REASONS } from "./substitutes.ts";

const positiveCount = z.int().positive();

export const ItemProfileSchema = z.object({
  head: z.string().nullable(),
  type: z.string().nullable(),
  sizes: z.array(z.string()),
  attributes: z.array(z.string()),
  colors: z.array(z.string()),
  clarity: z.enum(PROFILE_CLARITIES),
});

export const DeadStockQuerySchema = z.object({
  status: z.enum([...DEAD_STOCK_STATUSES, "all"]).default("ready"),
  q: trimmedText(0, 80).optional(),
  page: queryNumber(z.int().min(1).max(1000)).default(1),
  pageSize: queryNumber(z.int().min(1).max(100)).default(25),
});
export type DeadStockQuery = z.infer<typeof DeadStockQuerySchema>;

const namedItem = {
  itemCode: z.string(),
  nameAr: z.string(),
  nameEn: z.string().nullable(),
  unit: z.string().nullable(),
};
const match = {
  confidence: z.number().min(0).max(1),
  strength: z.enum(MATCH_STRENGTHS),
  reasons: z.array(z.enum(SUBSTITUTE_REASONS)),
};

/** A selling item whose buyers could be offered the dead one. */
export const DeadStockTargetSchema = z.object({
  ...namedItem,
  price: z.number().nullable(),
  s6: z.number(),
  ...match,
  offer: z.number(),
});
export type DeadStockTarget = z.infer<typeof DeadStockTargetSchema>;

export const DeadStockRowSchema = z.object({
  ...namedItem,
  category: z.string().nullable(),
  status: z.enum(DEAD_STOCK_STATUSES),
  idleMonths: count,
  lastSaleMonth: yearMonth.nullable(),
  available: z.number(),
  ageBases: z.array(StockAgeBasisSchema).optional(),
  value: z.number(),
  price: z.number().nullable(),
  cost: z.number().nullable(),
  profile: ItemProfileSchema,
  targets: z.array(DeadStockTargetSchema).max(10),
  /** How much of it was older than 120 days on that date. */
  aging: z.object({ asOf: looseDate, over120: z.number() }).nullable(),
});
export type DeadStockRow = z.infer<typeof DeadStockRowSchema>;

export const DeadStockListSchema = z.object({
  /** The analysis that is shown. */
  run: z.object({ id: z.string(), finishedAt: utcDateTime, anchorMonth: yearMonth }).nullable(),
  summary: z.object({
    items: count,
    value: z.number(),
    ready: count,
    readyValue: z.number(),
    noMatch: count,
    noPrice: count,
    pairs: count,
  }),
  items: z.array(DeadStockRowSchema),
  total: count,
  page: positiveCount,
  pageSize: positiveCount,
  discount: z.number(),
});
export type DeadStockList = z.infer<typeof DeadStockListSchema>;

/** Dead stock offered in place of what a line of a quote asks for. */
export const DeadStockAlternativeSchema = z.object({
  ...namedItem,
  available: z.number(),
  listPrice: z.number().nullable(),
  costFloor: z.number().nullable(),
  offerPrice: z.number().nullable(),
  saving: z.number().nullable(),
  basis: z.enum(["discount", "cost_floor"]).nullable(),
  idleMonths: count,
  ...match,
});
export type DeadStockAlternative = z.infer<typeof DeadStockAlternativeSchema>;
