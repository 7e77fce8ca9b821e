import { normalizeDigits } from "@tarvo/domain/foundation/text";
import { type VisitCapture, VisitCaptureSchema } from "@tarvo/domain/sales/visits/visit-capture";
import { saudiToday, shiftDate } from "../i18n/saudi-time";
import { type VisitLocation } from "./visit-location";

/** What is fixed when a visit begins. */
export interface Arrival extends VisitLocation, Pick<VisitCapture, "clientId" | "startedAt"> {
  customerNo: string;
}

/** The outcome of a visit, as the fields of the form have it. */
export interface VisitForm {
  outcome: string;
  deal: boolean;
  quotationNo: string;
  notes: string;
  nextAction: string;
  nextActionDate: string;
  noFollowUp: boolean;
}

export const emptyForm: VisitForm = {
  outcome: "",
  deal: false,
  quotationNo: "",
  notes: "",
  nextAction: "",
  nextActionDate: "",
  noFollowUp: false,
};

/** Hyphens, dashes and the minus sign, which keyboards put between the parts of a date. */
const DASHES = /[\u2010-\u2015\u2212]/g;

/** The finished visit, checked; `endedAt` is ISO text. */
export function buildCapture(arrival: Arrival, form: VisitForm, endedAt: string) {
  const { outcome, deal, notes, noFollowUp } = form;
  return VisitCaptureSchema.safeParse({
    ...arrival,
    endedAt,
    outcome,
    deal,
    notes,
    quotationNo: normalizeDigits(form.quotationNo).trim() || null,
    nextAction: noFollowUp ? "none" : form.nextAction,
    nextActionDate: noFollowUp ? null : normalizeDigits(form.nextActionDate).trim().replace(DASHES, "-"),
  });
}

/** The Saudi day this many days from now. */
export function followUpDate(days: number, now: number): string {
  return shiftDate(saudiToday(now), days);
}

/** Whether the fields that a visit can't do without are filled; what they hold is judged when it is saved. */
export function isComplete({ outcome, noFollowUp, nextAction, nextActionDate }: VisitForm): boolean {
  return outcome.trim() !== "" && (noFollowUp || (nextAction.trim() !== "" && nextActionDate !== ""));
}
