import * as z from "zod";
import { calendarDate, count, queryNumber, yearMonth } from "../../fields.ts";
import { PAYROLL_POSTINGS } from "./payroll-check.ts";
import { ledgerDay, monthRange, MonthRangeQuerySchema, named, PnlCategorySchema } from "./report-forms.ts";

export const DailyReceiptsQuerySchema = z.object({
  day: calendarDate.refine((day) => !day.startsWith("0000"), { message: "Use a valid calendar year" }),
  limit: queryNumber(z.int().min(1).max(100)).default(25),
  offset: queryNumber(z.int().min(0).max(2_147_483_647)).default(0),
});
export type DailyReceiptsQuery = z.infer<typeof DailyReceiptsQuerySchema>;

export const DailyReceiptsSchema = z.object({
  day: calendarDate,
  importedThrough: calendarDate.nullable(),
  availability: z.enum(["available", "awaiting_import", "no_import"]),
  totalAmount: z.number(),
  voucherCount: count,
  rows: z.array(
    z.object({
      voucherNo: z.string(),
      amount: z.number(),
      cashBoxName: z.string().nullable(),
      cashBoxNameEn: z.string().nullish(),
      payMode: z.enum(["cash", "bank"]).nullable(),
    }),
  ),
  nextOffset: count.nullable(),
});
export type DailyReceipts = z.infer<typeof DailyReceiptsSchema>;

export const CashFlowQuerySchema = MonthRangeQuerySchema;
export type CashFlowQuery = z.infer<typeof CashFlowQuerySchema>;

const cashFlow = {
  receipts: z.number(),
  payments: z.number(),
  net: z.number(),
  counterSales: z.number(),
  counterCashSales: z.number(),
  counterTransferSales: z.number(),
  netWithSales: z.number(),
  internalTransfers: z.number(),
  fromCustomers: z.number(),
  toSuppliers: z.number(),
  salaries: z.number(),
  cashReceipts: z.number(),
  cashPayments: z.number(),
  receiptVouchers: count,
  paymentVouchers: count,
};

export const CashFlowSchema = z.object({
  available: z.boolean(),
  ...monthRange,
  dataAsOf: ledgerDay.nullable(),
  salesAsOf: ledgerDay.nullable(),
  months: z.array(z.object({ ...cashFlow, month: yearMonth })),
  totals: z.object(cashFlow),
  topPaymentAccounts: z.array(
    z.object({ accountCode: z.string(), ...named, category: PnlCategorySchema, amount: z.number() }),
  ),
});
export type CashFlow = z.infer<typeof CashFlowSchema>;

export const PayrollQuerySchema = MonthRangeQuerySchema;
export type PayrollQuery = z.infer<typeof PayrollQuerySchema>;

/** What `assessPayrollPosting` finds; months without a posting are left out. */
export const PayrollSchema = z.object({
  available: z.boolean(),
  source: z.enum(["ledger", "none"]),
  ...monthRange,
  dataAsOf: yearMonth.nullable(),
  typicalMonthlyCost: z.number().nullable(),
  pairs: z.array(z.object({ shortMonth: yearMonth, heavyMonth: yearMonth, averageMonthlyCost: z.number() })),
  months: z.array(
    z.object({
      month: yearMonth,
      cost: z.number(),
      posting: z.enum(PAYROLL_POSTINGS),
      paid: z.number().nullable(),
    }),
  ),
  components: z.array(
    z.object({
      accountCode: z.string(),
      ...named,
      total: z.number(),
      /** The cost of each month, in the order of `months`. */
      byMonth: z.array(z.number()),
    }),
  ),
  totals: z.object({ cost: z.number(), paid: z.number().nullable(), averageMonthlyCost: z.number() }),
});
export type Payroll = z.infer<typeof PayrollSchema>;
