import * as z from "zod";

/** What visit preparation and customer insights both say of a customer. */
export const customerFields = {
  customerNo: z.string(),
  nameAr: z.string(),
  nameEn: z.string().nullable(),
  district: z.string().nullable(),
  districtEn: z.string().nullish(),
};

export const nearbyCustomerFields = { ...customerFields, distanceKm: z.number().min(0).max(3) };
