/*
 * Describes what the counter reads and writes about customers: a search with its hits, the full
 * card with balances and last purchases, and a buyer's tax details. Amounts stay decimal text
 * throughout. The search and its answer share one upper limit, and the card carries both the
 * invoice kind and the fields still missing for a standard invoice.
 */
import * as z from "zod";
import {
  calendarDate,
  codeText,
  count,
  offsetDateTime,
  queryNumber,
  trimmedText,
  uuid,
} from "../../fields.ts";
import { CUSTOMER_STATUSES } from "../../foundation/vocabularies.ts";
import { MoneySchema, SignedMoneySchema, UnitPriceSchema } from "./amounts.ts";
import { INVOICE_KINDS, STANDARD_BUYER_FIELDS } from "./buyers.ts";
import { optionalText, priceLevel } from "./field-forms.ts";
import { CheckoutAddressSchema } from "./shared-records.ts";
import { DOCUMENT_SYSTEMS } from "./vocabulary.ts";

/** What a customer owes in the ERP and on the platform. */
export const CheckoutBalanceSchema = z.object({
  onyx: z
    .object({ balance: SignedMoneySchema, overdue: SignedMoneySchema.nullable(), asOf: calendarDate })
    .nullable(),
  tarvo: z.object({
    balance: SignedMoneySchema,
    /** Whether the balance could be read. */
    available: z.boolean(),
    asOf: offsetDateTime.nullable(),
  }),
  total: SignedMoneySchema,
  creditLimit: MoneySchema.nullable(),
  /** What is left of the credit limit. */
  available: SignedMoneySchema.nullable(),
});
/**
 * The onyx part is null as a whole, while tarvo is always an object with its own flag, so the two
 * are tested differently. The outer `available` is an amount, but `tarvo.available` is a boolean.
 */
export type CheckoutBalance = z.infer<typeof CheckoutBalanceSchema>;

/**
 * The unit price may have four decimals, so "12.3456" passes here though it would fail as money.
 */
export const CheckoutLastPurchaseSchema = z.object({
  itemCode: z.string(),
  nameAr: z.string(),
  nameEn: z.string().nullish(),
  unit: z.string().nullable(),
  unitPrice: UnitPriceSchema,
  on: calendarDate,
  documentNumber: z.string(),
  system: z.enum(DOCUMENT_SYSTEMS),
});
export type CheckoutLastPurchase = z.infer<typeof CheckoutLastPurchaseSchema>;

/** The customer card. */
export const CheckoutCustomerSchema = z.object({
  customerNo: z.string(),
  name: z.string(),
  nameEn: z.string().nullish(),
  mobile: z.string().nullable(),
  vatNumber: z.string().nullable(),
  crNumber: z.string().nullable(),
  address: CheckoutAddressSchema,
  /** Whether the customer was created on the platform, not in the ERP. */
  tarvoBorn: z.boolean(),
  priceLevel,
  balances: CheckoutBalanceSchema,
  lastPurchases: z.array(CheckoutLastPurchaseSchema).max(20),
  invoiceKind: z.enum(INVOICE_KINDS),
  missingForStandard: z.array(z.enum(STANDARD_BUYER_FIELDS)),
});
export type CheckoutCustomer = z.infer<typeof CheckoutCustomerSchema>;

/**
 * Bounds both the limit that a query may ask for and the list that an answer may hold, so the two
 * can't drift apart.
 */
export const CHECKOUT_CUSTOMERS_MAX = 20;

/**
 * The search text is measured after trimming, so " a " counts as one character and fails. An
 * absent limit becomes 10, but an empty one reads as 0 and is refused.
 */
export const CheckoutCustomersQuerySchema = z.object({
  q: trimmedText(2, 100),
  location: codeText,
  limit: queryNumber(z.int().min(1).max(CHECKOUT_CUSTOMERS_MAX)).default(10),
});
export type CheckoutCustomersQuery = z.infer<typeof CheckoutCustomersQuerySchema>;

/**
 * A nullable key such as mobile must be present even when it holds null, while nameEn and
 * districtEn may be left out.
 */
export const CheckoutCustomerHitSchema = z.object({
  customerNo: z.string(),
  name: z.string(),
  nameEn: z.string().nullish(),
  mobile: z.string().nullable(),
  vatNumber: z.string().nullable(),
  city: z.string().nullable(),
  district: z.string().nullable(),
  districtEn: z.string().nullish(),
  status: z.enum(CUSTOMER_STATUSES),
  tarvoBorn: z.boolean(),
  invoiceKind: z.enum(INVOICE_KINDS),
  lastBoughtOn: calendarDate.nullable(),
});
export type CheckoutCustomerHit = z.infer<typeof CheckoutCustomerHitSchema>;

export const CheckoutCustomersSchema = z.object({
  customers: z.array(CheckoutCustomerHitSchema).max(CHECKOUT_CUSTOMERS_MAX),
  byMobile: z.boolean(),
  /** How many searches by mobile number are left today. */
  mobileSearchesLeft: count.nullable(),
});
export type CheckoutCustomers = z.infer<typeof CheckoutCustomersSchema>;

/** A buyer's tax details. Only lengths are bounded here: `missingStandardBuyerFields` tells what is still wrong. */
export const BuyerWriteSchema = z.strictObject({
  clientId: uuid,
  locationCode: codeText,
  customerNo: codeText.nullish(),
  name: trimmedText(2, 200),
  vatNumber: trimmedText(15, 20),
  crNumber: optionalText(20),
  mobile: optionalText(20),
  address: z.strictObject({
    buildingNo: trimmedText(1, 10),
    street: trimmedText(1, 200),
    district: trimmedText(1, 200),
    city: trimmedText(1, 100),
    postalCode: trimmedText(1, 10),
    country: z.literal("SA").default("SA"),
    additionalNo: optionalText(10),
  }),
});
/**
 * After parsing, country is always "SA", even when the request left it out. The VAT number is only
 * trimmed, so "310 0000-0000 0003" passes with its 18 characters and keeps its separators.
 */
export type BuyerWrite = z.infer<typeof BuyerWriteSchema>;
