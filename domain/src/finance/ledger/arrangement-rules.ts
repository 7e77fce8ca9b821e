import {
  arrangementExpectedAccount,
  type ArrangementKind,
  COMMISSION,
  foldAccountName,
  isAccount,
  isArrangementAccount,
} from "./arrangement-accounts.ts";
import { splitNarrative } from "./arrangement-payee.ts";
import { type ArrangementPeriodDates, periodOf } from "./arrangement-period.ts";
import { foldNarrative } from "./narrative.ts";

export interface ArrangementLine {
  description: string | null;
  accountCode: string;
  accountName?: string | null;
  credit: string | number;
  entryDate: string;
}

export interface ClassifiedArrangement extends ArrangementPeriodDates {
  kind: ArrangementKind;
  /** What a misbooked line is meant to be. */
  intendedKind: ArrangementKind | null;
  expectedAccount: string | null;
  payee: string | null;
  /** The id of the rule that decided. */
  rule: string;
}

interface Entry {
  line: ArrangementLine;
  text: string;
  isCustomer: () => boolean;
}

const INCENTIVE = /حافز|حوافز/;
const DISCOUNT = /خصم/;
const OUTSIDER =
  /(?:^| )و?(?:ال|لل|ل)?(?:كهربائي|سباك)(?:ين|ون)?(?= |$)|خارجي|مندوب (?:(?:ال)?(?:شركه|مؤسسه|عميل)|العملاء)/;
const TRADE_WORK = /(?:^| )و?(?:ال|لل|ل)?(?:مقاول|فني|معلم|اعمال)(?:ين?|ون)? (?:ال)?(?:سباكه|كهربا)/;
/**
 * Whether somebody from outside the firm is paid, such as a plumber or a contractor for plumbing. «السباكة» (plumbing)
 * isn't enough, since the firm may have a department for it.
 */
const isForOutsider = (text: string): boolean => OUTSIDER.test(text) || TRADE_WORK.test(text);
const CUSTOMER = /(?:^| )(?:ال|لل|ل)?(?:عميل|عملاء|زبون)(?= |$)/;
const FINANCING = /(?:فوائد|فائده|هامش) (?:ال)?(?:تمويل|مديونيه)/;
const WRITE_OFF = /(?:تصفيه|شطب) (?:حساب )?(?:ال)?سلف/;
const PAID_EARLY =
  /(?:سداد|دفع) (?:(?:ال)?(?:رصيد|مبلغ) )?(?:بالكامل|(?:ال)?كامل|(?:ال)?مبكر)|كامل (?:ال)?سداد|تعجيل (?:ال)?(?:سداد|دفع)/;

/** The first rule that matches decides. */
const RULES: readonly {
  id: string;
  kind: ArrangementKind;
  intendedKind?: (entry: Entry) => ArrangementKind;
  matches: (entry: Entry) => boolean;
}[] = [
  {
    id: "customer_in_earned_discount",
    kind: "misbooked",
    intendedKind: () => "customer_discount",
    matches: ({ line, text, isCustomer }) =>
      isAccount(line.accountCode, "earnedDiscountAccount") &&
      Number(line.credit) > 0 &&
      (CUSTOMER.test(text) || isCustomer()),
  },
  {
    id: "commission_in_donations",
    kind: "misbooked",
    intendedKind: ({ text }) => (isForOutsider(text) ? "outside_commission" : "staff_commission"),
    matches: ({ line, text }) =>
      COMMISSION.test(text) &&
      (isAccount(line.accountCode, "donationsAccount") ||
        foldAccountName(line.accountName ?? "").includes("تبرعات")),
  },
  {
    id: "financing_interest_or_margin",
    kind: "financing_cost",
    matches: ({ text }) => FINANCING.test(text),
  },
  { id: "advance_write_off", kind: "write_off", matches: ({ text }) => WRITE_OFF.test(text) },
  {
    id: "discount_to_customer",
    kind: "customer_discount",
    matches: ({ text }) => DISCOUNT.test(text) && CUSTOMER.test(text),
  },
  {
    id: "outside_commission",
    kind: "outside_commission",
    matches: ({ text }) => COMMISSION.test(text) && isForOutsider(text),
  },
  {
    id: "outside_representative",
    kind: "outside_commission",
    matches: ({ line, text }) =>
      isAccount(line.accountCode, "commissionAccount") && text.includes("مندوب خارجي"),
  },
  {
    id: "staff_commission",
    kind: "staff_commission",
    matches: ({ line, text }) =>
      COMMISSION.test(text) &&
      (isAccount(line.accountCode, "commissionAccount") || /مبيعات|بائع|بياع|مندوب|موظف/.test(text)),
  },
  {
    id: "outside_incentive",
    kind: "outside_incentive",
    matches: ({ text }) => INCENTIVE.test(text) && isForOutsider(text),
  },
  {
    id: "staff_incentive",
    kind: "staff_incentive",
    matches: ({ line, text }) =>
      INCENTIVE.test(text) &&
      (isAccount(line.accountCode, "incentiveAccount") || /اداء|اداري|سائق|سواق|موظف/.test(text)),
  },
  {
    id: "full_or_early_payment",
    kind: "early_payment_discount",
    matches: ({ text }) => DISCOUNT.test(text) && PAID_EARLY.test(text),
  },
  {
    id: "supplier_discount",
    kind: "supplier_rebate",
    matches: ({ line, text }) =>
      DISCOUNT.test(text) &&
      (isAccount(line.accountCode, "earnedDiscountAccount") ||
        /فاتوره (?:ال)?مشتريات/.test(text) ||
        `${text} ${foldAccountName(line.accountName ?? "")}`.includes("خصم مكتسب")),
  },
  {
    id: "arrangement_account_unmatched",
    kind: "unsorted",
    matches: ({ line }) => isArrangementAccount(line.accountCode, line.accountName),
  },
  { id: "ordinary_entry", kind: "ordinary", matches: () => true },
];

/**
 * What a ledger line really is, by its narrative and account: the ERP only knows a journal entry. Pass a matcher that
 * knows the customers, or their discounts count as rebates from suppliers. Ask about all lines of the profit and loss
 * and no others, since a voucher's cash side has the same text and would count twice.
 */
export function classifyArrangement(
  line: ArrangementLine,
  matcher?: { isCustomer(payee: string | null): boolean } | null,
): ClassifiedArrangement {
  const description = line.description ?? "";
  const text = foldNarrative(description);
  const { narrative, payee } = splitNarrative(description, text, line.entryDate);
  const entry: Entry = { line, text, isCustomer: () => matcher?.isCustomer(payee) ?? false };
  const rule = RULES.find(({ matches }) => matches(entry))!;
  const intendedKind = rule.intendedKind?.(entry) ?? null;
  const foldedNarrative = narrative === description ? text : foldNarrative(narrative);
  const { rebatePeriod, periodStart, periodEnd } = periodOf(narrative, foldedNarrative, line.entryDate);
  return {
    kind: rule.kind,
    intendedKind,
    expectedAccount: arrangementExpectedAccount(intendedKind ?? rule.kind, line.accountCode),
    rebatePeriod,
    periodStart,
    periodEnd,
    payee,
    rule: rule.id,
  };
}
