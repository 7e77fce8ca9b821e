/*
 * Builds the bilingual question list for one person's monthly review. `monthlyReviewChecklist`
 * settles which margin applies, then runs the askers in `QUESTIONS` in turn and drops those that
 * return null. Askers compare figures with thresholds, earlier sales or fixed bounds, and `fill`
 * puts the numbers into both languages. The only state kept between calls is the cache of number
 * formatters.
 */
import { type ContributionRow } from "./contribution-records.ts";
import { type ReviewPerson, type ReviewQuestion, type ReviewThresholds } from "./review-records.ts";
import { reviewThresholdFlags } from "./review-targets.ts";

/**
 * Picked from the full review person, so a checklist can be made before flags, targets and the
 * checklist itself exist.
 */
export type ReviewChecklistPerson = Pick<
  ReviewPerson,
  | "netSales"
  | "invoices"
  | "goodsReturns"
  | "goodsReturnRatePct"
  | "marginPct"
  | "uncostedSales"
  | "activeCustomers"
  | "newCustomers"
  | "visits"
  | "activeVisitDays"
> & {
  /** Absent: contributions aren't used. Null: they are, but this person has none. */
  contribution?: ContributionRow | null;
};

/**
 * A null figure means there is nothing to compare with, and the question that rests on it is left
 * out.
 */
export interface ReviewChecklistContext {
  teamMedianReturnRatePct: number | null;
  previousNetSales: number | null;
  priorYearNetSales: number | null;
  overdueCustomers: number | null;
  /** The day of the balance report, written as the question shows it. */
  overdueAsOf: string | null;
}

/**
 * Serves for templates, for finished questions and for phrases that are put into other templates.
 */
interface Texts {
  ar: string;
  en: string;
}

/**
 * The `marginPct` here is the one that `marginOf` chose. Askers use it in place of
 * `person.marginPct`, which may be a different measure.
 */
interface Review {
  person: ReviewChecklistPerson;
  context: ReviewChecklistContext;
  thresholds: ReviewThresholds;
  marginPct: number | null;
}

/** The questions in the order in which they are asked. Each returns null when this month's figures don't raise it. */
const QUESTIONS: Record<string, (review: Review) => Texts | null> = {
  returns: askReturns,
  margin: askMargin,
  uncosted: askUncosted,
  // Both sales comparisons share one asker and can both appear in the same month, so each needs
  // its own key and its own phrase for the period.
  previous_month: ({ person, context }) =>
    askLowerSales(person.netSales, context.previousNetSales, {
      ar: "الشهر اللي قبله",
      en: "the previous month",
    }),
  previous_year: ({ person, context }) =>
    askLowerSales(person.netSales, context.priorYearNetSales, {
      ar: "نفس الشهر من السنة الماضية",
      en: "the same month last year",
    }),
  visits: askVisits,
  balances_due: askBalances,
  // Asked at exactly 0. A null count means the number isn't known, and then nothing is claimed
  // about it.
  new_customers: ({ person: { newCustomers } }) =>
    newCustomers === 0
      ? fill(
          {
            ar: "عدد العملاء الجدد المسجّلين باسمك هذا الشهر {newCustomers}. أي عملاء محتملين تبي تتابع معهم الشهر الجاي؟",
            en: "We recorded {newCustomers} new customers under your name this month. Which prospective customers would you like to follow up with next month?",
          },
          { newCustomers },
        )
      : null,
  // This question and the two after it have no condition, so a month that raises nothing else
  // still gives three questions.
  went_well: ({ person: { activeCustomers } }) =>
    fill(
      {
        ar: "خدمت {activeCustomers} عميل نشط هذا الشهر. إيش اللي مشى بشكل طيب، وأي شغل لك فرق مع العملاء؟",
        en: "You served {activeCustomers} active customers this month. What went well, and where did your work make a difference for them?",
      },
      { activeCustomers },
    ),
  blockers: ({ person: { invoices } }) =>
    fill(
      {
        ar: "سجّلنا {invoices} فاتورة باسمك. إيش الصعوبات اللي واجهتك من الطلب إلى الفوترة؟",
        en: "We recorded {invoices} invoices under your name. What got in your way between taking an order and invoicing it?",
      },
      { invoices },
    ),
  support: ({ person: { netSales } }) =>
    fill(
      {
        ar: "صافي المبيعات المسجّلة باسمك {netSales} ر.س. إيش الدعم اللي تحتاجه منّا للشهر الجاي؟",
        en: "Net sales recorded under your name were SAR {netSales}. What support would you like from us next month?",
      },
      { netSales },
    ),
};

