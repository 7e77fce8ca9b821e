import * as z from "zod";
import { calendarDate, codeText, uuid } from "../fields.ts";
import { invoiceNumber } from "./planning-records.ts";
import { INVOICE_MATCHES, STOP_STATUSES } from "./vocabulary.ts";

/** The trip and the stop being edited, if any. */
export const InvoiceContextSchema = z.object({ tripId: uuid.optional(), stopId: uuid.optional() });
export type InvoiceContext = z.infer<typeof InvoiceContextSchema>;

/** The stop that already carries an invoice. */
export const InvoiceOnStopSchema = z.object({
  date: calendarDate,
  status: z.enum(STOP_STATUSES),
  sameTrip: z.boolean(),
});
export type InvoiceOnStop = z.infer<typeof InvoiceOnStopSchema>;

export const CustomerInvoiceSchema = z.object({
  number: z.string(),
  date: calendarDate,
  branchName: z.string().nullable(),
  branchNameEn: z.string().nullish(),
  onStop: InvoiceOnStopSchema.nullable(),
});
export type CustomerInvoice = z.infer<typeof CustomerInvoiceSchema>;

export const CustomerInvoicesSchema = z.object({
  /** How many days back the invoices were looked for. */
  days: z.int().positive(),
  latestImport: calendarDate.nullable(),
  invoices: z.array(CustomerInvoiceSchema).max(30),
});
export type CustomerInvoices = z.infer<typeof CustomerInvoicesSchema>;

export const InvoiceCheckSchema = z.strictObject({
  ...InvoiceContextSchema.shape,
  customerNo: codeText,
  numbers: z.array(invoiceNumber).min(1).max(30),
});
export type InvoiceCheck = z.infer<typeof InvoiceCheckSchema>;

export const InvoiceCheckResultSchema = z.object({
  latestImport: calendarDate.nullable(),
  results: z
    .array(
      z.object({
        number: z.string(),
        match: z.enum(INVOICE_MATCHES),
        date: calendarDate.nullable(),
        onStop: InvoiceOnStopSchema.nullable(),
      }),
    )
    .max(30),
});
export type InvoiceCheckResult = z.infer<typeof InvoiceCheckResultSchema>;
