import * as z from "zod";
import { calendarDate, codeText, queryNumber, trimmedText } from "../../fields.ts";
import { LOCATION_KINDS } from "../../foundation/vocabularies.ts";
import { PackSizeSchema, UnitPriceSchema } from "./amounts.ts";
import { priceLevel } from "./field-forms.ts";

export const CHECKOUT_ITEMS_MAX = 50;

export const CheckoutItemsQuerySchema = z.object({
  q: trimmedText(1, 200),
  location: codeText,
  customerNo: codeText.optional(),
  limit: queryNumber(z.int().min(1).max(CHECKOUT_ITEMS_MAX)).default(20),
});
export type CheckoutItemsQuery = z.infer<typeof CheckoutItemsQuerySchema>;

export const CheckoutStockElsewhereSchema = z.object({
  locationCode: z.string(),
  nameAr: z.string(),
  nameEn: z.string(),
  kind: z.enum(LOCATION_KINDS),
  qty: z.string(),
  /** Whether the location issues its sales documents on the platform. */
  tarvoRun: z.boolean(),
});
export type CheckoutStockElsewhere = z.infer<typeof CheckoutStockElsewhereSchema>;

/** A unit that an item sells in. */
export const CheckoutUnitSchema = z.object({
  unit: z.string(),
  packSize: PackSizeSchema,
  price: UnitPriceSchema.nullable(),
});
export type CheckoutUnit = z.infer<typeof CheckoutUnitSchema>;

export const CheckoutItemSchema = z.object({
  itemCode: z.string(),
  nameAr: z.string(),
  nameEn: z.string().nullable(),
  baseUnit: z.string().nullable(),
  units: z.array(CheckoutUnitSchema).max(10),
  barcode: z.string().nullable(),
  /** The level of the prices shown. */
  priceLevel,
  floor: UnitPriceSchema.nullable(),
  /** What the customer paid last. */
  lastPrice: z.object({ unitPrice: UnitPriceSchema, unit: z.string(), on: calendarDate }).nullable(),
  stockHere: z.string(),
  soldNotHandedOver: z.string(),
  stockElsewhere: z.array(CheckoutStockElsewhereSchema).max(50),
});
export type CheckoutItem = z.infer<typeof CheckoutItemSchema>;

export const CheckoutItemsSchema = z.object({ items: z.array(CheckoutItemSchema).max(CHECKOUT_ITEMS_MAX) });
export type CheckoutItems = z.infer<typeof CheckoutItemsSchema>;
