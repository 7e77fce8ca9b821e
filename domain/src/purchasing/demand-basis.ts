import * as z from "zod";
import { yearMonth } from "../fields.ts";

/** The forecast methods; ties between them go to the earlier one. */
export const DEMAND_METHODS = [
  "avg3",
  "clean",
  "seasonal",
  "full",
  "ses",
  "croston",
  "sba",
  "tsb",
  "calendar",
  "holt_damped",
] as const;
export type DemandMethod = (typeof DEMAND_METHODS)[number];

/** Where the monthly demand of a reorder row comes from; such rows carry these fields at their own level. */
export const DemandBasisSchema = z.object({
  monthlyDemand: z.number().optional(),
  demandSource: z.enum(["engine", "sales"]).optional(),
  demandMethod: z.enum(DEMAND_METHODS).nullish(),
  censoredMonths: z.array(yearMonth).optional(),
});
export type DemandBasis = z.infer<typeof DemandBasisSchema>;
