import * as z from "zod";
import { offsetDateTime, uuid } from "../../fields.ts";
import { MoneySchema } from "./amounts.ts";
import { CROSSING_KINDS, CROSSING_STATES } from "./vocabulary.ts";

/** A document or payment of one system that must still be entered or matched in the other. */
export const CrossingSchema = z.object({
  id: uuid,
  kind: z.enum(CROSSING_KINDS),
  state: z.enum(CROSSING_STATES),
  locationCode: z.string().nullable(),
  customerNo: z.string().nullable(),
  /** The number of the document in the ERP. */
  onyxNumber: z.string().nullable(),
  proofNumber: z.string().nullable(),
  amount: MoneySchema.nullable(),
  createdAt: offsetDateTime,
});
export type Crossing = z.infer<typeof CrossingSchema>;
