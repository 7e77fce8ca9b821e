/*
 * Describes how a shop that is not yet a customer is captured, corrected, withdrawn, restored and
 * looked up among known places. The capture and the lookup are each checked in two stages: a
 * strict object checks the single fields, then a list of rules compares fields with each other and
 * reports under the field each rule names. The remaining schemas give the shapes of single
 * requests, results and lists.
 */
import * as z from "zod";
import { NO_PHOTO_REASONS, POD_PHOTO_MAX_BYTES } from "../../delivery/vocabulary.ts";
import {
  afterFields,
  count,
  latitude,
  longitude,
  offsetDateTime,
  type RecordRule,
  reportBroken,
  trimmedText,
  uuid,
} from "../../fields.ts";
import { ShopKnownSchema } from "./shop-facts.ts";
import { lacksPositionOrReason } from "./visit-answers.ts";
import { PROSPECT_TYPES, SHOP_CONTACT_ROLES, SHOP_NO_PIN_REASONS, SHOP_STATES } from "./visit-vocabulary.ts";

const shopName = trimmedText(1, 120);

/**
 * Strict, so an unknown key fails the capture. Nullable fields have to be sent, as null when there
 * is no value; `prospectType` may be left out, and a missing `notSameAs` becomes an empty list.
 */
const captureFields = z.strictObject({
  clientId: uuid,
  capturedAt: offsetDateTime,
  name: shopName,
  prospectType: z.enum(PROSPECT_TYPES).nullish(),
  /** The shop's mobile number as typed, which may be any text. */
  mobile: trimmedText(1, 20).nullable(),
  contactName: trimmedText(1, 80).nullable(),
  contactRole: z.enum(SHOP_CONTACT_ROLES).nullable(),
  lat: latitude.nullable(),
  lng: longitude.nullable(),
  accuracyM: z.number().min(0).nullable(),
  noPinReason: z.enum(SHOP_NO_PIN_REASONS).nullable(),
  photoClientId: uuid.nullable(),
  noPhotoReason: z.enum(NO_PHOTO_REASONS).nullable(),
  /** Numbers of similar places that the representative marked as different ones. */
  notSameAs: z.array(trimmedText(1, 40)).max(8).default([]),
});
export type NewShopCapture = z.infer<typeof captureFields>;

/**
 * Broken rules are reported together and in this order, so moving an entry changes the order of
 * the messages.
 */
const captureRules: RecordRule<NewShopCapture>[] = [
  {
    field: "noPinReason",
    message: "Provide a position with its accuracy, or the reason there is no pin",
    // A pin together with a reason is refused, and so is a pin without its accuracy.
    broken: (shop) => lacksPositionOrReason(shop, shop.noPinReason),
  },
  {
    field: "noPhotoReason",
    message: "Provide a photo, or the reason there is none",
    // Broken when both are null or both are set, so exactly one has to be given. No photo with the
    // reason "photo_not_allowed" compares true with false and passes.
    broken: (shop) => (shop.photoClientId === null) === (shop.noPhotoReason === null),
  },
  {
    field: "contactRole",
    message: "A role needs a name",
    // Works in one direction: a name without a role is accepted.
    broken: (shop) => shop.contactRole !== null && shop.contactName === null,
  },
];

/** A place that is not yet a customer, as captured in the field. */
export const NewShopCaptureSchema = captureFields.superRefine(reportBroken(captureRules), afterFields);

/**
 * `withdrawn` is true or absent; an explicit false does not parse.
 */
export const CapturedShopSchema = z.object({
  /** Present only on a withdrawn shop. */
  withdrawn: z.literal(true).optional(),
  withdrawalRevision: uuid.optional(),
  id: uuid,
  clientId: uuid,
  shopNo: z.string(),
  prospectType: z.enum(PROSPECT_TYPES).nullish(),
  state: z.enum(SHOP_STATES),
  customerNo: z.string().nullable(),
});
export type CapturedShop = z.infer<typeof CapturedShopSchema>;

/**
 * Both names follow the same limits as the captured name, 1 to 120 characters.
 */
export const ShopNameCorrectionSchema = z.strictObject({
  operationId: uuid,
  /** The name the sender last saw. */
  expectedName: shopName,
  name: shopName,
});
export type ShopNameCorrection = z.infer<typeof ShopNameCorrectionSchema>;

