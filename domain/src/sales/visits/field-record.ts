/*
 * Checks what is sent to correct a shop's or customer's record and describes the record that is
 * read back. Contacts, profile and visits each have a strict input, which refuses unknown fields,
 * and a looser form for reading. A visit is read with its revision, and a correction names the
 * revision its sender saw. Corrections must also pass rules that compare several answers with each
 * other.
 */
import * as z from "zod";
import { withoutDirectionMarks } from "../../direction-marks.ts";
import {
  afterFields,
  calendarDate,
  count,
  latitude,
  longitude,
  reportBroken,
  trimmedText,
  uuid,
} from "../../fields.ts";
import { FieldMobileSchema } from "./field-mobile.ts";
import { ShopKnownSchema } from "./shop-facts.ts";
import { complaintDisagrees, followUpDateDisagrees, nextStepDisagrees } from "./visit-answers.ts";
import { PriceComplaintSchema } from "./visit-capture.ts";
import {
  PROSPECT_TYPES,
  SHOP_CONTACT_ROLES,
  SHOP_PIN_MAX_ACCURACY_M,
  UNHAPPY_REASONS,
  VISIT_NEXT_STEPS,
  VISIT_OUTCOMES,
} from "./visit-vocabulary.ts";

/** Names a captured shop by its id or a customer by number. */
export const FieldRecordParamsSchema = z
  .object({ kind: z.enum(["shop", "customer"]), key: trimmedText(1, 64) })
  .refine(({ kind, key }) => kind === "customer" || uuid.safeParse(key).success, {
    ...afterFields,
    path: ["key"],
    message: "Invalid shop identifier",
  });
export type FieldRecordParams = z.infer<typeof FieldRecordParamsSchema>;

/**
 * Looser than the input: a saved mobile number or address that the input would refuse can still be
 * read.
 */
export const FieldContactSchema = z.object({
  id: uuid,
  name: z.string().nullable(),
  nameEn: z.string().nullish(),
  role: z.enum(SHOP_CONTACT_ROLES).nullable(),
  mobile: z.string().nullable(),
  email: z.string().nullable(),
});
export type FieldContact = z.infer<typeof FieldContactSchema>;

/**
 * `mobile` may be left out, but `email` must be sent, as null if there is none. Direction marks
 * and outer blanks are removed before `pipe` hands the text to the address check, so a pasted
 * address isn't refused for characters nobody sees.
 */
export const FieldContactInputSchema = z.strictObject({
  /** The contact's id; a new contact gets a new one. */
  id: uuid,
  name: trimmedText(1, 80).nullable(),
  role: z.enum(SHOP_CONTACT_ROLES).nullable(),
  mobile: FieldMobileSchema.nullish(),
  email: z.string().overwrite(withoutDirectionMarks).trim().pipe(z.email().max(254)).nullable(),
});
export type FieldContactInput = z.infer<typeof FieldContactInputSchema>;

/**
 * Used both in the record that is read and in the profile that is sent, so a change here affects
 * both.
 */
export const FieldFactsSchema = ShopKnownSchema.extend({ ratingNote: trimmedText(0, 200).nullable() });
export type FieldFacts = z.infer<typeof FieldFactsSchema>;

/**
 * A pin whose `accuracyM` is above the limit fails the whole profile; it isn't dropped while the
 * rest is kept.
 */
export const FieldProfileInputSchema = z.strictObject({
  ...FieldFactsSchema.shape,
  /** Without a pin, the saved one stays as it is. */
  pin: z
    .object({ lat: latitude, lng: longitude, accuracyM: z.number().min(0).max(SHOP_PIN_MAX_ACCURACY_M) })
    .optional(),
  prospectType: z.enum(PROSPECT_TYPES).nullish(),
});
export type FieldProfileInput = z.infer<typeof FieldProfileInputSchema>;

/**
 * The answers that a visit and its correction have in common. Null stands for a question without
 * an answer, and each key must be present. The free texts are declared separately, because only a
 * correction limits their length.
 */
