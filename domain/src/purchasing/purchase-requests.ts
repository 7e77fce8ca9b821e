/*
 * Defines a purchase request from draft to receipt: its statuses and the moves between them, the
 * limits on its lines, and the schemas for each action and for reading requests back. The input
 * line is the base: creating and updating use it as it is, and the stored line adds a number and
 * the received quantity. Hence a tighter rule on the input also applies to stored requests when
 * they are parsed. Lateness and open quantities come from small functions that take plain values
 * and read no clock.
 */
import * as z from "zod";
import {
  calendarDate,
  codeText,
  count,
  hasAnyField,
  queryNumber,
  trimmedText,
  utcDateTime,
  uuid,
} from "../fields.ts";
import { round3 } from "../foundation/statistics.ts";
import { type Transitions } from "../transitions.ts";
import { addDays } from "./suppliers/days.ts";

export const PURCHASE_REQUEST_STATUSES = ["draft", "sent", "received", "cancelled"] as const;
export type PurchaseRequestStatus = (typeof PURCHASE_REQUEST_STATUSES)[number];

/**
 * Goods can't be received on a draft, which has to be sent first. Received and cancelled are
 * final, as nothing leads out of them.
 */
export const PURCHASE_REQUEST_TRANSITIONS: Transitions<PurchaseRequestStatus> = {
  draft: ["sent", "cancelled"],
  sent: ["received", "cancelled"],
  received: [],
  cancelled: [],
};

export const PURCHASE_REQUEST_RULES = {
  maxLines: 500,
  maxQuantity: 1_000_000,
  maxUnitPrice: 1_000_000_000,
  listMax: 500,
  listDefault: 100,
} as const;

/** The UTC day on which goods should come. */
export function expectedDate(from: Date, days: number): string {
  // Cutting the ISO text after ten characters keeps the UTC date, whatever the server's time zone.
  // An invalid date throws here.
  return addDays(from, days).toISOString().slice(0, "YYYY-MM-DD".length);
}

/** How much of a line is still to come. */
export const onOrderQty = (ordered: number, received: number) => round3(Math.max(0, ordered - received));

/** Whether a request is late. Only a sent one can be, from the day after the expected one. */
export function isLate(status: PurchaseRequestStatus, expected: string | null, today: string): boolean {
  // Comparing text works because dates written as YYYY-MM-DD sort in calendar order; both sides
  // must have that form.
  return status === "sent" && expected !== null && expected < today;
}

/**
 * Whether a quantity has at most three decimals. Sums such as 0.1 + 0.2 pass, since the trace that floating point adds
 * doesn't count.
 */
const threeDecimals = (quantity: number) => Math.abs(quantity * 1000 - Math.round(quantity * 1000)) < 1e-6;
/**
 * The maximum also keeps the check on decimals reliable. A million times 1000 is 1e9, where
 * neighbouring floating-point numbers lie about 1.2e-7 apart, still well below the 1e-6 allowed.
 */
const quantity = z.number().max(PURCHASE_REQUEST_RULES.maxQuantity);
const purchaseQuantity = quantity.positive().refine(threeDecimals, "At most 3 decimals");
/**
 * Unlike an ordered quantity, a received one may be 0, for a line of which nothing came.
 */
const receivedQuantity = quantity.min(0).refine(threeDecimals, "At most 3 decimals");

const name = trimmedText(1, 200);
/**
 * An empty list is refused, so a request can't lose its last line through an update.
 */
const linesOf = <Line extends z.ZodType>(line: Line) =>
  z.array(line).min(1).max(PURCHASE_REQUEST_RULES.maxLines);

export const PurchaseRequestSupplierSchema = z.object({
  code: codeText,
  nameAr: name,
  nameEn: name.nullable(),
});
export type PurchaseRequestSupplier = z.infer<typeof PurchaseRequestSupplierSchema>;

