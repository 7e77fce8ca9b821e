import * as z from "zod";
import { codeText, offsetDateTime, trimmedText, uuid } from "../../fields.ts";
import { FISCAL_STATES } from "../tax/vocabulary.ts";
import { MoneySchema, PackSizeSchema, QtySchema, UnitPriceSchema } from "./amounts.ts";
import { ApprovalSchema } from "./approvals.ts";
import { INVOICE_KINDS, STANDARD_BUYER_FIELDS } from "./buyers.ts";
import { lineNumber, optionalText, priceLevel } from "./field-forms.ts";
import { ORDER_STATES } from "./order-states.ts";
import { BuyerSnapshotSchema, CheckoutPersonSchema, CheckoutTotalsSchema } from "./shared-records.ts";
import { ORDER_FULFILMENTS } from "./vocabulary.ts";

export const ORDER_LINES_MAX = 100;

/** An order line as the counter writes it; the quantity counts the line's own unit. */
export const OrderLineWriteSchema = z.strictObject({
  itemCode: codeText,
  qty: QtySchema,
  unit: trimmedText(1, 32),
  packSize: PackSizeSchema.default("1"),
  unitPrice: UnitPriceSchema,
  discount: MoneySchema.default("0"),
  fulfilment: z.enum(ORDER_FULFILMENTS).default("now"),
  note: optionalText(200),
  approvalId: uuid.nullish(),
});
export type OrderLineWrite = z.infer<typeof OrderLineWriteSchema>;

export const OrderWriteSchema = z.strictObject({
  clientId: uuid,
  locationCode: codeText,
  customerNo: codeText.nullable().default(null),
  quotationId: uuid.nullish(),
  priceLevel: priceLevel.optional(),
  /** The discount on the whole sale, besides those of single lines. */
  saleDiscount: MoneySchema.default("0"),
  lines: z.array(OrderLineWriteSchema).max(ORDER_LINES_MAX),
  notes: optionalText(1000),
  startedAt: offsetDateTime.optional(),
});
export type OrderWrite = z.infer<typeof OrderWriteSchema>;

export const OrderLineSchema = z.object({
  lineNo: lineNumber,
  itemCode: z.string(),
  nameAr: z.string(),
  nameEn: z.string().nullable(),
  unit: z.string(),
  packSize: z.string(),
  qty: z.string(),
  /** The quantity in the item's base unit. */
  baseQty: z.string(),
  unitPrice: z.string(),
  listPrice: z.string().nullable(),
  priceLevel: priceLevel.nullable(),
  floor: z.string().nullable(),
  underFloor: z.boolean(),
  discount: MoneySchema,
  /** The line's share of the discount on the whole sale. */
  saleDiscount: MoneySchema,
  gross: MoneySchema,
  net: MoneySchema,
  vat: MoneySchema,
  total: MoneySchema,
  fulfilment: z.enum(ORDER_FULFILMENTS),
  handedOverQty: z.string(),
  returnedQty: z.string(),
  approvalId: uuid.nullable(),
  note: z.string().nullable(),
});
export type OrderLine = z.infer<typeof OrderLineSchema>;

/** The invoice that an order led to. */
export const OrderInvoiceRefSchema = z.object({
  salesDocumentId: uuid.nullable(),
  legalNumber: z.string().nullable(),
  kind: z.enum(INVOICE_KINDS),
  state: z.enum(FISCAL_STATES),
  /** Whether the goods may leave. */
  handOver: z.boolean(),
});
export type OrderInvoiceRef = z.infer<typeof OrderInvoiceRefSchema>;

export const OrderSchema = z.object({
  id: uuid,
  clientId: uuid,
  number: z.string(),
  state: z.enum(ORDER_STATES),
  locationCode: z.string(),
  buyer: BuyerSnapshotSchema.extend({ nameEn: z.string().nullish() }),
  /** The kind of invoice that the order will get. */
  plannedKind: z.enum(INVOICE_KINDS),
  missingForStandard: z.array(z.enum(STANDARD_BUYER_FIELDS)),
  priceLevel: priceLevel.nullable(),
  quotation: z.object({ id: uuid, number: z.string() }).nullable(),
  cashier: CheckoutPersonSchema,
  shiftId: uuid.nullable(),
  saleDiscount: MoneySchema,
  lines: z.array(OrderLineSchema).max(ORDER_LINES_MAX),
  totals: CheckoutTotalsSchema,
  pendingApprovals: z.array(ApprovalSchema).max(50),
  heldAt: offsetDateTime.nullable(),
  invoice: OrderInvoiceRefSchema.nullable(),
  notes: z.string().nullable(),
  createdAt: offsetDateTime,
  updatedAt: offsetDateTime,
});
export type Order = z.infer<typeof OrderSchema>;

export const OrderSummarySchema = OrderSchema.pick({
  id: true,
  number: true,
  state: true,
  buyer: true,
  totals: true,
  heldAt: true,
  cashier: true,
  updatedAt: true,
});
export type OrderSummary = z.infer<typeof OrderSummarySchema>;

export const OrderHoldSchema = z.strictObject({ note: optionalText(300) });
export type OrderHold = z.infer<typeof OrderHoldSchema>;

export const OrderResumeSchema = z.strictObject({ shiftId: uuid.optional() });
export type OrderResume = z.infer<typeof OrderResumeSchema>;
