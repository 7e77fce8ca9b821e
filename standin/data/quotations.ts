import { type BigQuoteSource } from "@tarvo/domain/sales/rep/big-quotes";

/** A quotation large enough to be followed up until it is won or lost. */
export interface BigQuotation {
  source: BigQuoteSource;
  number: string;
  /** Number of the customer. */
  customer: string;
  amount: number;
  daysAgo: number;
  /** Days until the next follow-up; below 0 it is overdue. */
  followUpIn: number;
}

export const quotations: readonly BigQuotation[] = [
  {
    source: "tarvo",
    number: "Q-2026-0418",
    customer: "C-10118",
    amount: 186_400,
    daysAgo: 12,
    followUpIn: -2,
  },
  { source: "onyx", number: "7731", customer: "C-10640", amount: 94_250.5, daysAgo: 8, followUpIn: 0 },
  { source: "tarvo", number: "Q-2026-0436", customer: "C-10719", amount: 61_900, daysAgo: 3, followUpIn: 9 },
];
