import * as z from "zod";
import { count, itemNames } from "../fields.ts";
import { rounded } from "../foundation/statistics.ts";
import { type DemandMethod } from "./demand-basis.ts";

/** Why an item is not to be bought now. */
export const STOP_BUY_REASONS = ["stopped", "no_demand", "over_cover"] as const;
export type StopBuyReason = (typeof STOP_BUY_REASONS)[number];

const stopBuyReasonSchema = z.enum(STOP_BUY_REASONS);

export const StopBuyRowSchema = z.object({
  ...itemNames,
  reason: stopBuyReasonSchema,
  available: z.number(),
  monthlyDemand: z.number(),
  coverMonths: z.number().nullable(),
  valueAtCost: z.number().nullable(),
  reorderMin: z.number(),
  /** Where the minimum comes from: the platform, the ERP's reorder level, or neither. */
  minSource: z.enum(["tarvo", "onyx", "none"]),
  minimumBuys: z.boolean(),
  gapMonths: count,
});
export type StopBuyRow = z.infer<typeof StopBuyRowSchema>;

export const StopBuyListSchema = z.object({
  /** Whether there were figures of a demand run. */
  runAvailable: z.boolean(),
  /** The months of cover above which an item counts as "over_cover". */
  coverLimit: z.int(),
  counts: z.record(stopBuyReasonSchema, count),
  minimumBuys: count,
  totalValueAtCost: z.number(),
  total: count,
  items: z.array(StopBuyRowSchema).max(500),
});
export type StopBuyList = z.infer<typeof StopBuyListSchema>;

export type StopBuyInput = {
  /** Whether the item is marked as not to be bought. */
  stopped: boolean;
  monthly: number;
  /** Whether the item came too lately to be judged: never an old one that hardly sells, or it is bought again. */
  tooNew: boolean;
  /** The method behind `monthly`. */
  method: DemandMethod | null;
  regularMonthly?: number | null;
  available: number;
  /** The months of cover above which an item is not to be bought. */
  coverLimit: number;
};

export function stopBuyReason(input: StopBuyInput): StopBuyReason | null {
  if (input.stopped) return "stopped";
  if (input.monthly > 0) {
    // Rounded, since floating point makes 3.6 metres at 0.3 a month a trace more than twelve months.
    const cover = rounded(input.available / input.monthly, 6);
    return cover > input.coverLimit ? "over_cover" : null;
  }
  // A seasonal method may forecast nothing for an item that does sell in other months.
  const sells = input.method !== "avg3" && (input.regularMonthly ?? 0) > 0;
  return input.tooNew || sells ? null : "no_demand";
}
