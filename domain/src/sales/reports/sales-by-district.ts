/*
 * Describes a sales report by district: its period, the totals, the customer counts and one row of
 * figures for a district. The rows extend the shared sales figures, so a field added there becomes
 * required here too. Totals must be numbers, while shares, growth and earlier amounts in a row may
 * be null.
 */
import * as z from "zod";
import { count, looseDate } from "../../fields.ts";
import { SalesFiguresSchema } from "./sales-figures.ts";

/**
 * Whoever builds the report must shorten the list first: 401 districts make the whole report fail
 * instead of losing the last one.
 */
export const SALES_DISTRICTS_MAX = 400;

export const SalesByDistrictSchema = z.object({
  available: z.boolean(),
  from: looseDate.nullable(),
  to: looseDate.nullable(),
  dataAsOf: looseDate.nullable(),
  /** The period that growth is measured against. */
  previous: z.object({ from: looseDate, to: looseDate }).nullable(),
  totals: z.object({
    netExcl: z.number(),
    invoices: count,
    activeCustomers: count,
    districts: count,
    withDistrictNet: z.number(),
    noDistrictNet: z.number(),
    /** Sales that belong to no customer record. */
    unlinkedNet: z.number(),
  }),
  customers: z.object({
    total: count,
    withDistrict: count,
    nationalAddress: count,
    districts: count,
    regions: count,
  }),
  districts: z
    .array(
      SalesFiguresSchema.extend({
        /** The folded name that all spellings of the district share. */
        key: z.string(),
        district: z.string(),
        city: z.string().nullable(),
        regionCode: z.string().nullable(),
        nameEn: z.string().nullish(),
        spellings: z.int().positive(),
        customers: count,
        nationalAddress: count,
        activeCustomers: count,
        sharePct: z.number().nullable(),
        netPerActiveCustomer: z.number().nullable(),
        lastInvoiceDate: looseDate.nullable(),
        previousNetExcl: z.number().nullable(),
        growthPct: z.number().nullable(),
      }),
    )
    .max(SALES_DISTRICTS_MAX),
});
export type SalesByDistrict = z.infer<typeof SalesByDistrictSchema>;