export const ShopNameResultSchema = z.object({ name: shopName });
export type ShopNameResult = z.infer<typeof ShopNameResultSchema>;

/**
 * `expectedRevision` may be null but not left out, so the sender has to state that it saw no
 * revision.
 */
export const ShopVisibilityChangeSchema = z.strictObject({
  operationId: uuid,
  /** The revision the sender last saw; null when the shop was never withdrawn or restored. */
  expectedRevision: uuid.nullable(),
  action: z.enum(["withdraw", "restore"]),
});
export type ShopVisibilityChange = z.infer<typeof ShopVisibilityChangeSchema>;

export const ShopVisibilityResultSchema = z.object({ withdrawn: z.boolean(), revision: uuid.nullable() });
export type ShopVisibilityResult = z.infer<typeof ShopVisibilityResultSchema>;

/**
 * The photo has its own `clientId` beside the one of its shop. An empty photo is refused, as
 * `bytes` starts at 1.
 */
export const ShopPhotoUploadRequestSchema = z.strictObject({
  clientId: uuid,
  shopClientId: uuid,
  bytes: z.int().min(1).max(POD_PHOTO_MAX_BYTES),
  capturedAt: offsetDateTime,
});
export type ShopPhotoUploadRequest = z.infer<typeof ShopPhotoUploadRequestSchema>;

/**
 * Missing fields turn into null before the rules run, so the rules need to compare with null alone
 * and an empty request reaches them as three nulls.
 */
const checkFields = z.strictObject({
  mobile: trimmedText(1, 20).nullable().default(null),
  lat: latitude.nullable().default(null),
  lng: longitude.nullable().default(null),
});
export type ShopCheckRequest = z.infer<typeof checkFields>;

const checkRules: RecordRule<ShopCheckRequest>[] = [
  {
    field: "lat",
    message: "A position has both parts",
    // Broken when exactly one of the two is null: a latitude of 24.7 without a longitude gives
    // true.
    broken: ({ lat, lng }) => (lat === null) !== (lng === null),
  },
  {
    field: "mobile",
    message: "Nothing to check",
    // The latitude stands for the whole position, since the rule above already demands both parts.
    // A request with a longitude alone therefore gets both messages.
    broken: ({ mobile, lat }) => mobile === null && lat === null,
  },
];

/** Asks whether a mobile or a position already belongs to a known place. */
export const ShopCheckRequestSchema = checkFields.superRefine(reportBroken(checkRules), afterFields);

/**
 * `by` names what matched, the mobile or the pin. `distanceM` has to be present but may be null.
 */
export const ShopMatchSchema = z.object({
  kind: z.enum(["customer", "shop"]),
  number: z.string(),
  name: z.string(),
  nameEn: z.string().nullish(),
  district: z.string().nullable(),
  districtEn: z.string().nullish(),
  by: z.enum(["mobile", "pin"]),
  distanceM: count.nullable(),
});
export type ShopMatch = z.infer<typeof ShopMatchSchema>;

/**
 * A ninth match makes the parse fail; it is not cut off, so whoever builds the list has to limit
 * it first.
 */
export const ShopCheckSchema = z.object({ matches: z.array(ShopMatchSchema).max(8) });
export type ShopCheck = z.infer<typeof ShopCheckSchema>;

/**
 * The position is a plain nullable pair here, without the range checks and the rules of a new
 * capture.
 */
export const MyShopSchema = z.object({
  withdrawalRevision: uuid.nullish(),
  clientId: uuid,
  shopNo: z.string(),
  name: z.string(),
  nameEn: z.string().nullish(),
  prospectType: z.enum(PROSPECT_TYPES).nullish(),
  state: z.enum(SHOP_STATES),
  customerNo: z.string().nullable(),
  lat: z.number().nullable(),
  lng: z.number().nullable(),
  capturedAt: offsetDateTime,
  lastVisitAt: offsetDateTime.nullable(),
  known: ShopKnownSchema,
});
export type MyShop = z.infer<typeof MyShopSchema>;

/**
 * More than 500 shops fail the parse as a whole.
 */
export const MyShopsSchema = z.object({ shops: z.array(MyShopSchema).max(500) });
export type MyShops = z.infer<typeof MyShopsSchema>;
