import * as z from "zod";
import { afterFields, hasAnyField, itemNames, trimmedText } from "../../fields.ts";
import { compatibleForm, normalizeDigits } from "../../foundation/text.ts";

export const BARCODE_SOURCES = ["salla", "supplier", "scan", "manual"] as const;
export type BarcodeSource = (typeof BARCODE_SOURCES)[number];
export const BARCODE_STATUSES = ["confirmed", "candidate", "rejected"] as const;
/** What tied a source's barcode to the item. */
export const BARCODE_BASES = ["salla_match", "item_code", "supplier_item", "item_number"] as const;
/** The source with the lowest rank is believed first. */
export const BARCODE_SOURCE_RANK = {
  manual: 0,
  scan: 1,
  supplier: 2,
  salla: 3,
} as const satisfies Record<BarcodeSource, number>;
export const BARCODE_LIMITS = { minLength: 4, maxLength: 64, perItem: 30 } as const;

const PROBLEMS = ["empty", "characters", "length", "check_digit"] as const;
export type BarcodeCheck = { ok: true; barcode: string } | { ok: false; reason: (typeof PROBLEMS)[number] };

const GTIN = /^(?:\d{8}|\d{12,14})$/;
const ARABIC_DIGITS = /[\u0660-\u0669\u06F0-\u06F9]+/g;
const SPACES_DASHES_AND_MARKS =
  /[\s\u00AD\u200B-\u200F\u2010-\u2015\u202A-\u202E\u2060\u2066-\u2069\u2212-]+/g;

/**
 * Whether a text is a long number as a spreadsheet rounds it: "6.28101E+12" may be any of the barcodes that begin
 * alike.
 */
export const isRoundedNumber = (text: string): boolean => /^\d(?:[.,]\d+E\+?|E\+)\d+$/i.test(text);

/** One form for a barcode however it was typed, pasted or scanned, or what is wrong with it. */
export function checkBarcode(text: string | null | undefined): BarcodeCheck {
  const typed = compatibleForm(text ?? "")
    .replace(ARABIC_DIGITS, normalizeDigits)
    .replace(SPACES_DASHES_AND_MARKS, "");
  if (!typed) return { ok: false, reason: "empty" };
  if (!/^[!-~]+$/.test(typed) || isRoundedNumber(typed)) return { ok: false, reason: "characters" };
  const barcode = withCommonLength(typed);
  if (GTIN.test(barcode) && !gtinCheckDigitOk(barcode)) return { ok: false, reason: "check_digit" };
  const { minLength, maxLength } = BARCODE_LIMITS;
  if (barcode.length < minLength || barcode.length > maxLength) return { ok: false, reason: "length" };
  return { ok: true, barcode };
}

/** Scanners give one code 12, 13 or 14 digits, the longer ones with zeros in front. */
const withCommonLength = (code: string) =>
  /^\d{12}$/.test(code) ? `0${code}` : code.replace(/^0(?=\d{13}$)/, "");

export function normalizeBarcode(text: string | null | undefined): string | null {
  const check = checkBarcode(text);
  return check.ok ? check.barcode : null;
}

/** Whether a text is 8, 12, 13 or 14 digits long and ends in the check digit of the others. */
export function gtinCheckDigitOk(text: string): boolean {
  if (!GTIN.test(text)) return false;
  const digits = Array.from(text, Number).reverse();
  const sum = digits.reduce((total, digit, place) => total + digit * (place % 2 ? 3 : 1), 0);
  return sum % 10 === 0;
}

export const BarcodeSourceSchema = z.enum(BARCODE_SOURCES);
export const BarcodeStatusSchema = z.enum(BARCODE_STATUSES);

/** A barcode as typed or scanned. */
const code = trimmedText(1, 100);
const unit = trimmedText(1, 32);
const itemReference = z.object({ ...itemNames, unit: z.string().nullable() });

export const ItemBarcodeSchema = z.object({
  barcode: z.string(),
  /** The selling unit that the barcode marks. */
  unit: z.string().nullable(),
  source: BarcodeSourceSchema,
  status: BarcodeStatusSchema,
  basis: z.enum(BARCODE_BASES).nullable(),
  /** The reference under which the source knows the barcode. */
  sourceRef: z.string().nullable(),
  primary: z.boolean(),
  decidedAt: z.string().nullable(),
  createdAt: z.string(),
});
export type ItemBarcode = z.infer<typeof ItemBarcodeSchema>;

export const ItemBarcodesSchema = z.object({
  itemCode: z.string(),
  primary: z.string().nullable(),
  /** The units in which the item is sold. */
  units: z.array(z.string()),
  barcodes: z.array(ItemBarcodeSchema),
});
export type ItemBarcodes = z.infer<typeof ItemBarcodesSchema>;

export const BarcodeLookupQuerySchema = z.object({ code });
export type BarcodeLookupQuery = z.infer<typeof BarcodeLookupQuerySchema>;

export const BarcodeLookupSchema = z.object({
  query: z.string(),
  barcode: z.string().nullable(),
  invalid: z.enum(PROBLEMS).nullable(),
  match: z
    .object({
      item: itemReference,
      unit: z.string().nullable(),
      source: BarcodeSourceSchema,
      status: BarcodeStatusSchema.exclude(["rejected"]),
    })
    .nullable(),
});
export type BarcodeLookup = z.infer<typeof BarcodeLookupSchema>;

export const AddItemBarcodeSchema = z.object({
  barcode: code,
  unit: unit.nullish(),
  source: BarcodeSourceSchema.extract(["scan", "manual"]),
  /** Whether to take the barcode from the item that holds it. */
  move: z.boolean().optional(),
});
export type AddItemBarcode = z.infer<typeof AddItemBarcodeSchema>;

export const UpdateItemBarcodeSchema = z
  .object({
    barcode: code,
    status: BarcodeStatusSchema.extract(["confirmed"]).optional(),
    /** Null takes the unit away. */
    unit: unit.nullish(),
  })
  .refine(({ barcode: _, ...changes }) => hasAnyField(changes), {
    message: "Nothing to change: give a status or a unit",
    ...afterFields,
  });
export type UpdateItemBarcode = z.infer<typeof UpdateItemBarcodeSchema>;

export const RemoveItemBarcodeQuerySchema = z.object({ code });
export type RemoveItemBarcodeQuery = z.infer<typeof RemoveItemBarcodeQuerySchema>;

/** Says which other item holds a barcode already. */
export const BarcodeTakenSchema = z.object({ barcode: z.string(), item: itemReference });
export type BarcodeTaken = z.infer<typeof BarcodeTakenSchema>;

/** What came of taking over the online store's barcodes. */
export const SallaBarcodeSyncSchema = z.object({
  claims: z.int(),
  inserted: z.int(),
  updated: z.int(),
  removed: z.int(),
  conflicts: z.int(),
  invalid: z.int(),
});
export type SallaBarcodeSync = z.infer<typeof SallaBarcodeSyncSchema>;

export const BarcodeCoverageSchema = z.object({
  items: z.int(),
  withBarcode: z.int(),
  candidateOnly: z.int(),
  sources: z.array(
    z.object({
      source: BarcodeSourceSchema,
      items: z.int(),
      confirmed: z.int(),
      candidate: z.int(),
      rejected: z.int(),
    }),
  ),
  /** Listings of the online store. */
  salla: z.object({ rows: z.int(), withBarcode: z.int(), confirmed: z.int(), auto: z.int() }),
});
export type BarcodeCoverage = z.infer<typeof BarcodeCoverageSchema>;
