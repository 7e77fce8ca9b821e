import * as z from "zod";
import { withoutDirectionMarks } from "../../direction-marks.ts";
import { normalizeDigits, normalizeSaudiMobile } from "../../foundation/text.ts";

const isSaudiMobile = (text: string) =>
  /^[+\d\s()-]+$/.test(normalizeDigits(withoutDirectionMarks(text))) &&
  /^\+9665\d{8}$/.test(normalizeSaudiMobile(text) ?? "");

/** A mobile number typed in the field, kept as typed. */
export const FieldMobileSchema = z
  .string()
  .trim()
  .max(24)
  .refine(isSaudiMobile, { message: "Enter a Saudi mobile number" });
