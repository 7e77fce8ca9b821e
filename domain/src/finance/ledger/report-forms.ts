import * as z from "zod";
import { queryNumber, yearMonth } from "../../fields.ts";
import { PNL_CATEGORIES } from "./pnl-categories.ts";

/** A day by its form alone: the 31st of February passes. */
export const ledgerDay = z.string().regex(/^\d{4}-(?:0[1-9]|1[0-2])-(?:0[1-9]|[12]\d|3[01])$/);

export const PnlCategorySchema = z.enum(PNL_CATEGORIES);

/** A name of the ERP with its English form. */
export const named = { name: z.string().nullable(), nameEn: z.string().nullish() };

/** What an account or a party had, what came and went, and what it has now. */
export const movement = { opening: z.number(), debit: z.number(), credit: z.number(), closing: z.number() };

/** A range of months. Both ends may be left out, and their order isn't checked. */
export const MonthRangeQuerySchema = z.object({ from: yearMonth.optional(), to: yearMonth.optional() });

export const YearQuerySchema = z.object({ year: queryNumber(z.int().min(2000).max(2100)).optional() });

/** What a report covers. */
export const monthRange = { from: yearMonth.nullable(), to: yearMonth.nullable() };

/** Where an account belongs. */
export const statement = z.enum(["balance_sheet", "income_statement"]);
