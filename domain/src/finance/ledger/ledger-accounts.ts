import * as z from "zod";
import { count, yearMonth } from "../../fields.ts";
import { PaginationQuerySchema } from "../../foundation/session-records.ts";
import { PnlCategorySchema } from "./report-forms.ts";

const accountCode = z.string().min(1).max(32);
const text = z.string().nullable();

export const GlAccountQuerySchema = PaginationQuerySchema.extend({ category: PnlCategorySchema.optional() });
export type GlAccountQuery = z.infer<typeof GlAccountQuerySchema>;

export const GlAccountSchema = z.object({
  accountCode: z.string(),
  nameAr: text,
  nameEn: z.string().nullish(),
  parentCode: text,
  parentName: text,
  parentNameEn: z.string().nullish(),
  onyxType: text,
  isParent: z.boolean(),
  suggestedCategory: PnlCategorySchema,
  /** The category that was set by hand, which goes before the suggested one. */
  category: PnlCategorySchema.nullable(),
  effectiveCategory: PnlCategorySchema,
  net12m: z.number(),
  lastMonth: yearMonth.nullable(),
});
export type GlAccount = z.infer<typeof GlAccountSchema>;

export const GlAccountListSchema = z.object({
  items: z.array(GlAccountSchema),
  total: count,
  limit: z.int(),
  offset: z.int(),
});
export type GlAccountList = z.infer<typeof GlAccountListSchema>;

export const GlAccountParamsSchema = z.object({ accountCode });

/** Sets an account's category by hand; null takes it away again. */
export const GlAccountUpdateSchema = z.object({ category: PnlCategorySchema.nullable() });
export type GlAccountUpdate = z.infer<typeof GlAccountUpdateSchema>;

/** The accounts whose lines keep their descriptions here. */
export const LedgerDescriptionAccountsSchema = z.object({
  accounts: z.array(z.object({ accountCode: z.string(), nameAr: text, nameEn: z.string().nullish() })),
});
export type LedgerDescriptionAccounts = z.infer<typeof LedgerDescriptionAccountsSchema>;

export const LedgerDescriptionAccountUpdateSchema = z.object({ accountCode, keep: z.boolean() });
export type LedgerDescriptionAccountUpdate = z.infer<typeof LedgerDescriptionAccountUpdateSchema>;
