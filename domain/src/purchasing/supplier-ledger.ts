/*
 * Defines the period asked of a supplier's ledger and the account returned for it: an opening
 * balance and the entries, each with a debit, a credit and, where known, a running balance.
 */
import * as z from "zod";
import { afterFields, calendarDate, uuid } from "../fields.ts";

/**
 * Both dates must be given. A single day, with `from` equal to `to`, passes; a reversed period is
 * reported on `to`.
 */
export const SupplierLedgerQuerySchema = z
  .object({ from: calendarDate, to: calendarDate })
  .refine(({ from, to }) => from <= to, {
    path: ["to"],
    message: "End date must be on or after start date",
    ...afterFields,
  });
export type SupplierLedgerQuery = z.infer<typeof SupplierLedgerQuerySchema>;

/** A supplier's account as the ERP keeps it. */
export const SupplierLedgerSchema = z.object({
  supplierCode: z.string(),
  from: calendarDate,
  to: calendarDate,
  /** The balance before the first day. */
  opening: z.number().nullable(),
  entries: z.array(
    z.object({
      id: uuid,
      entryDate: calendarDate,
      docType: z.string(),
      docTypeName: z.string().nullable(),
      docNo: z.string().nullable(),
      postingSeq: z.string().nullable(),
      debit: z.number(),
      credit: z.number(),
      runningBalance: z.number().nullable(),
      description: z.string().nullish(),
      refNo: z.string().nullish(),
    }),
  ),
});
export type SupplierLedger = z.infer<typeof SupplierLedgerSchema>;