export const PurchaseRequestLineInputSchema = z.object({
  itemCode: codeText,
  nameAr: name,
  nameEn: name.nullable(),
  quantity: purchaseQuantity,
  unitPrice: z.number().min(0).max(PURCHASE_REQUEST_RULES.maxUnitPrice).nullable(),
});
export type PurchaseRequestLineInput = z.infer<typeof PurchaseRequestLineInputSchema>;

export const PurchaseRequestCreateSchema = z.object({
  supplier: PurchaseRequestSupplierSchema.nullable(),
  savedAt: utcDateTime.optional(),
  lines: linesOf(PurchaseRequestLineInputSchema),
});
export type PurchaseRequestCreate = z.infer<typeof PurchaseRequestCreateSchema>;

/** A null supplier takes the supplier off the request. */
export const PurchaseRequestUpdateSchema = PurchaseRequestCreateSchema.pick({ supplier: true, lines: true })
  .partial()
  .refine(hasAnyField, "Nothing to update");
export type PurchaseRequestUpdate = z.infer<typeof PurchaseRequestUpdateSchema>;

export const PurchaseRequestSendSchema = z.object({
  sentAt: utcDateTime.optional(),
  expectedDate: calendarDate.optional(),
});
export type PurchaseRequestSend = z.infer<typeof PurchaseRequestSendSchema>;

/**
 * May be left out, but a list that is given needs at least one line.
 */
const receivedLines = linesOf(z.object({ itemCode: codeText, receivedQty: receivedQuantity })).optional();

export const PurchaseRequestReceiveSchema = z.object({
  lines: receivedLines,
  expectedReceived: receivedLines,
  complete: z.boolean().default(false),
  receivedAt: utcDateTime.optional(),
});
export type PurchaseRequestReceive = z.infer<typeof PurchaseRequestReceiveSchema>;

/**
 * `receivedQty` has no upper bound here, so more may have arrived than was ordered; `onOrderQty`
 * then gives 0.
 */
export const PurchaseRequestLineSchema = PurchaseRequestLineInputSchema.extend({
  lineNo: z.int().min(1),
  receivedQty: z.number().min(0),
});
export type PurchaseRequestLine = z.infer<typeof PurchaseRequestLineSchema>;

export const PurchaseRequestSchema = z.object({
  id: uuid,
  supplier: PurchaseRequestSupplierSchema.nullable(),
  status: z.enum(PURCHASE_REQUEST_STATUSES),
  savedAt: utcDateTime,
  sentAt: utcDateTime.nullable(),
  expectedDate: calendarDate.nullable(),
  receivedAt: utcDateTime.nullable(),
  cancelledAt: utcDateTime.nullable(),
  late: z.boolean(),
  createdBy: z.string(),
  updatedBy: z.string().nullable(),
  createdAt: utcDateTime,
  updatedAt: utcDateTime,
  lines: linesOf(PurchaseRequestLineSchema),
});
export type PurchaseRequest = z.infer<typeof PurchaseRequestSchema>;

/**
 * Query values arrive as text. `late` stays text after parsing, so compare it with "true": the
 * string "false" is truthy. The limit and offset become numbers, with their defaults filled in
 * when absent.
 */
export const PurchaseRequestListQuerySchema = z.object({
  status: z.enum(PURCHASE_REQUEST_STATUSES).optional(),
  late: z.enum(["true", "false"]).optional(),
  limit: queryNumber(z.int().min(1).max(PURCHASE_REQUEST_RULES.listMax)).default(
    PURCHASE_REQUEST_RULES.listDefault,
  ),
  offset: queryNumber(count).default(0),
});
export type PurchaseRequestListQuery = z.infer<typeof PurchaseRequestListQuerySchema>;

export const ReceivingListQuerySchema = PurchaseRequestListQuerySchema.omit({ status: true });
export type ReceivingListQuery = z.infer<typeof ReceivingListQuerySchema>;

export const PurchaseRequestListSchema = z.object({
  items: z.array(PurchaseRequestSchema).max(PURCHASE_REQUEST_RULES.listMax),
  total: count,
  nextOffset: count.nullable(),
});
export type PurchaseRequestList = z.infer<typeof PurchaseRequestListSchema>;
