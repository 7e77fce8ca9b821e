import * as z from "zod";

/** The Saudi national address of a site or a customer. */
export const SiteAddressSchema = z.object({
  country: z.string().nullable(),
  city: z.string().nullable(),
  district: z.string().nullable(),
  districtEn: z.string().nullish(),
  street: z.string().nullable(),
  buildingNo: z.string().nullable(),
  additionalNo: z.string().nullable(),
  postalCode: z.string().nullable(),
  shortAddress: z.string().nullable(),
});
export type SiteAddress = z.infer<typeof SiteAddressSchema>;
