import { normalizeArabic } from "../../foundation/text.ts";
import { memberOf } from "../../member-of.ts";
import { memoized } from "../../memo.ts";
import { ACCOUNT_KEYWORDS } from "./account-keywords.ts";
import { CONTRA_REVENUE_CATEGORIES, INCOME_CATEGORIES, type PnlCategory } from "./pnl-categories.ts";

const isIncome = memberOf(INCOME_CATEGORIES);
const isContraRevenue = memberOf(CONTRA_REVENUE_CATEGORIES);

/** An account's amount in the statement: income counts its credits, everything else its debits. */
export function pnlAmount(category: PnlCategory, debit: number, credit: number): number {
  return isIncome(category) ? credit - debit : debit - credit;
}

export interface LedgerAccount {
  /** The ERP's own words for the kind of account. */
  type?: string | null;
  parentName?: string | null;
  name?: string | null;
}

/** The category that an account's names suggest; its type can only narrow what they say. */
export function classifyAccount({ type, parentName, name }: LedgerAccount): PnlCategory {
  const typeClass = classOf(type ?? "");
  if (typeClass === "balance_sheet") return "balance_sheet";
  const parent = matchName(parentName ?? "");
  if (parent === "balance_sheet" && !typeClass) return "balance_sheet";

  const category = matchName(name ?? "") ?? parent;
  if (typeClass === "income") {
    return category && (isIncome(category) || isContraRevenue(category)) ? category : "other_income";
  }
  if (typeClass === "expense") {
    const isOutOfPlace = category !== null && (isIncome(category) || category === "balance_sheet");
    return isOutOfPlace ? "admin_other" : (category ?? "unclassified");
  }
  return category ?? "unclassified";
}

/** Beginnings and stems of words, found anywhere in a type. */
const TYPE_CLASSES = [
  ["balance_sheet", /اصول|خصوم|التزام|حقوق|ميزاني|asset|liabilit|equity|balance/],
  ["income", /ايراد|revenue|income/],
  ["expense", /مصروف|مصاريف|تكلف|expense|cost/],
] as const;

const classOf = memoized((type) => {
  const text = normalizeArabic(type);
  return TYPE_CLASSES.find(([, words]) => words.test(text))?.[0] ?? null;
});

const PREFIXES = ["وال", "بال", "لل", "ال"];

/** Its words without article-like prefixes, with a space around each: so "بنك" is found in "مصاريف البنك" alone. */
function keywordForm(text: string): string {
  const words = normalizeArabic(text).split(" ").filter(Boolean);
  const stems = words.map((word) => {
    const prefix = PREFIXES.find((beginning) => word.startsWith(beginning)) ?? "";
    return word.length > prefix.length + 1 ? word.slice(prefix.length) : word;
  });
  return ` ${stems.join(" ")} `;
}

/** Folded when first needed: most pages that load this only read records. */
let keywords: (readonly [PnlCategory, readonly string[]])[] | null = null;

const matchName = memoized((name) => {
  keywords ??= ACCOUNT_KEYWORDS.map(([category, words]) => [category, words.map(keywordForm)]);
  const text = keywordForm(name);
  return keywords.find(([, forms]) => forms.some((form) => text.includes(form)))?.[0] ?? null;
});