const answers = {
  outcomeCode: z.enum(VISIT_OUTCOMES).nullable(),
  deal: z.boolean().nullable(),
  satisfied: z.boolean().nullable(),
  unhappyReason: z.enum(UNHAPPY_REASONS).nullable(),
  hadPriceComplaint: z.boolean().nullable(),
  priceComplaint: PriceComplaintSchema.nullable(),
  nextActionCode: z.enum(VISIT_NEXT_STEPS).nullable(),
  nextActionDate: calendarDate.nullable(),
};

/**
 * `revision` is what a sender gives back as `expectedRevision` when correcting this visit.
 */
export const FieldVisitSchema = z.object({
  id: uuid,
  date: calendarDate,
  /** Whether the viewer may still correct the visit. */
  editable: z.boolean(),
  revision: count,
  ...answers,
  outcome: z.string().nullable(),
  unhappyNote: z.string().nullable(),
  quotationNo: z.string().nullable(),
  notes: z.string().nullable(),
  nextAction: z.string().nullable(),
});
export type FieldVisit = z.infer<typeof FieldVisitSchema>;

/**
 * `outcome` and `nextAction` need at least one character, while the other texts may be empty. Only
 * `notes` may be left out. Nothing here compares `expectedRevision` with the saved visit; that is
 * left to the code that takes the correction.
 */
const correctedVisit = z.strictObject({
  operationId: uuid,
  /** The revision the sender last saw. */
  expectedRevision: count,
  id: uuid,
  ...answers,
  outcome: trimmedText(1, 200),
  unhappyNote: trimmedText(0, 500).nullable(),
  quotationNo: trimmedText(0, 64).nullable(),
  notes: trimmedText(0, 500).nullish(),
  /** In words; exactly "none" means no follow-up. */
  nextAction: trimmedText(1, 200),
});
/**
 * Taken from the schema before its rules are added, because the rules use this type and it would
 * otherwise refer to itself.
 */
export type FieldVisitInput = z.infer<typeof correctedVisit>;

/** A correction is judged without the visit's times. */
export const FieldVisitInputSchema = correctedVisit.superRefine(
  reportBroken<FieldVisitInput>([
    {
      field: "nextActionDate",
      message: "Check the follow-up date",
      // Two checks share one entry, so a visit that fails both gets one complaint about the date.
      // "Call back" without a date is refused, and so is the code "visit" without one.
      broken: (visit) => followUpDateDisagrees(visit) || nextStepDisagrees(visit),
    },
    {
      field: "satisfied",
      message: "A reason requires an unhappy customer",
      // Only an explicit false allows a reason: with `satisfied` null, the note "late again" is
      // refused just as with true. An empty note is no reason, as `!!""` is false.
      broken: (visit) => visit.satisfied !== false && (visit.unhappyReason !== null || !!visit.unhappyNote),
    },
    { field: "priceComplaint", message: "Check the price complaint", broken: complaintDisagrees },
  ]),
  afterFields,
);

/** Everything the sales side knows of one shop or customer. */
export const FieldRecordSchema = z.object({
  accountAddress: z.array(z.string()),
  accountMobile: z.string().nullable(),
  siteContacts: z.array(
    z.object({
      name: z.string(),
      nameEn: z.string().nullish(),
      /** The name of the site. */
      label: z.string().nullable(),
      siteNameEn: z.string().nullish(),
      mobile: z.string().nullable(),
    }),
  ),
  canCorrectPin: z.boolean(),
  photoShopClientId: uuid.nullable(),
  primaryContactId: uuid.nullable(),
  name: z.string(),
  nameEn: z.string().nullish(),
  prospectType: z.enum(PROSPECT_TYPES).nullable(),
  facts: FieldFactsSchema,
  contacts: z.array(FieldContactSchema),
  visits: z.array(FieldVisitSchema),
  /** Whether there are more visits than are listed. */
  more: z.boolean(),
  photos: z.array(
    z.object({ id: uuid, shopName: z.string(), shopNameEn: z.string().nullish(), url: z.string() }),
  ),
  photoUrl: z.string().nullable(),
});
export type FieldRecord = z.infer<typeof FieldRecordSchema>;
