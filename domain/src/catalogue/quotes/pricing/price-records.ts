import * as z from "zod";
import { count } from "../../../fields.ts";

/** Where a suggested price comes from, the best source first. */
export const PRICE_BASES = ["last", "discount", "list", "floor"] as const;
export type PriceBasis = (typeof PRICE_BASES)[number];

export const PRICE_CHECKS = ["ok", "under_floor", "unknown"] as const;
export type PriceCheck = (typeof PRICE_CHECKS)[number];

const amount = z.number().nullable();

/** What `priceGuidance` found; without cost floor and floor for those who may not see costs. */
export const PriceGuidanceSchema = z.object({
  list: amount,
  last: amount,
  lastDate: z.string().nullable(),
  usualDiscount: amount,
  /** What other customers paid. */
  range: z.object({ low: z.number(), median: z.number(), high: z.number(), customers: count }).nullable(),
  sold: z
    .object({
      last: z.number(),
      lastDate: z.string(),
      average: z.number(),
      bills: count,
      salesmen: count,
    })
    .nullish(),
  costFloor: z.number().nullish(),
  floor: amount,
  suggested: amount,
  basis: z.enum(PRICE_BASES).nullable(),
});
export type PriceGuidance = z.infer<typeof PriceGuidanceSchema>;
