import * as z from "zod";
import { afterFields, calendarDate, uuid } from "../../fields.ts";
import { normalizeMoney } from "../../foundation/money.ts";
import { ARRANGEMENT_KINDS } from "./arrangement-accounts.ts";
import { ARRANGEMENT_PERIODS } from "./arrangement-period.ts";

const kind = z.enum(ARRANGEMENT_KINDS);
const rebatePeriod = z.enum(ARRANGEMENT_PERIODS);
const date = calendarDate.nullable();
const text = z.string().nullable();
const english = z.string().nullish();
/** An amount as `normalizeMoney` writes it. */
const moneyText = z.string().regex(/^-?(?:0|[1-9]\d{0,13})\.\d{2}$/);

/** Names one ledger line for as long as its amounts and account stay. Texts count as they are, untrimmed. */
export const ArrangementIdentitySchema = z.strictObject({
  docType: z.string().min(1).max(8),
  voucherKey: z
    .string()
    .max(36)
    .regex(/^(?:seq|no):/),
  accountCode: z.string().min(1).max(32),
  entryDate: calendarDate,
  debit: moneyText,
  credit: moneyText,
});
export type ArrangementIdentity = z.infer<typeof ArrangementIdentitySchema>;

/**
 * A line's identity; throws for an amount that isn't decimal text with two decimals at most. Equal lines of one voucher
 * share it, so mark them as not `correctable`: a correction of one would change them all.
 */
export function arrangementIdentity(line: {
  docType: string;
  postingSeq?: string | null;
  docNo?: string | null;
  accountCode: string;
  entryDate: string;
  debit: string;
  credit: string;
}): ArrangementIdentity {
  return {
    docType: line.docType,
    voucherKey: line.postingSeq ? `seq:${line.postingSeq}` : `no:${line.docNo ?? ""}`,
    accountCode: line.accountCode,
    entryDate: line.entryDate,
    debit: normalizeMoney(line.debit),
    credit: normalizeMoney(line.credit),
  };
}

/** What somebody set right by hand. */
export const ArrangementCorrectionSchema = z
  .strictObject({
    kind: kind.nullable(),
    supplierCode: z.string().min(1).max(32).nullable(),
    employeeId: uuid.nullable(),
    rebatePeriod: rebatePeriod.nullable(),
    periodStart: date,
    periodEnd: date,
    excluded: z.boolean(),
  })
  .refine(
    ({ rebatePeriod: period, periodStart: start, periodEnd: end }) =>
      start === null || end === null ? start === end : period !== null && period !== "none" && start <= end,
    { ...afterFields, path: ["periodEnd"], message: "Choose a period and give both dates in order" },
  );
export type ArrangementCorrection = z.infer<typeof ArrangementCorrectionSchema>;

export const ArrangementCorrectionKeySchema = z.strictObject({ identity: ArrangementIdentitySchema });
export type ArrangementCorrectionKey = z.infer<typeof ArrangementCorrectionKeySchema>;

export const ArrangementCorrectionPutSchema = ArrangementCorrectionKeySchema.extend({
  correction: ArrangementCorrectionSchema,
});
export type ArrangementCorrectionPut = z.infer<typeof ArrangementCorrectionPutSchema>;

export const ContributionSettingsSchema = z.strictObject({
  /** Whether outside commissions count against the employee to whom their payee is linked. */
  chargeLinkedOutsideCommissions: z.boolean(),
});
export type ContributionSettings = z.infer<typeof ContributionSettingsSchema>;

export const ArrangementsQuerySchema = z
  .object({ from: calendarDate.optional(), to: calendarDate.optional() })
  .refine(({ from, to }) => from === undefined || to === undefined || from <= to, {
    ...afterFields,
    path: ["to"],
    message: "End date must be on or after start date",
  });
export type ArrangementsQuery = z.infer<typeof ArrangementsQuerySchema>;

const line = z.object({
  identity: ArrangementIdentitySchema,
  accountName: text,
  accountNameEn: english,
  description: text,
  kind,
  intendedKind: kind.nullable(),
  expectedAccount: text,
  rebatePeriod,
  periodStart: date,
  periodEnd: date,
  payee: text,
  rule: z.string(),
  supplierCode: text,
  supplierName: text,
  supplierNameEn: english,
  matchedBySupplierStatement: z.boolean(),
  employeeId: uuid.nullable(),
  employeeName: text,
  employeeNameEn: english,
  salesRepCode: text,
  amount: z.number(),
  /** The VAT that was booked together with the line. */
  vatLines: z.array(z.object({ accountCode: z.string(), debit: z.number(), credit: z.number() })),
  /** Whether another period is used, since the narrative names none. */
  periodFallback: z.boolean(),
  correctable: z.boolean(),
  correction: ArrangementCorrectionSchema.nullable(),
});

const supplier = z.object({
  supplierCode: z.string(),
  name: z.string(),
  nameEn: english,
  periods: z.array(
    z.object({
      period: z.string(),
      rebates: z.number(),
      netPurchases: z.number(),
      /** The discounts on the purchase invoices themselves. */
      onBillDiscount: z.number(),
      rate: z.number().nullable(),
    }),
  ),
  terms: z.array(
    z.object({
      label: z.string(),
      nameEn: english,
      cadence: z.enum(["invoice", "quarterly", "annual"]),
      percent: z.number(),
      effectiveFrom: calendarDate,
      effectiveTo: date,
    }),
  ),
  suggestion: z.object({ cadence: z.enum(["quarterly", "annual"]), percent: z.number() }).nullable(),
});

/** One payee's commissions and incentives of one month. */
const payee = z.object({
  payee: text,
  payeeEn: english,
  employeeId: uuid.nullable(),
  salesRepCode: text,
  group: z.enum(["staff", "outside"]),
  month: z.string(),
  commissions: z.number(),
  incentives: z.number(),
  fallbackCount: z.int(),
});

/** Rebates, commissions and the like, as the ledger tells them. */
export const ArrangementsSchema = z.object({
  from: calendarDate,
  to: calendarDate,
  lines: z.array(line),
  totals: z.array(z.object({ kind, period: z.string(), amount: z.number(), fallbackCount: z.int() })),
  suppliers: z.array(supplier),
  payees: z.array(payee),
  /** The suppliers and employees whom a correction may name. */
  supplierOptions: z.array(z.object({ supplierCode: z.string(), name: z.string(), nameEn: english })),
  employeeOptions: z.array(z.object({ id: uuid, code: z.string(), name: z.string(), nameEn: english })),
});
export type Arrangements = z.infer<typeof ArrangementsSchema>;
