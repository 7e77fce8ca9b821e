import { type DemandCoverage } from "./profile-records.ts";

/** One month of the ERP's item movement; an item has at most one for each month. */
export interface MovementMonth {
  month: string;
  /** Stock on hand when the calendar year began; read from January's row alone. */
  opening: number | null;
  purchases: number;
  /** Net of returns, so it can be negative. */
  sales: number;
}

export interface CustomerMonthLine {
  month: string;
  customer: string;
  customerName: string | null;
  qty: number;
}

export interface DemandItemHistory {
  itemCode: string;
  category: string | null;
  months: readonly MovementMonth[];
  customerMonths: readonly CustomerMonthLine[];
  /** The usual quantity on one invoice line, where it is known. */
  typicalLine: number | null;
}

export interface DemandCustomer {
  customerNo: string;
  name: string | null;
  nameEn?: string | null;
  documents: number;
  /** How many different items the customer has bought. */
  items: number;
  hasSite: boolean;
}

export interface DemandEngineOptions {
  /** How long the lists of examples in the profile are. */
  sampleSize?: number;
  seed?: number;
  permutations?: number;
  backtestMonths?: number;
}

export interface DemandEngineInput {
  /**
   * The last month with data. Leave out documents dated ahead, since the empty months before them count as a lack of
   * demand.
   */
  anchor: string;
  /** The calendar month of the run. */
  current: string;
  items: readonly DemandItemHistory[];
  customers: readonly DemandCustomer[];
  /** The engine itself uses only `lines.months` and `items.total`; the rest only goes into the profile. */
  coverage: DemandCoverage;
  options?: DemandEngineOptions;
}

/** Names the walk-in accounts, which are left out wherever customer lines are read, since they are no customers. */
export interface CustomerOptions {
  cashAccounts?: ReadonlySet<string>;
}
