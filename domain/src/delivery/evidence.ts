import * as z from "zod";
import { afterFields, calendarDate, count, reportBroken } from "../fields.ts";
import {
  EVIDENCE_REPORT_MAX_DAYS,
  REPORT_EVIDENCE_ITEMS,
  type EvidenceState,
  type ReportEvidenceItem,
  type StopStatus,
} from "./vocabulary.ts";

const DAY_MS = 86_400_000;

/** The proof of one day's stops, or of a whole report's. Items are counted over delivered stops. */
export const EvidenceTally = z.object({
  stops: count,
  attempted: count,
  delivered: count,
  failed: count,
  skipped: count,
  items: z.record(z.enum(REPORT_EVIDENCE_ITEMS), z.object({ done: count, waived: count, missing: count })),
  /** Delivered stops with nothing missing, and those of them with something waived. */
  complete: count,
  completeWithWaiver: count,
});
export type EvidenceTally = z.infer<typeof EvidenceTally>;

export const EvidenceReportQuerySchema = z.object({ from: calendarDate, to: calendarDate }).superRefine(
  reportBroken<{ from: string; to: string }>([
    { field: "from", message: "from must not be after to", broken: ({ from, to }) => from > to },
    {
      field: "to",
      message: `at most ${EVIDENCE_REPORT_MAX_DAYS} days`,
      broken: ({ from, to }) => Date.parse(to) - Date.parse(from) >= EVIDENCE_REPORT_MAX_DAYS * DAY_MS,
    },
  ]),
  afterFields,
);
export type EvidenceReportQuery = z.infer<typeof EvidenceReportQuerySchema>;

const DayTally = EvidenceTally.extend({ date: calendarDate });
export type DayTally = z.infer<typeof DayTally>;

export const EvidenceReportSchema = z.object({
  from: calendarDate,
  to: calendarDate,
  days: z.array(DayTally).max(EVIDENCE_REPORT_MAX_DAYS),
  total: EvidenceTally,
});
export type EvidenceReport = z.infer<typeof EvidenceReportSchema>;

export function emptyTally(): EvidenceTally {
  const items = REPORT_EVIDENCE_ITEMS.map((item) => [item, { done: 0, waived: 0, missing: 0 }]);
  return {
    stops: 0,
    attempted: 0,
    delivered: 0,
    failed: 0,
    skipped: 0,
    items: Object.fromEntries(items) as EvidenceTally["items"],
    complete: 0,
    completeWithWaiver: 0,
  };
}

export interface EvidencedStop {
  date: string;
  status: StopStatus;
  /** The proof of the stop, which is read only when the stop was delivered. */
  items: Record<ReportEvidenceItem, EvidenceState>;
}

/** Adds one stop to the tally it is given. */
export function addStop(
  tally: EvidenceTally,
  { status, items }: Pick<EvidencedStop, "status" | "items">,
): void {
  tally.stops += 1;
  if (status === "failed") tally.failed += 1;
  if (status === "skipped") tally.skipped += 1;
  if (status === "failed" || status === "delivered") tally.attempted += 1;
  if (status !== "delivered") return;

  tally.delivered += 1;
  for (const item of REPORT_EVIDENCE_ITEMS) tally.items[item][items[item]] += 1;
  const states = REPORT_EVIDENCE_ITEMS.map((item) => items[item]);
  if (states.includes("missing")) return;
  tally.complete += 1;
  if (states.includes("waived")) tally.completeWithWaiver += 1;
}

/** Every date of the range, both ends included. */
export function datesBetween(from: string, to: string): string[] {
  const dates: string[] = [];
  if (!isDate(from) || !isDate(to)) return dates;
  for (let day = Date.parse(from); day <= Date.parse(to); day += DAY_MS) {
    dates.push(new Date(day).toISOString().slice(0, 10));
  }
  return dates;
}

/** Some engines read 30 February as a day of March, so the shape alone is not enough. */
const isDate = (text: string) => calendarDate.safeParse(text).success;

export function summarizeEvidence(
  stops: readonly EvidencedStop[],
  from: string,
  to: string,
): { days: DayTally[]; total: EvidenceTally } {
  const days = datesBetween(from, to).map((date) => ({ date, ...emptyTally() }));
  const byDate = new Map(days.map((day) => [day.date, day]));
  const total = emptyTally();
  for (const stop of stops) {
    const day = byDate.get(stop.date);
    if (!day) continue;
    addStop(day, stop);
    addStop(total, stop);
  }
  return { days, total };
}

/** Passes when something was delivered and the proof of every delivery is complete. */
export function stageTwoVerdict(
  days: readonly Pick<EvidenceTally, "delivered" | "complete" | "completeWithWaiver">[],
) {
  const sum = (field: "delivered" | "complete" | "completeWithWaiver") =>
    days.reduce((total, day) => total + day[field], 0);
  const delivered = sum("delivered");
  const complete = sum("complete");
  return {
    deliveryDays: days.filter((day) => day.delivered > 0).length,
    delivered,
    complete,
    completeWithWaiver: sum("completeWithWaiver"),
    share: delivered > 0 ? complete / delivered : null,
    pass: delivered > 0 && complete === delivered,
  };
}
