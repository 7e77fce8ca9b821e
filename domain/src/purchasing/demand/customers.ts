import { compareTexts } from "../../collation.ts";
import { round3, round4, sum } from "../../foundation/statistics.ts";
import { normalizeArabic } from "../../foundation/text.ts";
import { customerMonthTotals } from "./cleaning.ts";
import { type CustomerMonthLine, type CustomerOptions, type DemandCustomer } from "./input.ts";
import { type CashAccount } from "./profile-records.ts";
import { CASH_ACCOUNT_RULES } from "./rules.ts";

/** «كاش» and «كاشير» count as whole words only, since «عكاشة» and «كاشغري» are names. */
const CASH_NAME = /نقد|(?<!\p{L})و?(?:ب?ال|لل?|ب)?كاش(?:ير)?(?!\p{L})|cash|walk ?in/u;

/**
 * Finds the accounts that the counter uses for everybody who pays cash: they buy too much and too many things for one
 * customer, or their name says so.
 */
export function detectCashAccounts(
  customers: readonly DemandCustomer[],
  totals: { documents: number; items: number },
): CashAccount[] {
  return customers
    .map((customer) => {
      const docShare = shareOf(customer.documents, totals.documents);
      const itemShare = shareOf(customer.items, totals.items);
      return {
        ...customer,
        docShare: round4(docShare),
        itemShare: round4(itemShare),
        reasons: cashReasons(customer, docShare, itemShare),
      };
    })
    .filter(({ reasons }) => reasons.length > 0)
    .sort((a, b) => b.documents - a.documents || compareTexts(a.customerNo, b.customerNo));
}

/** At most 1: a customer can have bought more items than today's catalogue still has. */
const shareOf = (part: number, total: number) => (total === 0 ? 0 : Math.min(1, part / total));

function cashReasons(
  { name, nameEn, documents, hasSite }: DemandCustomer,
  docShare: number,
  itemShare: number,
): CashAccount["reasons"] {
  const rules = CASH_ACCOUNT_RULES;
  const byVolume =
    !hasSite && documents >= rules.minDocuments && docShare >= rules.docShare && itemShare >= rules.itemShare;
  const saysCash = [name, nameEn].some((text) => text != null && CASH_NAME.test(normalizeArabic(text)));
  const byName = saysCash && documents >= rules.minDocumentsByName;
  return [...(byVolume ? (["volume"] as const) : []), ...(byName ? (["name"] as const) : [])];
}

export interface CustomerShare {
  /** The customer's share of all that customers bought, from 0 to 1. */
  share: number;
  customer: string;
  customerName: string | null;
  total: number;
  customers: number;
  months: number;
}

/**
 * How much of an item goes to the customer who buys most of it; null where nobody bought any. Pass the accounts that
 * `detectCashAccounts` finds, or the counter's is the best customer of most items.
 */
export function topCustomerShare(
  lines: readonly CustomerMonthLine[],
  months: readonly string[],
  options: CustomerOptions = {},
): CustomerShare | null {
  const totals = customerMonthTotals(lines, months, options);
  const customers = new Map<string, { qty: number; name: string | null }>();
  for (const { customer, customerName, qty } of totals) {
    const known = customers.get(customer);
    customers.set(customer, { qty: round3((known?.qty ?? 0) + qty), name: known?.name ?? customerName });
  }
  const [top] = [...customers].sort(([a, { qty: x }], [b, { qty: y }]) => y - x || compareTexts(a, b));
  if (!top) return null;
  const [customer, { qty, name }] = top;
  const total = sum(totals.map((row) => row.qty));
  return {
    share: round4(qty / total),
    customer,
    customerName: name,
    total: round3(total),
    customers: customers.size,
    months: new Set(totals.map(({ month }) => month)).size,
  };
}
