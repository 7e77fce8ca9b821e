import * as z from "zod";
import { count, yearMonth } from "../../fields.ts";
import { ledgerDay, monthRange, MonthRangeQuerySchema, statement } from "./report-forms.ts";

const text = z.string().nullable();

export const LedgerCheckQuerySchema = MonthRangeQuerySchema;
export type LedgerCheckQuery = z.infer<typeof LedgerCheckQuerySchema>;

/** By how many riyals a voucher must be off to be listed; the others are only counted. */
export const LEDGER_CHECK_THRESHOLD = 0.05;
export const LEDGER_CHECK_MAX_VOUCHERS = 100;
export const LEDGER_CHECK_MAX_LINES = 20;

/** Vouchers that don't balance, or only do so over several months. */
export const LedgerCheckSchema = z.object({
  available: z.boolean(),
  ...monthRange,
  years: z.array(z.string()),
  months: z.array(
    z.object({
      month: yearMonth,
      entries: count,
      debit: z.number(),
      credit: z.number(),
      net: z.number(),
      vouchers: count,
    }),
  ),
  missingMonths: z.array(yearMonth),
  vouchers: z.array(
    z.object({
      docType: z.string(),
      docTypeName: text,
      docNo: text,
      postingSeq: text,
      months: z.array(z.object({ month: yearMonth, net: z.number() })),
      net: z.number(),
      status: z.enum(["split", "unbalanced"]),
      enteredOn: ledgerDay.nullable(),
      lineCount: count,
      lines: z.array(
        z.object({
          date: ledgerDay,
          enteredOn: ledgerDay.nullable(),
          accountCode: z.string(),
          accountName: text,
          accountNameEn: z.string().nullish(),
          description: z.string().nullish(),
          refNo: z.string().nullish(),
          statement: statement.nullable(),
          debit: z.number(),
          credit: z.number(),
        }),
      ),
    }),
  ),
  vouchersTotal: count,
  /** The vouchers below the threshold. */
  rounding: z.object({ vouchers: count, net: z.number() }),
});
export type LedgerCheck = z.infer<typeof LedgerCheckSchema>;
