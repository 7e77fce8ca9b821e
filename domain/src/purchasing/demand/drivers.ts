import { type DemandMethod } from "../demand-basis.ts";
import { type DemandClass } from "./vocabulary.ts";

/** A bulk purchase by a customer who rarely buys the item; `excess` is what goes beyond one typical line. */
export interface OneOffOrder {
  kind: "one_off_order";
  month: string;
  customer: string;
  customerName: string | null;
  qty: number;
  excess: number;
}

/** One month far above the rest, which counts only up to the second-highest. */
export interface SpikeMonth {
  kind: "spike_month";
  month: string;
  qty: number;
  cap: number;
}

export type CleaningDriver = OneOffOrder | SpikeMonth;

/** Why a forecast is what it is, for the purchaser who reads it. */
export type DemandDriver =
  | CleaningDriver
  | { kind: "stock_out"; months: string[] }
  | { kind: "seasonal"; factor: number; source: "item" | "category"; peakMonths: number[] }
  | { kind: "calendar"; factor: number; ramadanShare: number; hajjShare: number; summer: boolean }
  | { kind: "long_gap"; months: string[] }
  | {
      kind: "method";
      method: DemandMethod;
      demandClass: DemandClass;
      scope: "category" | "class" | "fallback";
      wape: number | null;
    };
