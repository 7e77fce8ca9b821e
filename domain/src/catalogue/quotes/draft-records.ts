/*
 * Defines the quote draft and the requests around it as Zod schemas, from which the types are
 * inferred. A draft is asked for with a text, an earlier read or chosen items, and comes back as
 * lines with their items and candidates, suggestions, totals and what the AI model added. The
 * choice and check records serve the step after that, when a text is tied to an item or the
 * matches are looked at again. Limits and word lists come from the modules that own them, so a
 * value added there is accepted here too.
 */
import * as z from "zod";
import { afterFields, codeText, count, itemNames, trimmedText, utcDateTime, uuid } from "../../fields.ts";
import { ITEM_STATUSES } from "../../foundation/vocabularies.ts";
import { READ_CONFIDENCES, READ_LIMITS } from "../masking/reading.ts";
import { MATCH_REASONS } from "./matching/score-entry.ts";
import { QUOTE_UNIT_KEYS } from "./names/vocabulary.ts";
import { DeadStockAlternativeSchema } from "./offers/dead-stock-records.ts";
import { DEAD_STOCK_RULES } from "./offers/dead-stock.ts";
import { KIT_RULE_IDS } from "./offers/kits.ts";
import { SUBSTITUTE_REASONS } from "./offers/substitutes.ts";
import { PRICE_CHECKS, PriceGuidanceSchema } from "./pricing/price-records.ts";
import { LINE_NOTES } from "./reading/line.ts";
import { QUOTE_RULES } from "./rules.ts";

export const QUOTE_LINE_STATUSES = ["matched", "choose", "ambiguous", "none", "chosen"] as const;
export type QuoteLineStatus = (typeof QUOTE_LINE_STATUSES)[number];

/**
 * The notes of the line reader are spread in first, so whatever it can note is also valid on a
 * quote line. A new note that arises only later belongs in this list.
 */
export const QUOTE_LINE_NOTES = [
  ...LINE_NOTES,
  "unit_differs",
  "pack_unit",
  "dozen_pieces",
  "inactive",
  "ai_unsure",
  "readings_differ",
  "ai_only",
  "learned",
] as const;
export type QuoteLineNote = (typeof QUOTE_LINE_NOTES)[number];

export const QUOTE_SUGGESTION_KINDS = ["companion", "kit", "substitute"] as const;
/** Who read a line out of the request: the rules or the AI model. */
export const QUOTE_READINGS = ["rules", "ai"] as const;

const lineNumber = z.int().positive();
/**
 * Zero is refused, so a line can't stand for "none wanted". There is no upper limit here; the
 * draft request adds its own.
 */
const qty = z.number().positive();
/**
 * Null has to be given for an unknown amount, since a missing key fails. Zero is a real amount and
 * must not be read as unknown.
 */
const amount = z.number().nullable();
const { displayCandidates, maxLines, maxSuggestions } = QUOTE_RULES;

export const QuoteItemSchema = z.object({
  ...itemNames,
  unit: z.string().nullable(),
  category: z.string().nullable(),
  status: z.enum(ITEM_STATUSES),
  available: z.number(),
  elsewhere: amount,
  price: PriceGuidanceSchema,
});
export type QuoteItem = z.infer<typeof QuoteItemSchema>;

/**
 * The optional fields may be missing altogether, and `price` may be missing or null, so code that
 * reads it has to allow for both. A score lies from 0 to 1 with both ends included: 1 passes and
 * 1.01 fails the whole draft that holds it.
 */
export const QuoteCandidateSchema = z.object({
  ...itemNames,
  unit: z.string().nullable(),
  available: z.number(),
  kind: z.enum(["exact", "near", "guess"]).optional(),
  why: z.string().optional(),
  price: z.number().nullish(),
  stock: z.number().optional(),
  score: z.number().min(0).max(1),
  reasons: z.array(z.enum(MATCH_REASONS)),
});
export type QuoteCandidate = z.infer<typeof QuoteCandidateSchema>;

/**
 * The fields with a default may be missing from the input, so a line stored or sent without them
 * still parses: `reading` becomes "rules" and `alternatives` an empty list. A default only stands
 * in for a missing value; null for `alternatives` or `reading` is refused. The fields that are
 * merely optional stay missing after parsing.
 */
export const QuoteLineSchema = z.object({
  index: z.int(),
  /** The line of the request text. */
  sourceLine: lineNumber.optional(),
  raw: z.string().nullable(),
  matchText: z.string().optional(),
  /** The customer's project that the line is for. */
  group: z.string().nullable(),
  qty,
  unit: z.enum(QUOTE_UNIT_KEYS).nullable(),
  status: z.enum(QUOTE_LINE_STATUSES),
  item: QuoteItemSchema.nullable(),
  candidates: z.array(QuoteCandidateSchema).max(displayCandidates),
  notes: z.array(z.enum(QUOTE_LINE_NOTES)),
  /** Whether there is less in stock than asked for. */
  short: z.boolean(),
  reading: z.enum(QUOTE_READINGS).default("rules"),
  aiNote: z.string().nullable().default(null),
  question: z.string().nullable().default(null),
  alternatives: z.array(DeadStockAlternativeSchema).max(DEAD_STOCK_RULES.maxPerLine).default([]),
  priceCheck: z.enum(PRICE_CHECKS).nullable().default(null),
});
/**
 * This is the type after parsing, in which the fields with a default are always present, though
 * the input may lack them.
 */
