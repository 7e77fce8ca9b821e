import * as z from "zod";
import { storedFileKey } from "./references.ts";

/** The types of photos and files that the platform takes and reads as supplier invoices. */
export const SUPPLIER_INVOICE_FILE_TYPES = ["image/jpeg", "image/png", "application/pdf"] as const;
export type SupplierInvoiceFileType = (typeof SUPPLIER_INVOICE_FILE_TYPES)[number];

export const SUPPLIER_INVOICE_FILE_RULES = {
  maxBytes: 10 * 1024 * 1024,
  dailyReads: 200,
} as const;

export const SupplierInvoiceUploadSchema = z.strictObject({
  contentType: z.enum(SUPPLIER_INVOICE_FILE_TYPES),
  bytes: z.int().min(1).max(SUPPLIER_INVOICE_FILE_RULES.maxBytes),
});
export type SupplierInvoiceUpload = z.infer<typeof SupplierInvoiceUploadSchema>;

/** Where the client puts a file, and the key under which it is then kept. */
export const SupplierInvoiceUploadTargetSchema = z.strictObject({ key: z.string(), uploadUrl: z.string() });
export type SupplierInvoiceUploadTarget = z.infer<typeof SupplierInvoiceUploadTargetSchema>;

export const SupplierInvoiceReadRequestSchema = z.strictObject({ key: storedFileKey });
export type SupplierInvoiceReadRequest = z.infer<typeof SupplierInvoiceReadRequestSchema>;

export const SupplierInvoiceFileUrlSchema = z.strictObject({ url: z.string() });
export type SupplierInvoiceFileUrl = z.infer<typeof SupplierInvoiceFileUrlSchema>;
