import { type DemandMethod } from "../demand-basis.ts";
import { type Score } from "./profile-records.ts";
import { type DemandClass } from "./vocabulary.ts";

/** What was expected of one item for one past month, and what then sold. */
export interface BacktestPair {
  itemCode: string;
  month: string;
  /** Class and category as they were known before that month. */
  demandClass: DemandClass;
  category: string;
  /** The regular sales of the month. */
  actual: number;
  actualRaw: number;
  /** The error of a naive guess, where it is known. */
  scale: number | null;
  forecasts: Partial<Record<DemandMethod, number>>;
}

export type BacktestScore = Required<Score>;

/** How one method did for all items, for a class, or for a class within a category. */
export interface MethodCell extends BacktestScore {
  method: DemandMethod;
  scope: "all" | "class" | "category";
  demandClass: DemandClass | null;
  category: string | null;
}
