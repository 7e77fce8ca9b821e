import * as z from "zod";
import { withoutDirectionMarks } from "../../direction-marks.ts";
import { trimmedText, utcDateTime } from "../../fields.ts";
import { normalizeDigits } from "../../foundation/text.ts";

export const COMPANY_DEFAULTS = { nameAr: "ترفو سلفان", nameEn: "Tarvo Selvan Trading Group" } as const;

/** The patterns fit numbers without spaces and hyphens, as `companyNumber` returns them, and Arabic digits too. */
export const CR_NUMBER = /^[0-9٠-٩]{10}$/;
export const VAT_NUMBER = /^[3٣][0-9٠-٩]{13}[3٣]$/;
/** A phone number may have spaces between its digits. */
export const COMPANY_PHONE = /^\+?[0-9٠-٩][0-9٠-٩ ]{5,18}[0-9٠-٩]$/;

export const COMPANY_CONTACTS_MAX = 2;

/** A registration number without the spaces and hyphens that only make it readable. */
export function companyNumber(text: string): string {
  return typedDigits(text).replace(/[\s-]/g, "");
}

const typedDigits = (text: string) => normalizeDigits(withoutDirectionMarks(text));

export const CompanyContactSchema = z.object({
  name: z.string(),
  nameEn: z.string().nullish(),
  phone: z.string(),
});
export type CompanyContact = z.infer<typeof CompanyContactSchema>;

/** The letterhead of quotations. */
export const CompanyProfileSchema = z.object({
  nameAr: z.string(),
  nameEn: z.string().nullable(),
  crNumber: z.string().nullable(),
  vatNumber: z.string().nullable(),
  phone: z.string().nullable(),
  address: z.string().nullable(),
  contacts: z.array(CompanyContactSchema).max(COMPANY_CONTACTS_MAX),
  updatedAt: utcDateTime.nullable(),
});
export type CompanyProfile = z.infer<typeof CompanyProfileSchema>;

/** A text that is kept as typed, only trimmed, and tested in the form that `read` gives it. */
const checkedText = (pattern: RegExp, read: (text: string) => string, message: string) =>
  z
    .string()
    .trim()
    .refine((text) => pattern.test(read(text)), { message });

const phone = checkedText(COMPANY_PHONE, typedDigits, "Not a phone number");

/** Replaces the whole profile: null clears a value. */
export const CompanyProfileUpdateSchema = z.object({
  nameAr: trimmedText(2, 120),
  nameEn: trimmedText(0, 120).nullable(),
  crNumber: checkedText(CR_NUMBER, companyNumber, "A CR number has 10 digits").nullable(),
  vatNumber: checkedText(
    VAT_NUMBER,
    companyNumber,
    "A VAT number has 15 digits and starts and ends with 3",
  ).nullable(),
  phone: phone.nullable(),
  address: trimmedText(0, 200).nullable(),
  contacts: z
    .array(z.object({ name: trimmedText(1, 60), phone }))
    .max(COMPANY_CONTACTS_MAX)
    .default([]),
});
export type CompanyProfileUpdate = z.infer<typeof CompanyProfileUpdateSchema>;
