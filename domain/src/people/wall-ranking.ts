import { addCalendarDays } from "../fleet/dispatch/calendar-days.ts";
import { normalizeArabic } from "../foundation/text.ts";
import { kpiBoardOf, provisionalReturnAttribution } from "./kpi-board.ts";
import { type KpiPerson, type TeamKpis } from "./kpi-records.ts";
import { type OperationsWallSalesRanking } from "./wall.ts";

/** The Sunday on which the wall's week of that day begins. */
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

/** "Servant of …" and "father of …" are only half a name. */
const HALF_NAMES = new Set(["عبد", "ابو", "abd", "abdul", "abdel", "abu"]);
const ARTICLES = new Set(["al", "el"]);

function firstName(name: string | null | undefined): string {
  const words = (name ?? "").trim().split(/\s+/);
  const folded = words.slice(0, 2).map(normalizeArabic);
  if (!HALF_NAMES.has(folded[0]!)) return words[0]!;
  return words.slice(0, ARTICLES.has(folded[1] ?? "") ? 3 : 2).join(" ");
}
