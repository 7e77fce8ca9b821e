import * as z from "zod";
import { count } from "../../fields.ts";
import { MoneySchema } from "../checkout/amounts.ts";

export const totals = z.object({ net: MoneySchema, vat: MoneySchema, total: MoneySchema });

/** How many documents there are, and what they come to. */
export const countedTotals = z.object({ count, ...totals.shape });
