import { addCalendarDays } from "../fleet/dispatch/calendar-days.ts";
import { normalizeArabic } from "../foundation/text.ts";
import { TITLES } from "../titles.ts";
import { kpiBoardOf, provisionalReturnAttribution } from "./kpi-board.ts";
import { type KpiPerson, type TeamKpis } from "./kpi-records.ts";
import { type OperationsWallSalesRanking } from "./wall.ts";

/** The Sunday that begins the week of a day. */
export function wallWeekStart(day: string): string {
  return addCalendarDays(day, -new Date(day).getUTCDay());
}

/** The part of the KPI board that may hang in the office: first names and invoices, no amounts. */
export function projectOperationsWallSalesRanking(board: TeamKpis): OperationsWallSalesRanking {
  if (board.period !== "last_3_months") throw new RangeError("Unexpected office sales ranking period");
  const { ranked, unranked } = kpiBoardOf(board.people, "sales", false);
  const window = board.sales?.available ? board.sales : null;
  return {
    period: board.period,
    from: window?.from ?? null,
    to: window?.to ?? null,
    dataAsOf: window?.dataAsOf ?? null,
    provisional: provisionalReturnAttribution(window?.returnAttribution),
    unranked: unranked.length,
    entries: window ? ranked.map(rankingEntry) : [],
  };
}

function rankingEntry(person: KpiPerson): OperationsWallSalesRanking["entries"][number] {
  const code = person.employeeCode ?? person.onyxCodes[0] ?? "";
  const nameEn = firstName(person.nameEn);
  return {
    rank: person.ranking.rank!,
    code,
    name: firstName(person.name) || code,
    ...(nameEn && { nameEn }),
    invoices: person.sales?.current.invoices ?? 0,
  };
}

/**
 * The beginning of a first name of several words: "servant of …", "father of …", or a shortened "Mohammed" before the
 * name that the person goes by.
 */
const HALF_NAME = /(?:^| )(?:عبد|ابو|ام|ab[du]|abd[eu][lr]|md|mohd)(?: (?:[ae]l|u[lr]))?$/;

function firstName(name: string | null | undefined): string {
  const [first = "", ...others] = (name ?? "").trim().replace(TITLES, "").split(/\s+/);
  let shown = first;
  for (const next of others) {
    if (!HALF_NAME.test(normalizeArabic(shown))) break;
    shown += ` ${next}`;
  }
  return shown;
}
