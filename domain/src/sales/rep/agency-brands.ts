/*
 * Describes the agency brands: what is entered, the same with an id, and the list.
 */
import * as z from "zod";
import { trimmedText, uuid } from "../../fields.ts";

/**
 * Needs a letter or digit of any script, so "--" is no name.
 */
const brandName = trimmedText(1, 100).refine((name) => /[\p{L}\p{N}]/u.test(name));

/** A brand for which the firm holds the agency. */
export const AgencyBrandInputSchema = z.strictObject({ nameAr: brandName, nameEn: brandName.nullable() });
export type AgencyBrandInput = z.infer<typeof AgencyBrandInputSchema>;

export const AgencyBrandSchema = AgencyBrandInputSchema.extend({ id: uuid });
export type AgencyBrand = z.infer<typeof AgencyBrandSchema>;

export const AgencyBrandListSchema = z.array(AgencyBrandSchema);