/** What a manager asks one salesman in the monthly review, each question in Gulf Arabic and in English. */
export function monthlyReviewChecklist(
  person: ReviewChecklistPerson,
  context: ReviewChecklistContext,
  thresholds: ReviewThresholds,
): ReviewQuestion[] {
  const review = { person, context, thresholds, marginPct: marginOf(person) };
  // String keys such as these come out in the order they were written, which makes the order of
  // `QUESTIONS` the order of asking. A key that looks like a whole number would jump to the front.
  return Object.entries(QUESTIONS).flatMap(([key, ask]) => {
    const texts = ask(review);
    return texts ? [{ key, ...texts }] : [];
  });
}

/**
 * An absent contribution falls back to the person's own margin. A null one, or one that isn't
 * comparable, gives null, so no low-margin question is raised from a misleading figure.
 */
function marginOf({ marginPct, contribution }: ReviewChecklistPerson): number | null {
  if (contribution === undefined) return marginPct;
  return contribution?.reliability.comparable ? contribution.contributionPct : null;
}

/**
 * The limit or goal comes first and the team median is the fallback. With a limit of 5, a goal of
 * 3 and a median of 1.5, a rate of 4 is asked about against the goal. A rate of 2 is within the
 * goal, yet is still asked about against the median.
 */
function askReturns({ person, context, thresholds, marginPct }: Review): Texts | null {
  const { goodsReturns, goodsReturnRatePct: rate } = person;
  const { teamMedianReturnRatePct: median } = context;
  const { returns } = reviewThresholdFlags(rate, marginPct, thresholds);
  const against = {
    above_limit: [{ ar: "الحد {pct}٪", en: "a limit of {pct}%" }, thresholds.returnLimitPct],
    above_goal: [{ ar: "الهدف {pct}٪", en: "a goal of {pct}%" }, thresholds.returnGoalPct],
    median: [{ ar: "النسبة الوسطى بين المندوبين {pct}٪", en: "a team median of {pct}%" }, median],
  } as const;
  const isHigh = returns === "above_limit" || returns === "above_goal";
  // A rate equal to the median raises nothing. Past this line the rate is known, and so is the
  // median whenever it is the comparison.
  if (rate === null || (!isHigh && (median === null || rate <= median))) return null;
  // The chosen percentage can't be null: `above_limit` and `above_goal` are given only when that
  // threshold is set.
  const [comparison, pct] = against[isHigh ? returns : "median"];
  return fill(
    {
      ar: "سجّلنا {goodsReturns} مرتجع بضاعة بنسبة {rate}٪، مقابل {comparison}. أي عملاء رجّعوا البضاعة، وما الأسباب اللي ذكروها؟",
      en: "We recorded {goodsReturns} goods returns at {rate}%, against {comparison}. Which customers returned goods and what reasons did they give?",
    },
    { goodsReturns, rate, comparison: fill(comparison, { pct: pct! }) },
  );
}

function askMargin({ person, thresholds, marginPct: margin }: Review): Texts | null {
  // Null stands in for the return rate because just the margin flag is read. A true flag also
  // proves that both margin and minimum are known, which the assertions below rely on.
  const { lowMargin } = reviewThresholdFlags(null, margin, thresholds);
  if (!lowMargin) return null;
  // The wording must name the measure that `marginOf` picked: a contribution if there is one,
  // otherwise the margin on costed sales.
  const texts = person.contribution
    ? {
        ar: "صافي مساهمتك من المبيعات {margin}٪، والحد الأدنى {minimum}٪. إيش أكثر شي أثّر على النسبة؟",
        en: "Your contribution was {margin}% of net sales, against a minimum of {minimum}%. What had the biggest effect on that figure?",
      }
    : {
        ar: "هامش الربح للأصناف اللي نعرف تكلفتها {margin}٪، والحد الأدنى {minimum}٪. أي أصناف أو خصومات أثّرت على الهامش؟",
        en: "The margin on costed sales was {margin}%, against a minimum of {minimum}%. Which items or discounts affected the margin?",
      };
  return fill(texts, { margin: margin!, minimum: thresholds.minimumMarginPct! });
}

