import * as z from "zod";
import {
  QuoteCandidateSchema,
  QuoteDraftSchema,
  QuoteItemSchema,
  QuoteLineSchema,
  QuoteSuggestionSchema,
} from "./draft-records.ts";
import { PriceGuidanceSchema } from "./pricing/price-records.ts";

// Sales representatives see no costs, floors or other customers' prices: each record names what it keeps, so that
// a field added to the draft stays out of theirs.

const salesItem = QuoteItemSchema.pick({
  itemCode: true,
  nameAr: true,
  nameEn: true,
  unit: true,
  category: true,
  status: true,
  available: true,
  elsewhere: true,
}).extend({
  price: PriceGuidanceSchema.pick({ list: true, last: true, lastDate: true, suggested: true }),
});

const salesLine = QuoteLineSchema.pick({
  index: true,
  sourceLine: true,
  matchText: true,
  raw: true,
  group: true,
  qty: true,
  unit: true,
  status: true,
  notes: true,
  short: true,
  reading: true,
  aiNote: true,
  question: true,
  priceCheck: true,
}).extend({ item: salesItem.nullable(), candidates: z.array(QuoteCandidateSchema) });

const salesSuggestion = QuoteSuggestionSchema.pick({
  kind: true,
  forLines: true,
  qty: true,
  rule: true,
}).extend({ item: salesItem });

/**
 * A quote draft as a sales representative gets it. Each price goes through `maskGuidance` first: the schema drops the
 * floors, but not a suggested price that repeats one. Then sum the totals anew, or they tell the floor.
 */
export const SalesQuoteDraftSchema = QuoteDraftSchema.pick({
  customer: true,
  skipped: true,
  totals: true,
  vatRate: true,
  generatedAt: true,
}).extend({
  lines: z.array(salesLine),
  suggestions: z.array(salesSuggestion),
  ai: z.object({ readId: z.string(), questions: z.array(z.string()), missed: z.array(salesLine) }).nullable(),
});
export type SalesQuoteDraft = z.infer<typeof SalesQuoteDraftSchema>;