export type QuoteLine = z.infer<typeof QuoteLineSchema>;

/** An item proposed beside the lines. */
export const QuoteSuggestionSchema = z.object({
  kind: z.enum(QUOTE_SUGGESTION_KINDS),
  forLines: z.array(z.int()),
  item: QuoteItemSchema,
  qty,
  rule: z.enum(KIT_RULE_IDS).nullable(),
  /** From invoices that hold both items. */
  evidence: z
    .object({ invoices: count, confidence: z.number(), lift: z.number(), ratio: z.number().nullable() })
    .nullable(),
  offerPrice: amount,
  substituteReasons: z.array(z.enum(SUBSTITUTE_REASONS)),
});
export type QuoteSuggestion = z.infer<typeof QuoteSuggestionSchema>;

/**
 * The limits refuse a draft and don't shorten it, so lists have to be cut before they get here.
 * One suggestion more than twice `maxSuggestions` fails everything. A draft without `ai` parses to
 * null there, the same as one for which no AI reading was used.
 */
export const QuoteDraftSchema = z.object({
  customer: z
    .object({ customerNo: z.string(), name: z.string().nullable(), nameEn: z.string().nullish() })
    .nullable(),
  lines: z.array(QuoteLineSchema).max(maxLines),
  /** Texts of the request that gave no line. */
  skipped: z.array(z.string()).max(maxLines),
  suggestions: z.array(QuoteSuggestionSchema).max(2 * maxSuggestions),
  totals: z.object({
    subtotal: z.number(),
    vat: z.number(),
    total: z.number(),
    priced: count,
    unpriced: count,
  }),
  vatRate: z.number(),
  historyMonths: z.int().positive(),
  deadStockDiscount: z.number(),
  generatedAt: utcDateTime,
  ai: z
    .object({
      readId: z.string(),
      /** Questions on the whole request, and one for each line. */
      questions: z.array(z.string()).max(READ_LIMITS.questions + maxLines),
      /** Lines that only the AI model has read. */
      missed: z.array(QuoteLineSchema).max(maxLines),
    })
    .nullable()
    .default(null),
});
export type QuoteDraft = z.infer<typeof QuoteDraftSchema>;

/**
 * The length is counted with the white space around the text, which isn't trimmed away here.
 */
const requestText = z.string().max(20_000);

/**
 * Any one of the three sources is enough, and several may come together. The text is trimmed for
 * the check only, so " 5 " is passed on with its spaces, while " \n" counts as nothing. An empty
 * `items` list counts as nothing too, because its length is 0. A price may be left out or be 0,
 * but a quantity must be above 0 and at most 1,000,000.
 */
export const QuoteDraftRequestSchema = z
  .object({
    customerNo: codeText.nullish(),
    text: requestText.optional(),
    items: z
      .array(
        z.object({
          itemCode: codeText,
          qty: qty.max(1_000_000),
          price: z.number().min(0).max(10_000_000).optional(),
        }),
      )
      .max(maxLines)
      .optional(),
    readId: uuid.optional(),
  })
  .refine(({ text, items, readId }) => Boolean(text?.trim() || items?.length || readId), {
    message: "Send the request text, a read or the chosen items",
    ...afterFields,
  });
export type QuoteDraftRequest = z.infer<typeof QuoteDraftRequestSchema>;

/** Remembers which item a person chose for a text. */
export const QuoteChoiceRequestSchema = z.object({
  raw: trimmedText(1, 20_000),
  matchText: trimmedText(1, 20_000).optional(),
  itemCode: codeText,
});
export type QuoteChoiceRequest = z.infer<typeof QuoteChoiceRequestSchema>;
export const QuoteChoiceResultSchema = z.object({ remembered: z.boolean() });

/** A second look at the matches of a draft, line by line. */
export const QuoteCheckResultSchema = z.object({
  decisions: z
    .array(
      z.object({
        line: lineNumber,
        sourceLine: lineNumber,
        matchText: z.string(),
        itemCode: z.string().nullable(),
        candidates: z.array(QuoteCandidateSchema).max(displayCandidates),
        reason: z.string(),
        question: z.string().nullable(),
        confidence: z.enum(READ_CONFIDENCES),
      }),
    )
    .max(maxLines),
});
export type QuoteCheckResult = z.infer<typeof QuoteCheckResultSchema>;

export const QuoteMatchingSettingsSchema = z.object({ rerankEnabled: z.boolean() });
