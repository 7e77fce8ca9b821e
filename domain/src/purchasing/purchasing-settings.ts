import * as z from "zod";
import { count, hasAnyField, utcDateTime } from "../fields.ts";
import { SERVICE_LEVELS, type ServiceLevel } from "./reorder-policy.ts";

/** The classes that are kept in stock; class D did not sell. */
export const STOCKED_CLASSES = ["A", "B", "C"] as const;
export type StockedClass = (typeof STOCKED_CLASSES)[number];

/** The standard normal quantile of each service level. */
export const SERVICE_Z: Readonly<Record<ServiceLevel, number>> = {
  0.5: 0,
  0.8: 0.8416,
  0.85: 1.0364,
  0.9: 1.2816,
  0.95: 1.6449,
  0.975: 1.96,
  0.99: 2.3263,
};

export const isServiceLevel = (value: unknown): value is ServiceLevel =>
  SERVICE_LEVELS.includes(value as ServiceLevel);

export const PURCHASING_RULES = {
  leadTimeDays: 7,
  reviewDays: 30,
  daysPerMonth: 30,
  serviceLevels: { A: 0.95, B: 0.9, C: 0.8 },
  /** Turns a mean absolute error into a standard deviation. */
  madToSigma: 1.25,
  /** Safety stock never holds more than this many months of demand. */
  maxSafetyMonths: 2,
  /** The shares of the sales value at which classes A and B end. */
  abcShares: { A: 0.8, B: 0.95 },
  /** How many months of bills tell what a supplier's terms are. */
  supplierMonths: 12,
  stopBuyCoverMonths: 12,
  maxLeadTimeDays: 180,
  minReviewDays: 7,
  maxReviewDays: 90,
  maxStopBuyCoverMonths: 60,
  /** The fewest bills from which the usual days between them are told. */
  spacingMinBills: 4,
} as const;

const leadTime = count.max(PURCHASING_RULES.maxLeadTimeDays);
const serviceLevel = z.literal(SERVICE_LEVELS);

export const ServiceLevelsSchema = z.object({ A: serviceLevel, B: serviceLevel, C: serviceLevel });
export type ServiceLevels = z.infer<typeof ServiceLevelsSchema>;

export const PurchasingSettingsValuesSchema = z.object({
  leadTimeDays: leadTime,
  reviewDays: z.int().min(PURCHASING_RULES.minReviewDays).max(PURCHASING_RULES.maxReviewDays),
  serviceLevels: ServiceLevelsSchema,
  stopBuyCoverMonths: z.int().min(1).max(PURCHASING_RULES.maxStopBuyCoverMonths),
});
export type PurchasingSettingsValues = z.infer<typeof PurchasingSettingsValuesSchema>;

export const PurchasingSettingsSchema = PurchasingSettingsValuesSchema.extend({
  updatedBy: z.string().nullable(),
  updatedAt: utcDateTime.nullable(),
  /** What applies where nothing was set. */
  defaults: PurchasingSettingsValuesSchema,
});
export type PurchasingSettings = z.infer<typeof PurchasingSettingsSchema>;

export const PurchasingSettingsUpdateSchema = PurchasingSettingsValuesSchema.partial().refine(
  hasAnyField,
  "Nothing to update",
);
export type PurchasingSettingsUpdate = z.infer<typeof PurchasingSettingsUpdateSchema>;

/** How often a supplier bills, and the lead time that was set for it. */
export const SupplierTermsRowSchema = z.object({
  supplierCode: z.string(),
  name: z.string().nullable(),
  nameEn: z.string().nullish(),
  items: count,
  bills12m: count,
  medianGapDays: z.number().nullable(),
  leadTimeDays: leadTime.nullable(),
  updatedAt: utcDateTime.nullable(),
});
export type SupplierTermsRow = z.infer<typeof SupplierTermsRowSchema>;

export const SupplierTermsListSchema = z.object({
  defaultLeadTimeDays: leadTime,
  suppliers: z.array(SupplierTermsRowSchema),
});
export type SupplierTermsList = z.infer<typeof SupplierTermsListSchema>;

/** Sets a supplier's lead time; null gives the supplier the default one again. */
export const SupplierTermsUpdateSchema = z.object({ leadTimeDays: leadTime.nullable() });
export type SupplierTermsUpdate = z.infer<typeof SupplierTermsUpdateSchema>;
