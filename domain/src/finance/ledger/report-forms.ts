import * as z from "zod";
import { queryNumber, yearMonth } from "../../forms.ts";
import { PNL_CATEGORIES } from "./pnl-categories.ts";

/** A day by its form: it may be the 31st of February, as the ERP's exports have it. */
export const ledgerDay = z.string().regex(/^\d{4}-(?:0[1-9]|1[0-2])-(?:0[1-9]|[12]\d|3[01])$/);

export const PnlCategorySchema = z.enum(PNL_CATEGORIES);

/** A name of the ERP with its English form. */
export const named = { name: z.string().nullable(), nameEn: z.string().nullish() };

/** Both ends may be left out, and their order isn't checked. */
export const MonthRangeQuerySchema = z.object({ from: yearMonth.optional(), to: yearMonth.optional() });

export const YearQuerySchema = z.object({ year: queryNumber(z.int().min(2000).max(2100)).optional() });

/** What a report covers. */
export const monthRange = { from: yearMonth.nullable(), to: yearMonth.nullable() };

/** Where an account belongs. */
export const statement = z.enum(["balance_sheet", "income_statement"]);
