import { normalizeArabic } from "../../foundation/text.ts";
import { memberOf } from "../../member-of.ts";
import { memoized } from "../../memo.ts";
import { ACCOUNT_KEYWORDS, HEADS, OUTSTANDING, PURPOSES } from "./account-keywords.ts";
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

type Side = "income" | "expense";

const isOfIncome = (category: PnlCategory): boolean => isIncome(category) || isContraRevenue(category);
const isOfExpense = (category: PnlCategory): boolean =>
  !isIncome(category) && category !== "balance_sheet" && category !== "unclassified";

/** Tells costs whose words also name goods for sale, such as water heaters, repair mortar and office furniture. */
const mayBeGoods = memberOf(["utilities", "maintenance", "admin_other"]);

/**
 * Suggests the category of an account: the first that its names speak of among those of its kind. So an expense account
 * for the salaries of sales staff is no revenue, though it says "sales".
 */
export function classifyAccount({ type, parentName, name }: LedgerAccount): PnlCategory {
  const own = categoriesIn(name ?? "");
  const parents = categoriesIn(parentName ?? "");
  const kind = kindOf(type ?? "") ?? kindByParent(parentName ?? "", name ?? "");
  if (kind === "balance_sheet") return kind;
  if (kind === "income") return incomeCategory(own, parents, name ?? "");
  if (kind === "expense") return expenseCategory(own, parents, parentName ?? "");
  return own[0] ?? parents[0] ?? "unclassified";
}

const RETURNS = / (?:مردود|مردودات|مرتجع|مرتجعات|returns?|refunds) /;
const DISCOUNTS = / (?:خصم|خصومات|حسم|حسومات|discounts?) /;

const isOfSales = memberOf(["revenue", ...CONTRA_REVENUE_CATEGORIES]);
/** Tells what may be listed below sales but is no sale, such as interest, VAT and the money in a bank. */
const isNoSale = memberOf(["other_income", "unclassified", "balance_sheet"]);
const HOW_SOLD = /^ (?:نقديه|عملاء|cash(?! (?:box|[io]n hand|short|over) )|customers) /;

/**
 * The category of an income account. The parent's category counts only where the name says nothing itself: bank
 * interest under revenue is other income.
 */
function incomeCategory(
  own: readonly PnlCategory[],
  parents: readonly PnlCategory[],
  name: string,
): PnlCategory {
  const [parent] = parents;
  const text = keywordForm(name);
  if (parent === "revenue" && !own.includes("unclassified")) {
    if (RETURNS.test(text)) return "sales_returns";
    if (DISCOUNTS.test(text)) return "sales_discounts";
  }
  // Below sales, «نقدية» and «عملاء الجملة» only say how and to whom goods are sold, but what follows may say more:
  // «نقدية بالصندوق» is the firm's own money.
  const rest = text.replace(HOW_SOLD, " ");
  if (rest !== text && isOfSales(parent) && !categoriesNamed(rest).some(isNoSale)) return parent;
  const told = own.filter((each) => !mayBeGoods(each));
  const category = (told.length > 0 ? told : parents).find((each) => each !== "balance_sheet");
  return category && isOfIncome(category) ? category : "other_income";
}

function expenseCategory(
  own: readonly PnlCategory[],
  parents: readonly PnlCategory[],
  parentName: string,
): PnlCategory {
  const [parent] = parents;
  const category = own.find(isOfExpense);
  // Under depreciation, an account has the name of what loses its value, such as office equipment. Under "Maintenance
  // and depreciation", an account for maintenance is still maintenance.
  const isOfParent = category !== "admin_other" && parents.some((each) => each === category);
  if (parent === "depreciation" && !isOfParent) return parent;
  const isVague = !category || mayBeGoods(category);
  if (isVague && (parent === "cogs" || parent === "unclassified")) return parent;
  // Under bank charges a commission or a fee is the bank's, so it is neither pay nor a government fee.
  const isBanks = isVague || category === "salaries" || category === "government_fees";
  if (isBanks && parent === "bank_charges") return parent;
  if (category) return category;

  // Purchases under a heading of one word, such as «المصروفات», are goods for sale and left to a person. Under «مصروفات
  // إدارية» they are supplies and belong where their parent does.
  const isPurchase = own.includes("unclassified");
  const isUnderHeading = /^ \S+ $/.test(keywordForm(parentName));
  const ofParent = isPurchase && isUnderHeading ? undefined : parents.find(isOfExpense);
  const isOpen = isPurchase || own.length + parents.length === 0;
  return ofParent ?? (isOpen ? "unclassified" : "admin_other");
}

/** Parts of words that tell the kind of an account, wherever they are in its text. */
const BALANCE_SHEET = /اصول|موجودات|خصوم|مطلوبات|التزام|حقوق|ميزاني|asset|liabilit|equity|balance/;
const INCOME = /ايراد|revenue|income(?! (?:statement|tax))/;
const EXPENSE = /مصروف|مصاريف|تكلف|تكاليف|كلفه|expense|cost|cogs/;

/**
 * The side that a name speaks of; null also where it speaks of both, as in "Cost of revenue" and «إيرادات ومصروفات».
 */
const sideOf = memoized((name): Side | null => {
  const text = normalizeArabic(name);
  const isIncomeNamed = INCOME.test(text);
  if (isIncomeNamed === EXPENSE.test(text)) return null;
  return isIncomeNamed ? "income" : "expense";
});

