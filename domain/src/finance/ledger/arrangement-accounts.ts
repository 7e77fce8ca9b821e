import { memoized } from "../../memo.ts";
import { foldNarrative } from "./narrative.ts";

export const ARRANGEMENT_KINDS = [
  "supplier_rebate",
  "early_payment_discount",
  "staff_commission",
  "outside_commission",
  "staff_incentive",
  "outside_incentive",
  "financing_cost",
  "write_off",
  "customer_discount",
  "misbooked",
  "unsorted",
  "ordinary",
] as const;
export type ArrangementKind = (typeof ARRANGEMENT_KINDS)[number];

/** Codes of the firm's chart of accounts. */
export interface ArrangementAccountSettings {
  /** Discounts and rebates from suppliers. */
  earnedDiscountAccount: string;
  customerDiscountAccount: string;
  commissionAccount: string;
  incentiveAccount: string;
  donationsAccount: string;
  /** One more account on which arrangements are found; none is expected there. */
  extraArrangementAccount: string;
}

/** The account on which each kind is booked. */
const ACCOUNT_OF_KIND: Partial<Record<ArrangementKind, keyof ArrangementAccountSettings>> = {
  supplier_rebate: "earnedDiscountAccount",
  early_payment_discount: "earnedDiscountAccount",
  staff_commission: "commissionAccount",
  outside_commission: "commissionAccount",
  staff_incentive: "incentiveAccount",
  outside_incentive: "incentiveAccount",
  customer_discount: "customerDiscountAccount",
};
const ARRANGEMENT_ACCOUNTS = [...Object.values(ACCOUNT_OF_KIND), "extraArrangementAccount"] as const;

let accounts: Partial<ArrangementAccountSettings> = {};

/**
 * Tells on which accounts arrangements are booked. The server calls this once, when it starts; until then, texts and
 * account names alone decide.
 */
export function configureArrangementAccounts(settings: ArrangementAccountSettings): void {
  accounts = { ...settings };
}

export const isAccount = (code: string, which: keyof ArrangementAccountSettings): boolean =>
  accounts[which] === code;

/** Folds each account's name only once, since the same few names are on all ledger lines. */
export const foldAccountName = memoized(foldNarrative);

/**
 * Finds commissions that people get, not those that a bank takes, such as «عمولات بنكية», «عمولة تحويل», «عمولة مبيعات
 * مدى» and «عمولة السداد بالبطاقات».
 */
export const COMMISSION =
  /(?:عموله|عمولات)(?! (?:ومصاريف |ورسوم )?(?:ال)?(?:بنكيه?|بنك|بنوك|تحويل|تحويلات|حواله|حوالات)(?: |$))(?! (?:(?:علي )?(?:ال)?(?:مبيعات|عمليات|اجهزه|سداد|دفع) )?(?:ب?ال|ب)?(?:مدي|شبكه|فيزا|بطاقه|بطاقات|نقاط (?:ال)?بيع)(?: |$))/;

/**
 * Finds accounts for discounts, incentives, rewards and free goods. The reward at the end of service is left out, since
 * it is owed by law. «مكافحة» is no reward, but the control of pests or fires.
 */
const ARRANGEMENT_NAME = /خصم|حافز|حوافز|مكاف(?!ح|\S* (?:نهايه|ترك) (?:ال)?خدمه)|مجانيه/;

/**
 * Whether an account is meant for arrangements. Don't choose the lines for `classifyArrangement` by it, since most
 * kinds are booked on other accounts, too.
 */
export function isArrangementAccount(code: string, name?: string | null): boolean {
  const folded = foldAccountName(name ?? "");
  return (
    ARRANGEMENT_ACCOUNTS.some((which) => isAccount(code, which)) ||
    ARRANGEMENT_NAME.test(folded) ||
    COMMISSION.test(folded)
  );
}

/**
 * The account on which an arrangement of this kind should have been booked; null when it is there already or no account
 * is expected.
 */
export function arrangementExpectedAccount(kind: ArrangementKind, accountCode: string): string | null {
  const which = ACCOUNT_OF_KIND[kind];
  const expected = which && accounts[which];
  return expected === undefined || expected === accountCode ? null : expected;
}
