import * as z from "zod";
import {
  afterFields,
  calendarDate,
  codeText,
  latitude,
  longitude,
  offsetDateTime,
  type RecordRule,
  reportBroken,
  trimmedText,
  uuid,
} from "../../fields.ts";
import { riyadhDateOf } from "../../foundation/riyadh-time.ts";
import { FieldMobileSchema } from "./field-mobile.ts";
import { ShopAnswersSchema } from "./shop-facts.ts";
import { complaintDisagrees, lacksPositionOrReason, nextStepDisagrees } from "./visit-answers.ts";
import { UNHAPPY_REASONS, VISIT_NEXT_STEPS, VISIT_OUTCOMES } from "./visit-vocabulary.ts";

/** What a customer said about a price; everything may be left out. */
export const PriceComplaintSchema = z.strictObject({
  itemCode: trimmedText(1, 64).nullable().default(null),
  itemText: trimmedText(0, 200).default(""),
  competitor: trimmedText(1, 80).nullable().default(null),
  price: z.number().positive().max(10_000_000).nullable().default(null),
});
export type PriceComplaint = z.infer<typeof PriceComplaintSchema>;

const visitFields = z.strictObject({
  clientId: uuid,
  customerNo: codeText.nullable(),
  shopClientId: uuid.nullable().default(null),
  startedAt: offsetDateTime,
  endedAt: offsetDateTime,
  lat: latitude.nullable(),
  lng: longitude.nullable(),
  accuracyM: z.number().min(0).nullable(),
  noLocationReason: z.enum(["permission_denied", "unavailable", "skipped"]).nullable(),
  outcome: trimmedText(1, 200),
  deal: z.boolean(),
  quotationNo: trimmedText(1, 64).nullable().default(null),
  notes: trimmedText(0, 500).default(""),
  contactMobile: FieldMobileSchema.nullish(),
  /** In words; exactly "none" means no follow-up. */
  nextAction: trimmedText(1, 200),
  nextActionDate: calendarDate.nullable(),
  outcomeCode: z.enum(VISIT_OUTCOMES).nullable().default(null),
  nextActionCode: z.enum(VISIT_NEXT_STEPS).nullable().default(null),
  satisfied: z.boolean().nullable().default(null),
  unhappyReason: z.enum(UNHAPPY_REASONS).nullable().default(null),
  unhappyNote: trimmedText(0, 500).default(""),
  hadPriceComplaint: z.boolean().nullable().default(null),
  priceComplaint: PriceComplaintSchema.nullable().default(null),
  /** Whether the visit's position becomes the customer's pin. */
  savePin: z.boolean().default(false),
  shop: ShopAnswersSchema.default({}),
});
export type VisitCapture = z.infer<typeof visitFields>;

/**
 * The rules of a visit. None reads the clock, so a visit that waited offline for days passes as on the day it was
 * saved.
 */
const visitRules: RecordRule<VisitCapture>[] = [
  {
    field: "customerNo",
    message: "Provide a customer number or a shop captured on the phone, not both",
    broken: (visit) => (visit.customerNo === null) === (visit.shopClientId === null),
  },
  {
    field: "unhappyReason",
    message: "A reason needs a customer who is not happy",
    broken: (visit) => visit.unhappyReason !== null && visit.satisfied !== false,
  },
  {
    field: "unhappyNote",
    message: "A comment needs a customer who is not happy",
    broken: (visit) => visit.unhappyNote !== "" && visit.satisfied !== false,
  },
  {
    field: "priceComplaint",
    message: "A price complaint and its details go together",
    broken: complaintDisagrees,
  },
  {
    field: "nextActionCode",
    message: "The next step and its code disagree",
    broken: nextStepDisagrees,
  },
  {
    field: "savePin",
    message: "A pin needs a position",
    broken: (visit) => visit.savePin && (visit.lat === null || visit.lng === null),
  },
  {
    field: "endedAt",
    message: "End precedes start",
    broken: (visit) => Date.parse(visit.endedAt) < Date.parse(visit.startedAt),
  },
  {
    field: "noLocationReason",
    message: "Provide coordinates and accuracy, or a no-location reason",
    broken: (visit) => lacksPositionOrReason(visit, visit.noLocationReason),
  },
  {
    field: "nextActionDate",
    message: "Follow-up date required",
    broken: (visit) => visit.nextAction !== "none" && visit.nextActionDate === null,
  },
  {
    field: "nextActionDate",
    message: "No follow-up has no date",
    broken: (visit) => visit.nextAction === "none" && visit.nextActionDate !== null,
  },
  {
    field: "nextActionDate",
    message: "Follow-up precedes visit end",
    broken: (visit) => visit.nextActionDate !== null && visit.nextActionDate < endDay(visit),
  },
];

/** One finished visit, as the phone queues and sends it. */
export const VisitCaptureSchema = visitFields.superRefine(reportBroken(visitRules), afterFields);

/** The Riyadh day of a visit's end; empty, and so before every day, when the instant can't be read. */
function endDay({ endedAt }: VisitCapture): string {
  const end = new Date(endedAt);
  return Number.isNaN(end.getTime()) ? "" : riyadhDateOf(end);
}

/** The server's record of a visit that it accepted from the phone. */
export const CapturedVisitSchema = z.object({
  id: uuid,
  clientId: uuid,
  customerNo: z.string().nullable(),
  shopNo: z.string().nullable(),
  source: z.literal("app"),
  accuracyM: z.number().nullable(),
});
export type CapturedVisit = z.infer<typeof CapturedVisitSchema>;