const kindOf = memoized((type): Side | "balance_sheet" | null =>
  BALANCE_SHEET.test(normalizeArabic(type)) ? "balance_sheet" : sideOf(type),
);

function kindByParent(parentName: string, name: string): Side | "balance_sheet" | null {
  const parents = categoriesIn(parentName);
  if (parents[0] === "balance_sheet") return "balance_sheet";
  // Accrued salaries are a liability even under salaries, so such a name doesn't follow its parent.
  if (wordsOf(keywordForm(name)).some(isOutstanding)) return null;
  const told = sideOf(parentName);
  const side = told ?? sideOfAll(parents);
  // A cost may be listed under sales, such as the cost of sales or the pay of sales staff, and is no income there.
  const own = categoriesIn(name).find((each) => !mayBeGoods(each));
  const isCostOfSales = !told && side === "income" && own !== undefined && isOfExpense(own);
  const ownSide = sideOf(name);
  return isCostOfSales || (ownSide && ownSide !== side) ? null : side;
}

/**
 * The side that all of a parent's categories are on. "Head office" tells none, since it may have accounts of both, and
 * neither does "Sales and marketing".
 */
function sideOfAll(categories: readonly PnlCategory[]): Side | null {
  if (categories[0] === "cogs") return "expense";
  if (categories.every((each) => each === "admin_other")) return null;
  if (categories.every(isOfIncome)) return "income";
  return categories.some(isOfIncome) ? null : "expense";
}

/**
 * The article, with «و» (and), «ب» or «ل» before it. A «و» behind the article goes as well, so that «الوقود» and
 * «وقود», whose first letter looks like "and", get the same form. At least two letters stay.
 */
const PREFIX = /^و?(?:ال|بال|لل)?و?(?=..)/;

/**
 * A text's words without prefixes, with a space around each, so that "بنك" is found in "مصاريف البنك" but not in
 * "بنكية".
 */
const keywordForm = memoized((text) => {
  const words = normalizeArabic(text).split(" ").filter(Boolean);
  return ` ${words.map((word) => word.replace(PREFIX, "")).join(" ")} `;
});

const wordsOf = (form: string): string[] => form.trim().split(" ");

/** Tells whether a word without prefixes is in a list, which is folded when first needed, like the keywords below. */
function isOneOf(list: readonly string[]): (word: string) => boolean {
  let forms: Set<string> | null = null;
  return (word) => (forms ??= new Set(list.flatMap((each) => wordsOf(keywordForm(each))))).has(word);
}

/** The keywords, folded when first needed, since most pages that load this file only read records. */
let keywords: (readonly [PnlCategory, readonly string[]])[] | null = null;

/**
 * Finds "cash" in cash sales and purchases, where it names no part of the balance sheet. They must begin the name,
 * since «صندوق المبيعات النقدية» is a cash box.
 */
const IN_CASH = /^ (مبيعات|مشتريات) نقديه(?= )|^ cash (?=(?:sales|purchases) )/;

/** The categories that an account's name speaks of, in the order of the keywords. */
const categoriesIn = memoized((name): readonly PnlCategory[] => {
  const text = keywordForm(name).replace(IN_CASH, " $1");
  const found = categoriesNamed(text);
  if (found[0] !== "revenue" && found[0] !== "balance_sheet") return found;
  return categoriesNamed(withoutPurposes(text));
});

function categoriesNamed(text: string): PnlCategory[] {
  keywords ??= ACCOUNT_KEYWORDS.map(([category, words]) => [category, words.map(keywordForm)]);
  return keywords
    .filter(([, forms]) => forms.some((form) => text.includes(form)))
    .map(([category]) => category);
}

const isOutstanding = isOneOf(OUTSTANDING);

/**
 * The Arabic words for a cost, which are heads as well, since an Arabic name begins with what the account is: «وقود
 * سيارات المبيعات». In English such a word may name goods for sale: "Sales water pumps".
 */
const ARABIC_COSTS = ACCOUNT_KEYWORDS.flatMap(([category, words]) =>
  isOfExpense(category) && category !== "admin_other"
    ? words.filter((word) => /^[\u0621-\u064A]+$/.test(word))
    : [],
);
const isHead = isOneOf([...HEADS, ...ARABIC_COSTS]);
const isPurpose = isOneOf(PURPOSES);
const ENGLISH = /^[a-z]/;
const LINK = /^(?:of|on|for|from|by|under)$/;
const PROVISION = /^provisions?$/;

/**
 * Leaves out the words that only say what an account is for. Such a word follows the head, which says what the account
 * is, as in «عمولة المبيعات» and "commission on sales". In English it may also come before the head, as in "sales
 * commission", but not in "sales on commission".
 */
function withoutPurposes(text: string): string {
  const words = wordsOf(text);
  const firstHead = words.findIndex(isHead);
  if (firstHead < 0) return text;
  let isBeforeHead = false;
  const kept: string[] = [];
  for (const [position, word] of [...words.entries()].reverse()) {
    // In "bonus provision" the provision is what the account is.
    const isBehindHead = position > firstHead && !PROVISION.test(word);
    const isForHead = isBehindHead || (isBeforeHead && ENGLISH.test(word));
    if (!isForHead || !isPurpose(word)) kept.push(word);
    if (isHead(word)) isBeforeHead = true;
    else if (LINK.test(word)) isBeforeHead = false;
  }
  return ` ${kept.reverse().join(" ")} `;
}
