import * as z from "zod";
import { queryNumber, utcDateTime, yearMonth } from "../../../fields.ts";
import { SUBSTITUTE_REASONS, SUBSTITUTE_RULES } from "./substitutes.ts";

export const SubstitutesQuerySchema = z.object({
  qty: queryNumber(z.number().positive().max(1_000_000)).default(1),
});
export type SubstitutesQuery = z.infer<typeof SubstitutesQuerySchema>;

export const SubstituteSchema = z.object({
  itemCode: z.string(),
  nameAr: z.string(),
  nameEn: z.string().nullable(),
  unit: z.string().nullable(),
  kind: z.enum(["dead", "overstock"]),
  available: z.number(),
  cost: z.number().nullable(),
  listPrice: z.number(),
  offerPrice: z.number(),
  sellQty: z.number(),
  lastSaleMonth: yearMonth.nullable(),
  stockValue: z.number(),
  confidence: z.number().min(0).max(1),
  expectedValue: z.number(),
  reasons: z.array(z.enum(SUBSTITUTE_REASONS)),
});
export type Substitute = z.infer<typeof SubstituteSchema>;

/** What could be offered in place of one wanted item. */
export const SubstitutesSchema = z.object({
  item: z.object({
    itemCode: z.string(),
    nameAr: z.string(),
    nameEn: z.string().nullable(),
    unit: z.string().nullable(),
    category: z.string().nullable(),
    price: z.number().nullable(),
    available: z.number(),
    deadStock: z.boolean(),
  }),
  qty: z.number().positive(),
  /** The month against which idleness is counted. */
  anchorMonth: yearMonth,
  substitutes: z.array(SubstituteSchema).max(SUBSTITUTE_RULES.maxResults),
  generatedAt: utcDateTime,
});
export type Substitutes = z.infer<typeof SubstitutesSchema>;
