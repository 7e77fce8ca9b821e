import * as z from "zod";
import { offsetDateTime, uuid } from "../../fields.ts";
import { lineNumber, lineQuantity } from "./field-forms.ts";
import { ORDER_FULFILMENTS } from "./vocabulary.ts";

/** Goods of an order that leave the counter; a line may leave in several goes. */
export const HandoverSchema = z.strictObject({
  clientId: uuid,
  lines: z.array(lineQuantity).min(1).max(100),
});
export type Handover = z.infer<typeof HandoverSchema>;

/** An order line with goods still to hand over. */
export const HandOverLineSchema = z.object({
  orderId: uuid,
  orderNumber: z.string(),
  buyerName: z.string(),
  buyerNameEn: z.string().nullish(),
  lineNo: lineNumber,
  itemCode: z.string(),
  nameAr: z.string(),
  nameEn: z.string().nullish(),
  unit: z.string(),
  qty: z.string(),
  handedOverQty: z.string(),
  returnedQty: z.string(),
  fulfilment: z.enum(ORDER_FULFILMENTS),
  invoicedAt: offsetDateTime.nullable(),
});
export type HandOverLine = z.infer<typeof HandOverLineSchema>;