function askUncosted({ person: { contribution, uncostedSales } }: Review): Texts | null {
  // A missing contribution or an unknown share counts as 0 and so doesn't trigger the first
  // question.
  const share = contribution?.reliability.uncostedSharePct ?? 0;
  if (share > 0) {
    return fill(
      {
        ar: "بعد مراجعة فواتير الشراء، باقي {share}٪ من قيمة المبيعات ما نعرف تكلفتها. أي أصناف نراجع مع المشتريات؟",
        en: "After checking purchase bills, {share}% of invoiced sales still have no known cost. Which items should we check with purchasing?",
      },
      { share },
    );
  }
  // The plain amount is used just where contributions are absent. A person whose contribution is
  // null or fully costed gets no question, whatever `uncostedSales` says.
  if (contribution !== undefined || uncostedSales <= 0) return null;
  return fill(
    {
      ar: "عندنا مبيعات بقيمة {uncostedSales} ر.س ما تسجّلت تكلفتها. أي أصناف جديدة نحتاج نراجع تكلفتها مع المشتريات؟",
      en: "SAR {uncostedSales} of invoiced sales had no recorded cost. Which new items should we check with purchasing?",
    },
    { uncostedSales },
  );
}

function askLowerSales(netSales: number, before: number | null, when: Texts): Texts | null {
  // Equal sales are not lower, so they raise nothing.
  if (before === null || netSales >= before) return null;
  return fill(
    {
      ar: "صافي المبيعات المسجّلة باسمك {netSales} ر.س، مقابل {before} ر.س في {when}. إيش تغيّر في طلبات العملاء؟",
      en: "Net sales recorded under your name were SAR {netSales}, compared with SAR {before} in {when}. What changed in customer orders?",
    },
    { netSales, before, when },
  );
}

function askVisits({ person: { visits, activeVisitDays: days } }: Review): Texts | null {
  // Asks below two visits per active day: 30 visits in 20 days give 1.5 and are asked about, 40
  // give 2 and are not. Zero days are ruled out before the division.
  if (visits === null || days === null || days <= 0 || visits / days >= 2) return null;
  return fill(
    {
      ar: "سجّلت {visits} زيارة خلال {days} يوم زيارة، بمتوسط {perDay} في اليوم. إيش يساعدك في ترتيب الزيارات؟",
      en: "You logged {visits} visits across {days} active days, averaging {perDay} per day. What would help you plan your visits?",
    },
    { visits, days, perDay: visits / days },
  );
}

function askBalances({ context: { overdueCustomers, overdueAsOf: day } }: Review): Texts | null {
  if (overdueCustomers === null || overdueCustomers <= 0) return null;
  // The date phrase brings its own leading space, so the sentence closes up properly when there is
  // no date.
  return fill(
    {
      ar: "حسب كشف الأرصدة{onDate}، عند {overdueCustomers} من عملائك مبالغ مستحقة. مين يحتاج متابعة، وكيف نقدر نساعدك؟",
      en: "The balance report{onDate} shows {overdueCustomers} of your customers had balances due. Who needs a follow-up and how can we help?",
    },
    { overdueCustomers, onDate: day ? { ar: ` بتاريخ ${day}`, en: ` on ${day}` } : { ar: "", en: "" } },
  );
}

/** Fills the braces of both texts, numbers as each language writes them. */
function fill(texts: Texts, values: Record<string, number | Texts>): Texts {
  // Every name in braces needs an entry in `values`. Inserted text is not searched for braces
  // again, so a nested phrase must be filled before it is passed in.
  const into = (language: keyof Texts) =>
    texts[language].replace(/\{(\w+)\}/g, (_, name: string) => {
      const value = values[name]!;
      return typeof value === "number" ? written(value, language) : value[language];
    });
  return { ar: into("ar"), en: into("en") };
}

/**
 * Kept for the life of the module, one per language, as a formatter is costly to create.
 */
const formatters = new Map<string, Intl.NumberFormat>();

function written(value: number, language: keyof Texts): string {
  // The Arabic locale is told to use Latin digits. At most two decimals are shown, so 5 visits in
  // 3 days average 1.67.
  const formatter =
    formatters.get(language) ??
    new Intl.NumberFormat(language === "ar" ? "ar-SA-u-nu-latn" : "en-GB", { maximumFractionDigits: 2 });
  formatters.set(language, formatter);
  return formatter.format(value);
}
