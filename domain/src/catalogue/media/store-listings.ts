/*
 * Describes in Zod how listings of the online store are queried, shown with their match and
 * decided on by a person. A listing's own match fields stand apart from its candidates, which
 * carry a score and basis each. The statuses, bases and kinds come from the media vocabulary, so
 * the schemas here follow its lists.
 */
import * as z from "zod";
import { codeText, itemNames, queryNumber, trimmedText } from "../../fields.ts";
import { SALLA_KINDS, SALLA_MATCH_BASES, SALLA_MATCH_STATUSES } from "./media-vocabulary.ts";

const matchStatus = z.enum(SALLA_MATCH_STATUSES);

/**
 * "review", "linked" and "all" are no match statuses, so they must be translated before a
 * comparison with `matchStatus`. A status added to the vocabulary becomes a filter by itself.
 */
export const SALLA_LIST_FILTERS = ["review", "linked", ...SALLA_MATCH_STATUSES, "all"] as const;

export const SallaProductQuerySchema = z.object({
  status: z.enum(SALLA_LIST_FILTERS).default("review"),
  q: trimmedText(0, 80).optional(),
  page: queryNumber(z.int().min(1).max(1000)).default(1),
  pageSize: queryNumber(z.int().min(1).max(100)).default(25),
});
export type SallaProductQuery = z.infer<typeof SallaProductQuerySchema>;

/** A product of the online store or one of its options, with the item that it is tied to. */
export const SallaProductRowSchema = z.object({
  sallaId: z.string(),
  kind: z.enum(SALLA_KINDS),
  /** The product that an option belongs to. */
  parentSallaId: z.string().nullable(),
  name: z.string(),
  nameEn: z.string().nullish(),
  optionName: z.string().nullable(),
  optionValue: z.string().nullable(),
  brand: z.string().nullable(),
  category: z.string().nullable(),
  price: z.number().nullable(),
  available: z.boolean().nullable(),
  sku: z.string().nullable(),
  matchStatus,
  matchBasis: z.enum(SALLA_MATCH_BASES).nullable(),
  matchScore: z.number().nullable(),
  item: z.object(itemNames).nullable(),
  candidates: z.array(z.object({ ...itemNames, score: z.number(), basis: z.enum(SALLA_MATCH_BASES) })),
  thumbUrl: z.string().nullable(),
  mediaCount: z.int(),
  matchedBy: z.string().nullable(),
  matchedAt: z.string().nullable(),
});
export type SallaProductRow = z.infer<typeof SallaProductRowSchema>;

/**
 * `counts` needs an entry for all five statuses, 0 included, because the record is keyed by an
 * enum.
 */
export const SallaProductListSchema = z.object({
  counts: z.record(matchStatus, z.int()),
  total: z.int(),
  page: z.int(),
  pageSize: z.int(),
  rows: z.array(SallaProductRowSchema),
});
export type SallaProductList = z.infer<typeof SallaProductListSchema>;

/** A person's decision on a listing: its item, that none of the candidates fits, or to start again. */
export const SallaMatchSchema = z.union([
  z.object({ itemCode: codeText }),
  z.object({ reject: z.literal(true) }),
  z.object({ reset: z.literal(true) }),
]);
/**
 * A parsed decision holds exactly one of the three keys, since the union drops the rest: `{
 * itemCode: "1001", reject: true }` becomes `{ itemCode: "1001" }`. Testing which key is present
 * tells them apart.
 */
export type SallaMatch = z.infer<typeof SallaMatchSchema>;

/**
 * The three statuses counted are those of `SALLA_OPEN_STATUSES`; confirmed and rejected listings
 * have no count here.
 */
export const SallaRematchResultSchema = z.object({
  checked: z.int(),
  auto: z.int(),
  suggested: z.int(),
  unmatched: z.int(),
});
export type SallaRematchResult = z.infer<typeof SallaRematchResultSchema>;

/**
 * `itemCode` may not be null, so a listing without an item cannot stand in this list.
 */
export const SallaSkuListSchema = z.object({
  rows: z.array(
    z.object({
      sallaId: z.string(),
      kind: z.enum(SALLA_KINDS),
      name: z.string(),
      nameEn: z.string().nullish(),
      optionValue: z.string().nullable(),
      itemCode: z.string(),
      matchStatus,
    }),
  ),
});
export type SallaSkuList = z.infer<typeof SallaSkuListSchema>;
