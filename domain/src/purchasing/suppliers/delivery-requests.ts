/*
 * Sets the shape and bounds of what clients send about supplier deliveries: an arrival, its
 * invoice, the count, the answer to a shortage, a cancellation and the list query. Field types
 * such as `quantity` and `lines` are built once and shared, so a changed bound reaches each
 * request that uses them. Rules that compare entries or fields are added on top of the plain
 * shapes with `afterFields`. Bodies are strict and refuse unknown keys, while the two query
 * schemas drop them.
 */
import * as z from "zod";
import {
  afterFields,
  codeText,
  count,
  offsetDateTime,
  queryNumber,
  reportBroken,
  trimmedText,
  uuid,
} from "../../fields.ts";
import { isDecimalString } from "../../foundation/decimal.ts";
import { PRICE_SCALE } from "../../foundation/money.ts";
import { SHORTFALL_RESOLUTIONS, SUPPLIER_DELIVERY_RULES, SUPPLIER_DELIVERY_VIEWS } from "./delivery-rules.ts";
import { plainDecimal } from "./plain-decimal.ts";

const { maxLines, listMax, listDefault } = SUPPLIER_DELIVERY_RULES;

export const ShortfallResolutionSchema = z.enum(SHORTFALL_RESOLUTIONS);

const referenceText = trimmedText(1, 120);
const reasonText = trimmedText(1, 1000);
/**
 * Zero is allowed, since a line may be counted and found missing altogether. Fractions are too,
 * unlike for cartons.
 */
const quantity = z.number().min(0).max(1_000_000);
/**
 * The price is written out as a plain decimal before its places are counted, since a number like
 * 1e-7 would otherwise turn into text with an exponent. 1234.5678 passes and 0.00001 doesn't.
 */
const unitPrice = z
  .number()
  .min(0)
  .max(100_000_000)
  .refine((price) => isDecimalString(plainDecimal(price), PRICE_SCALE), "Use at most four decimal places");
const cartons = z.int().min(0).max(100_000);

/** A line as someone entered it from the supplier's paper; it need not be an item of the catalogue. */
export const SupplierDeliveryLineInputSchema = z.strictObject({
  itemCode: codeText.nullable(),
  description: trimmedText(1, 300),
  unit: trimmedText(1, 24).nullable(),
  invoicedQty: quantity,
  unitPrice: unitPrice.nullish(),
  /** Null until the line is counted. */
  receivedQty: quantity.nullable(),
});
export type SupplierDeliveryLineInput = z.infer<typeof SupplierDeliveryLineInputSchema>;

/**
 * An empty list passes here, so an arrival can be recorded before its lines are known; the invoice
 * adds its own minimum of one.
 */
const lines = z.array(SupplierDeliveryLineInputSchema).max(maxLines);

/** Records that goods have arrived. */
export const SupplierDeliveryCreateSchema = z.strictObject({
  clientId: uuid,
  locationCode: codeText,
  supplierCode: codeText,
  arrivedAt: offsetDateTime.optional(),
  receivedByEmployeeId: uuid.nullable(),
  deliveryNoteNo: referenceText.nullish(),
  supplierInvoiceNo: referenceText.nullish(),
  cartonsOnNote: cartons.nullish(),
  cartonsCounted: cartons.nullish(),
  note: reasonText.nullish(),
  lines: lines.optional(),
});
export type SupplierDeliveryCreate = z.infer<typeof SupplierDeliveryCreateSchema>;

/**
 * The invoice number and total may be null but not left out, so a client has to say outright that
 * it has none.
 */
export const SupplierDeliveryInvoiceSchema = z.strictObject({
  supplierInvoiceNo: referenceText.nullable(),
  invoiceTotalIncl: z.number().min(0).max(100_000_000).nullable(),
  lines: lines.min(1),
});
export type SupplierDeliveryInvoice = z.infer<typeof SupplierDeliveryInvoiceSchema>;

export const SupplierDeliveryCheckSchema = z.strictObject({
  lines: z
    .array(z.strictObject({ lineNo: z.int().min(1), receivedQty: quantity }))
    .min(1)
    .max(maxLines)
    .refine((counts) => new Set(counts.map(({ lineNo }) => lineNo)).size === counts.length, {
      message: "One entry per line",
      ...afterFields,
    }),
  note: reasonText.nullish(),
});
export type SupplierDeliveryCheck = z.infer<typeof SupplierDeliveryCheckSchema>;

/**
 * Kept apart from the rules below so that its inferred type can type their callbacks.
 */
const shortfallAnswer = z.strictObject({
  resolution: ShortfallResolutionSchema,
  reference: referenceText.nullish(),
  note: reasonText.nullish(),
});

export const ShortfallResolveSchema = shortfallAnswer.superRefine(
  reportBroken<z.infer<typeof shortfallAnswer>>([
    {
      field: "reference",
      message: "A reference is required",
      // A missing reference and a null one both count as absent.
      broken: ({ resolution, reference }) => resolution !== "written_off" && !reference,
    },
    {
      field: "note",
      message: "A written-off shortage needs a reason",
      // A write-off has no document to point to, so the reason is what must be given; a reference
      // stays optional.
      broken: ({ resolution, note }) => resolution === "written_off" && !note,
    },
  ]),
  afterFields,
);
export type ShortfallResolve = z.infer<typeof ShortfallResolveSchema>;

export const SupplierDeliveryCancelSchema = z.strictObject({ reason: reasonText });
export type SupplierDeliveryCancel = z.infer<typeof SupplierDeliveryCancelSchema>;

/**
 * An empty query means the open view, 50 items, from offset 0. A limit above 100 is refused, not
 * lowered.
 */
export const SupplierDeliveryListQuerySchema = z.object({
  view: z.enum(SUPPLIER_DELIVERY_VIEWS).default("open"),
  location: codeText.optional(),
  supplier: codeText.optional(),
  limit: queryNumber(z.int().min(1).max(listMax)).default(listDefault),
  offset: queryNumber(count).default(0),
});
export type SupplierDeliveryListQuery = z.infer<typeof SupplierDeliveryListQuerySchema>;

/** Looks for a supplier while an arrival is recorded. */
export const ReceivingSupplierQuerySchema = z.object({ q: trimmedText(1, 60) });
export type ReceivingSupplierQuery = z.infer<typeof ReceivingSupplierQuerySchema>;
