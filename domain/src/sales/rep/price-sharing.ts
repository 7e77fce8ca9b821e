/*
 * Checks the sharing of recent sale prices: the query for an item, its summary and latest sales,
 * and the settings for who sees them. A query may ask for one selling unit, which takes the unit
 * and its pack size as a pair. The settings are read in full but may be changed one at a time.
 */
import * as z from "zod";
import { afterFields, calendarDate, codeText, hasAnyField, queryNumber } from "../../fields.ts";

export const SharedSaleWindowSchema = z.enum(["1d", "1w", "1m", "3m"]);

/** At what prices an item was sold lately, if wanted by one selling unit. */
export const SharedSalePricesQuerySchema = z
  .object({
    itemCode: codeText,
    window: SharedSaleWindowSchema.default("1m"),
    unit: codeText.optional(),
    packSize: queryNumber(z.number().min(0.001).max(999_999_999.999).multipleOf(0.001)).optional(),
  })
  .refine(({ unit, packSize }) => (unit === undefined) === (packSize === undefined), {
    ...afterFields,
    message: "Provide the selling unit and its pack size together",
  });
/**
 * `unit` and `packSize` are both set or both absent here. With a unit alone the check compares
 * false with true and fails; with neither it compares true with true and passes.
 */
export type SharedSalePricesQuery = z.infer<typeof SharedSalePricesQuerySchema>;

/**
 * `summary` may be null, so test it before reading a price. `recent` is a list in any case,
 * possibly empty, with at most 20 sales.
 */
export const SharedSalePricesSchema = z.object({
  window: SharedSaleWindowSchema,
  unit: z.string().nullable(),
  summary: z
    .object({
      last: z.number(),
      lastDate: calendarDate,
      average: z.number(),
      low: z.number(),
      high: z.number(),
      bills: z.int(),
    })
    .nullable(),
  recent: z
    .array(
      z.object({
        date: calendarDate,
        salesman: z.string().nullable(),
        salesmanEn: z.string().nullish(),
        qty: z.number(),
        unit: z.string().nullable(),
        unitPrice: z.number(),
      }),
    )
    .max(20),
});
export type SharedSalePrices = z.infer<typeof SharedSalePricesSchema>;

/**
 * The prices may be missing altogether, which differs from prices with a null `summary`.
 */
export const SharedSalePricesResponseSchema = z.object({
  sharedSalePrices: SharedSalePricesSchema.optional(),
});
export type SharedSalePricesResponse = z.infer<typeof SharedSalePricesResponseSchema>;

/** Who sees the prices at which items were sold lately. */
export const PriceSharingSettingsSchema = z.strictObject({ salesmen: z.boolean(), cashiers: z.boolean() });
export type PriceSharingSettings = z.infer<typeof PriceSharingSettingsSchema>;

/**
 * `partial` lets either setting be left out but keeps the object strict, so a misspelt key still
 * fails. The refinement is there for an update that names no setting.
 */
export const PriceSharingSettingsUpdateSchema = PriceSharingSettingsSchema.partial().refine(hasAnyField, {
  ...afterFields,
  message: "Choose a price-sharing setting to update",
});
export type PriceSharingSettingsUpdate = z.infer<typeof PriceSharingSettingsUpdateSchema>;
