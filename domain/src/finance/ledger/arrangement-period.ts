/*
 * Works out which stretch of time a ledger narrative speaks of and gives it as a kind with its
 * first and last day. The checks run from the most specific wording to the vaguest and the first
 * match wins, so their order matters. Quarters, halves, months and years share one calculation
 * that turns a first month and a length into dates, while a bill covers a single day. Both dates
 * are null where the text tells only the kind, or nothing.
 */
import { calendarDate } from "../../fields.ts";
import { daysInMonth, shiftYearMonth } from "../../foundation/months.ts";
import { normalizeDigits } from "../../foundation/text.ts";
import { isYear, monthNamed } from "./narrative.ts";

export const ARRANGEMENT_PERIODS = ["quarter", "half", "year", "month", "bill", "none"] as const;
export type ArrangementPeriod = (typeof ARRANGEMENT_PERIODS)[number];

export interface ArrangementPeriodDates {
  rebatePeriod: ArrangementPeriod;
  periodStart: string | null;
  periodEnd: string | null;
}

const PURCHASE_BILL = /فاتوره (?:ال)?مشتريات|خصم (?:علي )?(?:ال)?فاتوره/;
const BILL_DATE = /\b(\d{1,2})[/-](\d{1,2})[/-]((?:19|20)\d{2})\b/;
const QUARTER = /ربع (?:ال)?(اول|ثاني|ثالث|رابع|اخير|[1-4])(?= |$)/;
/** Half a year, so not «النصف الأخير من شهر مارس». */
const HALF = /نصف (?:ال)?(اول|ثاني|اخير|[12])(?= |$)(?! من شهر(?: |$))/;
const QUARTERLY = /ربع (?:ال)?سنوي/;
const HALF_YEARLY = /نصف (?:ال)?سنوي/;
const NUMBERED_MONTH = /(?:^| )(?:لل|ال|ل)?شهر (\d+)(?= |$)/;
/**
 * The position plus one is the number. A digit isn't found, which gives 0, so `partNumber` falls
 * through to `Number`.
 */
const ORDINALS = ["اول", "ثاني", "ثالث", "رابع"];
/** The number of a quarter or half when a year has `count` of them; «الأخير» is the last. */
const partNumber = (word: string, count: number) =>
  word === "اخير" ? count : ORDINALS.indexOf(word) + 1 || Number(word);

const undated = (rebatePeriod: ArrangementPeriod): ArrangementPeriodDates => ({
  rebatePeriod,
  periodStart: null,
  periodEnd: null,
});

/** The time that a narrative speaks of; `folded` is the same narrative, folded by `foldNarrative`. */
export function periodOf(narrative: string, folded: string, entryDate: string): ArrangementPeriodDates {
  // Bills go first, since a month or year in their text would otherwise count as the period.
  if (PURCHASE_BILL.test(folded)) return billPeriod(narrative);
  const words = folded.split(" ");
  const year = words.find((word) => isYear(word, entryDate));
  const dated = (rebatePeriod: ArrangementPeriod, firstMonth: number, months: number) => {
    // A period that begins after the month of the entry was last year's, since arrangements are booked afterwards.
    const isLastYears = firstMonth > Number(entryDate.slice(5, 7));
    // A year in the text wins over the guess. Without one, the fourth quarter in an entry of
    // 2024-02-10 begins in month 10, after month 2, and so runs from 2023-10-01 to 2023-12-31.
    const startYear = year ?? String(Number(entryDate.slice(0, 4)) - (isLastYears ? 1 : 0)).padStart(4, "0");
    const first = `${startYear}-${String(firstMonth).padStart(2, "0")}`;
    return {
      rebatePeriod,
      periodStart: `${first}-01`,
      periodEnd: lastDay(shiftYearMonth(first, months - 1)),
    };
  };

  const quarter = QUARTER.exec(folded)?.[1];
  if (quarter) return dated("quarter", 3 * partNumber(quarter, 4) - 2, 3);
  const half = HALF.exec(folded)?.[1];
  if (half) return dated("half", 6 * partNumber(half, 2) - 5, 6);
  const named = words.map(monthNamed).find(Boolean);
  if (named) return dated("month", named, 1);
  const numbered = NUMBERED_MONTH.exec(folded)?.[1];
  if (numbered) {
    const month = Number(numbered);
    // A number such as 13 is no month, so only the kind is kept.
    return month >= 1 && month <= 12 ? dated("month", month, 1) : undated("month");
  }
  // This and the next check must precede those for a year and «سنوي», which would take «نصف سنوي»
  // for a whole year.
  if (HALF_YEARLY.test(folded)) return undated("half");
  if (QUARTERLY.test(folded)) return undated("quarter");
  if (year) return dated("year", 1, 12);
  return undated(folded.includes("سنوي") ? "year" : "none");
}

function billPeriod(narrative: string): ArrangementPeriodDates {
  // The day comes first: 5/3/2024 becomes 2024-03-05. Without a match the date can't be valid and
  // the bill stays undated.
  const [, day = "", month = "", year] = BILL_DATE.exec(normalizeDigits(narrative)) ?? [];
  const date = `${year}-${month.padStart(2, "0")}-${day.padStart(2, "0")}`;
  if (!calendarDate.safeParse(date).success) return undated("bill");
  return { rebatePeriod: "bill", periodStart: date, periodEnd: date };
}

const lastDay = (month: string) => `${month}-${daysInMonth(month)}`;
