import { normalizeDigits } from "../../foundation/text.ts";
import { companyNumber } from "../../sales/rep/company.ts";

export const INVOICE_KINDS = ["standard", "simplified"] as const;
export type InvoiceKind = (typeof INVOICE_KINDS)[number];

/** What a standard invoice says of its buyer. */
export const STANDARD_BUYER_FIELDS = [
  "vatNumber",
  "name",
  "buildingNo",
  "street",
  "district",
  "city",
  "postalCode",
  "country",
] as const;
export type StandardBuyerField = (typeof STANDARD_BUYER_FIELDS)[number];

/** A buyer with the address beside the name: `{ ...buyer, ...buyer.address }` of an order or a customer. */
export type FlatBuyer = { readonly [Field in StandardBuyerField]?: unknown };

/** A VAT number as the tax engine takes it and as two are compared: people type spaces, hyphens and Arabic digits. */
export const cleanVatNumber = companyNumber;

export const isValidSaudiVatNumber = (value: unknown): boolean =>
  typeof value === "string" && /^3\d{13}3$/.test(cleanVatNumber(value));

/**
 * The kind of invoice that a buyer gets. The VAT number alone decides, since a business that lacks address fields must
 * complete them.
 */
export const invoiceKind = (buyer: Pick<FlatBuyer, "vatNumber"> | null | undefined): InvoiceKind =>
  isValidSaudiVatNumber(buyer?.vatNumber) ? "standard" : "simplified";

const SAUDI_NAMES = new Set([
  "sa",
  "sau",
  "ksa",
  "saudi arabia",
  "kingdom of saudi arabia",
  "السعودية",
  "المملكة العربية السعودية",
  "المملكة",
]);

/** A country's name in one form, since many people type a final «ة» as «ه». */
const countryName = (text: string) =>
  text
    .trim()
    .toLowerCase()
    .replace(/ه(?=\s|$)/g, "ة");

export const isSaudiCountry = (value: unknown): boolean =>
  typeof value === "string" && SAUDI_NAMES.has(countryName(value));

const isFilled = (value: unknown) => typeof value === "string" && value.trim() !== "";

const matches = (form: RegExp) => (value: unknown) =>
  typeof value === "string" && form.test(normalizeDigits(value.trim()));

const passes: Record<StandardBuyerField, (value: unknown) => boolean> = {
  vatNumber: isValidSaudiVatNumber,
  name: isFilled,
  buildingNo: matches(/^\d{4}$/),
  street: isFilled,
  district: isFilled,
  city: isFilled,
  postalCode: matches(/^\d{5}$/),
  country: isSaudiCountry,
};

/**
 * Lets the compiler refuse a buyer whose address is a record of its own, since all address fields would count as
 * missing.
 */
type IsFlat<Buyer> = StandardBuyerField extends keyof Buyer ? unknown : Required<FlatBuyer>;

export const missingStandardBuyerFields = <Buyer extends FlatBuyer>(
  buyer: (Buyer & IsFlat<Buyer>) | null | undefined,
): StandardBuyerField[] => STANDARD_BUYER_FIELDS.filter((field) => !passes[field](buyer?.[field]));
