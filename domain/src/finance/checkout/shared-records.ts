import * as z from "zod";
import { calendarDate, uuid } from "../../fields.ts";
import { LOCATION_KINDS } from "../../foundation/vocabularies.ts";
import { MoneySchema } from "./amounts.ts";

/** Who did something. */
export const CheckoutPersonSchema = z.object({
  userId: uuid.nullable(),
  name: z.string().nullable(),
  nameEn: z.string().nullish(),
});
export type CheckoutPerson = z.infer<typeof CheckoutPersonSchema>;

export const CheckoutLocationSchema = z.object({
  code: z.string(),
  nameAr: z.string(),
  nameEn: z.string(),
  kind: z.enum(LOCATION_KINDS),
  /** Whether the location issues its sales documents on the platform, no longer in the ERP. */
  tarvoRun: z.boolean(),
  switchedOn: calendarDate.nullable(),
});
export type CheckoutLocation = z.infer<typeof CheckoutLocationSchema>;

/** A Saudi national address. */
export const CheckoutAddressSchema = z.object({
  buildingNo: z.string().nullable(),
  street: z.string().nullable(),
  district: z.string().nullable(),
  city: z.string().nullable(),
  postalCode: z.string().nullable(),
  country: z.string().nullable(),
  additionalNo: z.string().nullable(),
});
export type CheckoutAddress = z.infer<typeof CheckoutAddressSchema>;

export const CheckoutTotalsSchema = z.object({
  gross: MoneySchema,
  discount: MoneySchema,
  net: MoneySchema,
  vat: MoneySchema,
  total: MoneySchema,
  /** A fraction, such as "0.15". */
  vatRate: z.string(),
});
export type CheckoutTotals = z.infer<typeof CheckoutTotalsSchema>;

/** The buyer as an order records it. */
export const BuyerSnapshotSchema = z.object({
  customerNo: z.string().nullable(),
  name: z.string(),
  vatNumber: z.string().nullable(),
  address: CheckoutAddressSchema.nullable(),
});
export type BuyerSnapshot = z.infer<typeof BuyerSnapshotSchema>;
