/*
 * Describes the requests and answers for closing a branch's cash day, where the counted cash is
 * set against what the sources expect. A first submission has no revision, while a correction or a
 * reread must name the one it starts from, and earlier states are listed in the day's history.
 * Requests are strict and refuse unknown keys, whereas answers silently drop them. Amounts are
 * only checked for their form; whether a difference fits its count isn't tested here.
 */
import * as z from "zod";
import { calendarDate, codeText, trimmedText, utcDateTime, yearMonth } from "../../fields.ts";

/** How many riyals the counted cash may be off in a branch that has no tolerance of its own. */
export const DEFAULT_CASH_CLOSING_TOLERANCE = 50;

/**
 * Looks only at the first four characters, so one check serves both days and months.
 */
const hasRealYear = (date: string) => !date.startsWith("0000");
const day = calendarDate.refine(hasRealYear);
/**
 * Zero is a valid count, and fractions stop at two decimals: 12.34 passes, 12.345 and -1 don't.
 * The tolerance follows the same limits.
 */
const counted = z.number().min(0).max(999_999_999_999.99).multipleOf(0.01);
const remark = trimmedText(0, 1000);
const person = z.object({ name: z.string(), nameEn: z.string().nullable() });
const cashBox = z.string().min(1).max(16);
const voucherNo = z.string().min(1).max(32);
const revision = z.int().min(1);

export const CashClosingBranchSchema = z.object({ code: codeText, nameAr: z.string(), nameEn: z.string() });
export type CashClosingBranch = z.infer<typeof CashClosingBranchSchema>;

export const CashClosingBranchesSchema = z.object({ branches: z.array(CashClosingBranchSchema) });

/**
 * Spread into the requests about one day, so that they name it in the same way.
 */
const branchDay = { branch: codeText, day };

export const CashClosingQuerySchema = z.strictObject(branchDay);
export type CashClosingQuery = z.infer<typeof CashClosingQuerySchema>;

/**
 * Takes only what was counted. Being strict, it refuses a request that brings its own `expected`
 * or `difference`.
 */
export const CashClosingSubmitSchema = z.strictObject({
  ...branchDay,
  counted,
  notes: remark.optional(),
  reason: remark.optional(),
});
export type CashClosingSubmit = z.infer<typeof CashClosingSubmitSchema>;

/** `revision` is the one being corrected. */
export const CashClosingCorrectSchema = CashClosingSubmitSchema.extend({ revision });
export type CashClosingCorrect = z.infer<typeof CashClosingCorrectSchema>;

/** Reads a closed day's sources again. */
export const CashClosingRereadSchema = z.strictObject({ ...branchDay, revision });
export type CashClosingReread = z.infer<typeof CashClosingRereadSchema>;

export const CashClosingToleranceSchema = z.strictObject({ tolerance: counted });
export type CashClosingTolerance = z.infer<typeof CashClosingToleranceSchema>;

/**
 * `day` and `issuedOn` are separate dates and aren't compared, so a voucher may have been issued
 * on another day than the one at hand. `paid` works both ways: false is as valid as true.
 */
export const CashClosingVoucherUpdateSchema = z.strictObject({
  ...branchDay,
  cashBox,
  voucherNo,
  issuedOn: day,
  paid: z.boolean(),
});
export type CashClosingVoucherUpdate = z.infer<typeof CashClosingVoucherUpdateSchema>;

/** Assigns a cash box of the ERP to a branch. */
export const CashClosingBoxUpdateSchema = z.strictObject({ cashBox, branch: codeText });
export type CashClosingBoxUpdate = z.infer<typeof CashClosingBoxUpdateSchema>;

export const CashClosingMonthQuerySchema = z.strictObject({ month: yearMonth.refine(hasRealYear) });
export type CashClosingMonthQuery = z.infer<typeof CashClosingMonthQuerySchema>;

export const CashClosingVoucherSchema = z.object({
  cashBox,
  voucherNo,
  issuedOn: day,
  paidOn: day.nullable(),
  amount: z.number(),
});
export type CashClosingVoucher = z.infer<typeof CashClosingVoucherSchema>;

/**
 * `branch` is null for a box that belongs to no branch.
 */
export const CashClosingBoxesSchema = z.object({
  boxes: z.array(
    z.object({
      cashBox,
      name: z.string().nullable(),
      nameEn: z.string().nullable(),
      branch: codeText.nullable(),
    }),
  ),
});
export type CashClosingBoxes = z.infer<typeof CashClosingBoxesSchema>;

/** What says how much cash there should be. */
export const CashClosingSourcesSchema = z.object({
  expected: z.number(),
  lines: z.array(
    z.object({
      kind: z.enum([
        "onyx_sale",
        "onyx_return",
        "checkout_sale",
        "cash_receipt",
        "cash_payment",
        "payment_voucher",
      ]),
      reference: z.string(),
      amount: z.number(),
    }),
  ),
  /** The last day that each source covers. */
  through: z.object({
    onyxSales: day.nullable(),
    checkout: day.nullable(),
    receipts: day.nullable(),
    payments: day.nullable(),
  }),
  vouchers: z.array(CashClosingVoucherSchema),
});
export type CashClosingSources = z.infer<typeof CashClosingSourcesSchema>;

/**
 * Shared by the current closing and each entry of its history. `difference` has no lower limit,
 * since less cash may be counted than expected.
 */
const closing = {
  counted,
  difference: z.number(),
  notes: z.string().nullable(),
  reason: z.string().nullable(),
  revision,
};

/**
 * The expected amount, the lines and the vouchers may be left out of `sources`, but `through` may
 * not, so readers can't rely on the first three. Each history entry keeps its own `expected`,
 * because a reread can change that amount while the count stays the same.
 */
export const CashClosingDaySchema = z.object({
  branch: CashClosingBranchSchema,
  day,
  tolerance: counted,
  sources: CashClosingSourcesSchema.partial({ expected: true, lines: true, vouchers: true }),
  /** Null while the day is open. */
  closing: z
    .object({
      ...closing,
      closedBy: person,
      closedAt: utcDateTime,
      history: z.array(
        z.object({
          ...closing,
          operation: z.enum(["submit", "correct", "reread"]),
          expected: z.number(),
          changedBy: person,
          changedAt: utcDateTime,
        }),
      ),
    })
    .nullable(),
});
export type CashClosingDay = z.infer<typeof CashClosingDaySchema>;

/**
 * A row's amounts can be null, as for a day without a count, but the sums in `summary` must be
 * numbers. Whoever adds them up has to decide what a null row contributes.
 */
export const CashClosingMonthSchema = z.object({
  month: z.string(),
  through: day,
  rows: z.array(
    z.object({
      branch: CashClosingBranchSchema,
      day,
      counted: counted.nullable(),
      expected: z.number().nullable(),
      difference: z.number().nullable(),
      open: z.boolean(),
      closedBy: person.nullable(),
    }),
  ),
  summary: z.object({
    closed: z.int(),
    missing: z.int(),
    open: z.int(),
    expected: z.number(),
    counted: z.number(),
    difference: z.number(),
  }),
});
export type CashClosingMonth = z.infer<typeof CashClosingMonthSchema>;
