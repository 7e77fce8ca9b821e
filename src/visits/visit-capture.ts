import { normalizeDigits } from "@tarvo/domain/foundation/text";
import { type VisitCapture, VisitCaptureSchema } from "@tarvo/domain/sales/visits/visit-capture";
import { z } from "zod";
import { saudiToday, shiftDate } from "../i18n/saudi-time";
import { type VisitLocation } from "./visit-location";

/** The fields of a visit that are kept and sent, in this order. */
export const SENT_FIELDS = [
  "clientId",
  "customerNo",
  "startedAt",
  "endedAt",
  "lat",
  "lng",
  "accuracyM",
  "noLocationReason",
  "outcome",
  "deal",
  "quotationNo",
  "notes",
  "nextAction",
  "nextActionDate",
] as const satisfies readonly (keyof VisitCapture)[];
type SentField = (typeof SENT_FIELDS)[number];

/** What is fixed when a visit begins. */
export interface Arrival extends VisitLocation, Pick<VisitCapture, "clientId" | "startedAt"> {
  customerNo: string;
}

/**
 * The outcome of a visit, as the fields of the form have it. A new field needs a default: without one, an update of the
 * app would lose the visit in progress.
 */
export const VisitFormSchema = z.object({
  outcome: z.string().default(""),
  deal: z.boolean().default(false),
  quotationNo: z.string().default(""),
  notes: z.string().default(""),
  nextAction: z.string().default(""),
  nextActionDate: z.string().default(""),
  noFollowUp: z.boolean().default(false),
} satisfies { [Field in SentField | "noFollowUp"]?: z.ZodDefault });
export type VisitForm = z.infer<typeof VisitFormSchema>;

export const emptyForm = VisitFormSchema.parse({});

/** Hyphens, dashes and the minus sign, which keyboards put between the parts of a date. */
const DASHES = /[\u2010-\u2015\u2212]/g;

/** The finished visit, checked; `endedAt` is ISO text. */
export function buildCapture(arrival: Arrival, form: VisitForm, endedAt: string) {
  const { outcome, deal, notes, noFollowUp } = form;
  const visit: Record<SentField, unknown> = {
    ...arrival,
    endedAt,
    outcome,
    deal,
    notes,
    quotationNo: normalizeDigits(form.quotationNo).trim() || null,
    nextAction: noFollowUp ? "none" : form.nextAction,
    nextActionDate: noFollowUp ? null : normalizeDigits(form.nextActionDate).trim().replace(DASHES, "-"),
  };
  return VisitCaptureSchema.safeParse(visit);
}

/** The Saudi day this many days from now. */
export function followUpDate(days: number, now: number): string {
  return shiftDate(saudiToday(now), days);
}

/** Whether the fields that a visit can't do without are filled; what they hold is judged when it is saved. */
export function isComplete({ outcome, noFollowUp, nextAction, nextActionDate }: VisitForm): boolean {
  return outcome.trim() !== "" && (noFollowUp || (nextAction.trim() !== "" && nextActionDate !== ""));
}
