export const DEBT_LIGHTS = ["ok", "overdue", "over_limit", "unknown"] as const;
export type DebtLight = (typeof DEBT_LIGHTS)[number];

export interface DebtFigures {
  known: boolean;
  /** Null, 0 or less means no limit, so pass 0.01 where the ERP's 0 means that the customer must pay cash. */
  creditLimit: number | null;
  balance: number;
  overdueOpen: number;
}

/** A customer's debt in one word, the most pressing one. */
export function debtLight({ known, creditLimit, balance, overdueOpen }: DebtFigures): DebtLight {
  if (!known) return "unknown";
  if (creditLimit !== null && creditLimit > 0 && balance > creditLimit) return "over_limit";
  return overdueOpen > 0 ? "overdue" : "ok";
}

export const BILL_PAYMENT_KINDS = [
  "cash",
  "transfer",
  "credit",
  "from_account",
  "cheque",
  "mixed",
  "unknown",
] as const;
export type BillPaymentKind = (typeof BILL_PAYMENT_KINDS)[number];

/** The ERP's codes of payment methods. */
const KIND_OF_CODE = new Map<number, BillPaymentKind>([
  [1, "cash"],
  [2, "cheque"],
  [3, "cash"],
  [4, "credit"],
  [6, "transfer"],
  [8, "from_account"],
]);

/** The first row that fits decides, so "credit card" is a transfer and no credit. */
const KIND_OF_WORDS: readonly (readonly [RegExp, BillPaymentKind])[] = [
  [/مختلط|mixed/, "mixed"],
  [/^(?:نقد|cash)/, "cash"],
  [/تحويل|transfer|شبكة|مدى|mada|card|visa/, "transfer"],
  [/من حساب|account/, "from_account"],
  [/آجل|اجل|credit/, "credit"],
  [/شيك|cheque|check/, "cheque"],
];

/** How an invoice of the ERP was paid, from its code or words. */
export function billPaymentKind(text: string | null | undefined): BillPaymentKind {
  const method = (text ?? "").trim().toLowerCase();
  const kind = /^[0-9]+$/.test(method)
    ? KIND_OF_CODE.get(Number(method))
    : KIND_OF_WORDS.find(([words]) => words.test(method))?.[1];
  return kind ?? "unknown";
}

export const paidOnTheDay = (kind: BillPaymentKind): boolean =>
  kind === "cash" || kind === "transfer" || kind === "cheque";
