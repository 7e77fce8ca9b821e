/*
 * Describes the office's side of captured shops: the filter for the list, the shops with their
 * likely matches and counts, and the request that links a shop to a customer number. The enums for
 * states, contact roles and missing pins or photos are the ones the capture uses, so a new value
 * there is accepted here too.
 */
import * as z from "zod";
import { NO_PHOTO_REASONS } from "../../delivery/vocabulary.ts";
import { codeText, count, offsetDateTime, uuid } from "../../fields.ts";
import { CUSTOMER_STATUSES } from "../../foundation/vocabularies.ts";
import { ShopKnownSchema } from "./shop-facts.ts";
import { PROSPECT_TYPES, SHOP_CONTACT_ROLES, SHOP_NO_PIN_REASONS, SHOP_STATES } from "./visit-vocabulary.ts";

/**
 * "all" is added for the filter alone and is no state a shop can have. A query without a state
 * asks for "new".
 */
export const NewShopsQuerySchema = z.object({ state: z.enum([...SHOP_STATES, "all"]).default("new") });
export type NewShopsQuery = z.infer<typeof NewShopsQuerySchema>;

/** A customer that may be the same place as a new shop. */
export const NewShopLikelyMatchSchema = z.object({
  customerNo: z.string(),
  name: z.string(),
  nameEn: z.string().nullish(),
  district: z.string().nullable(),
  districtEn: z.string().nullish(),
  status: z.enum(CUSTOMER_STATUSES),
  by: z.enum(["mobile", "pin", "name"]),
  distanceM: count.nullable(),
});
/**
 * Unlike a match found while capturing, one listed here may also rest on the name.
 */
export type NewShopLikelyMatch = z.infer<typeof NewShopLikelyMatchSchema>;

/** A captured shop as the office reviews it. */
export const NewShopSchema = z.object({
  id: uuid,
  shopNo: z.string(),
  name: z.string(),
  nameEn: z.string().nullish(),
  mobile: z.string().nullable(),
  contactName: z.string().nullable(),
  contactNameEn: z.string().nullish(),
  contactRole: z.enum(SHOP_CONTACT_ROLES).nullable(),
  lat: z.number().nullable(),
  lng: z.number().nullable(),
  accuracyM: z.number().nullable(),
  noPinReason: z.enum(SHOP_NO_PIN_REASONS).nullable(),
  photoUrl: z.string().nullable(),
  noPhotoReason: z.enum(NO_PHOTO_REASONS).nullable(),
  capturedAt: offsetDateTime,
  salesman: z.object({ id: uuid.nullable(), name: z.string().nullable(), nameEn: z.string().nullish() }),
  prospectType: z.enum(PROSPECT_TYPES).nullish(),
  state: z.enum(SHOP_STATES),
  customerNo: z.string().nullable(),
  customerName: z.string().nullable(),
  customerNameEn: z.string().nullish(),
  visits: count,
  lastVisitAt: offsetDateTime.nullable(),
  known: ShopKnownSchema.extend({ ratingNote: z.string().nullable() }),
  flags: z.object({ noMobile: z.boolean(), noPin: z.boolean(), noPhoto: z.boolean() }),
  notSameAs: z.array(z.string()),
  matches: z.array(NewShopLikelyMatchSchema).max(8),
});
/**
 * The reasons for a missing pin or photo are not tied to the position or the photo here; the
 * capture enforces that. `flags` are fields of their own, so whoever builds a shop has to keep
 * them in step with its values.
 */
export type NewShop = z.infer<typeof NewShopSchema>;

/**
 * The counts are separate from `shops`, so they need not add up to the length of the list, which
 * holds at most 500.
 */
export const NewShopsSchema = z.object({
  counts: z.object({ new: count, linked: count, kept: count }),
  shops: z.array(NewShopSchema).max(500),
});
export type NewShops = z.infer<typeof NewShopsSchema>;

/**
 * Strict, so the request carries the customer number and nothing else; the shop has to be named
 * outside this body.
 */
export const LinkShopSchema = z.strictObject({ customerNo: codeText });
export type LinkShop = z.infer<typeof LinkShopSchema>;
