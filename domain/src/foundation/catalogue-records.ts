import * as z from "zod";
import { SiteAddressSchema } from "../delivery/site-address.ts";
import { count, offsetDateTime, queryNumber, trimmedText, uuid } from "../fields.ts";
import { itemRebateFields } from "../purchasing/item-costs.ts";
import { ItemHealthSchema, UnsoldMonthsSchema } from "../purchasing/item-health.ts";
import { PaginationQuerySchema } from "./session-records.ts";
import { CUSTOMER_STATUSES, ITEM_STATUSES, LOCATION_KINDS } from "./vocabularies.ts";

/** An amount or quantity exactly as the ERP holds it, such as "12.500". */
const decimalText = z.string();

export const LocationSchema = z.object({
  id: uuid,
  code: z.string(),
  kind: z.enum(LOCATION_KINDS),
  nameAr: z.string(),
  nameEn: z.string(),
  isActive: z.boolean(),
  onyxCode: z.string().nullish(),
});

export const ItemsQuerySchema = PaginationQuerySchema.extend({
  category: z.string().trim().max(100).optional(),
  status: z.enum(ITEM_STATUSES).optional(),
  health: ItemHealthSchema.optional(),
  unsold: UnsoldMonthsSchema.optional(),
  signal: z.enum(["low_cover", "falling", "selling_out_of_stock", "reorder_need"]).optional(),
  view: z.literal("transfers").optional(),
  archived: z.enum(["only", "unarchived"]).optional(),
});
export type ItemsQuery = z.infer<typeof ItemsQuerySchema>;

export const ItemSchema = z.object({
  itemCode: z.string(),
  nameAr: z.string(),
  nameEn: z.string().nullable(),
  unit: z.string().nullable(),
  category: z.string().nullable(),
  barcode: z.string().nullable(),
  cost: decimalText.nullable(),
  price: decimalText.nullable(),
  reorderMin: z.number().nullable(),
  status: z.enum(ITEM_STATUSES),
});
export type Item = z.infer<typeof ItemSchema>;

export const StockByLocationSchema = z.object({
  locationCode: z.string(),
  locationNameAr: z.string(),
  locationNameEn: z.string(),
  qty: decimalText,
  lastCountedAt: z.string().nullable(),
});

export const ItemWithStockSchema = ItemSchema.extend({
  stock: z.array(StockByLocationSchema),
  totalQty: decimalText,
  flags: z.array(ItemHealthSchema).optional(),
  available: z.number().optional(),
  archivedAt: z.string().nullish(),
  lastSaleMonth: z.string().nullish(),
});
export type ItemWithStock = z.infer<typeof ItemWithStockSchema>;

export const MonthMovementSchema = z.object({
  yearMonth: z.string(),
  openingQty: decimalText,
  purchasesQty: decimalText,
  salesQty: decimalText,
});

/** The answer of GET /v1/items/<code>. */
export const ItemDetailSchema = ItemWithStockSchema.extend({
  ...itemRebateFields,
  monthMovement: z.array(MonthMovementSchema),
});
export type ItemDetail = z.infer<typeof ItemDetailSchema>;

export const ItemArchiveRequestSchema = z.object({
  itemCodes: z.array(trimmedText(1, 32)).min(1).max(200),
});

export const ItemArchiveResultSchema = z.object({
  done: z.array(z.string()),
  skipped: z.array(z.object({ itemCode: z.string(), reason: z.enum(["in_stock", "unknown"]) })),
});

export const StockRowSchema = z.object({
  itemCode: z.string(),
  nameAr: z.string(),
  nameEn: z.string().nullable(),
  unit: z.string().nullable(),
  locationCode: z.string(),
  qty: decimalText,
  reorderMin: z.number().nullable(),
  lastCountedAt: z.string().nullable(),
});

export const StockSummarySchema = z.object({
  byLocation: z.array(
    z.object({
      locationCode: z.string(),
      nameAr: z.string(),
      nameEn: z.string(),
      kind: z.enum(LOCATION_KINDS),
      skuCount: z.number(),
      totalQty: decimalText,
    }),
  ),
});

export const NationalAddressSchema = SiteAddressSchema;

export const CustomerEngagementSchema = z.enum(["active", "cooling", "dormant", "new"]);

export const CustomersQuerySchema = PaginationQuerySchema.extend({
  status: z.enum(CUSTOMER_STATUSES).optional(),
  city: z.string().trim().max(100).optional(),
  group: z.string().trim().max(100).optional(),
  engagement: CustomerEngagementSchema.optional(),
  notVisitedDays: queryNumber(z.int().min(0).max(36_500)).optional(),
});
export type CustomersQuery = z.infer<typeof CustomersQuerySchema>;

export const CustomerSchema = z.object({
  customerNo: z.string(),
  name: z.string(),
  nameEn: z.string().nullish(),
  vatNumber: z.string().nullable(),
  crNumber: z.string().nullable(),
  mobile: z.string().nullable(),
  group: z.string().nullable(),
  type: z.string().nullable(),
  status: z.enum(CUSTOMER_STATUSES),
  suspensionReason: z.string().nullable(),
  address: NationalAddressSchema,
  lat: z.number().nullable(),
  lng: z.number().nullable(),
  source: z.string(),
  onyxCreatedAt: z.string().nullable(),
  onyxUpdatedAt: z.string().nullable(),
  lastVisitAt: offsetDateTime.nullish(),
  daysSinceLastVisit: count.nullish(),
  engagement: CustomerEngagementSchema.optional(),
});
export type Customer = z.infer<typeof CustomerSchema>;

export const SalesDocumentSummarySchema = z.object({
  id: uuid,
  docType: z.string(),
  docNumber: z.string(),
  docDate: z.string(),
  totalIncl: decimalText,
  status: z.string(),
});

export const VisitSummarySchema = z.object({
  id: uuid,
  visitDate: z.string(),
  visitTime: z.string().nullable(),
  salesmanName: z.string().nullable(),
  salesmanNameEn: z.string().nullish(),
  visitType: z.string().nullable(),
  purpose: z.string().nullable(),
  deal: z.boolean().nullable(),
  satisfied: z.boolean().nullable(),
  notes: z.string().nullable(),
});

export const CustomerDetailSchema = CustomerSchema.extend({
  recentDocuments: z.array(SalesDocumentSummarySchema),
  recentVisits: z.array(VisitSummarySchema),
});
export type CustomerDetail = z.infer<typeof CustomerDetailSchema>;

export const SupplierSchema = z.object({
  supplierCode: z.string(),
  name: z.string(),
  nameEn: z.string().nullish(),
  currency: z.string().nullable(),
  account: z.string().nullable(),
  stockBalance: decimalText.nullable(),
  status: z.string(),
});
export type Supplier = z.infer<typeof SupplierSchema>;

export const SupplierPickerSchema = SupplierSchema.pick({
  supplierCode: true,
  name: true,
  nameEn: true,
}).strict();

export const SupplierPriceSchema = z.object({
  supplierItemNo: z.string(),
  itemCode: z.string().nullable(),
  itemName: z.string().nullable(),
  itemNameEn: z.string().nullish(),
  priceSar: decimalText.nullable(),
  priceListName: z.string().nullable(),
  updatedAt: z.string(),
});

export const SupplierDetailSchema = SupplierSchema.extend({ prices: z.array(SupplierPriceSchema) });
export type SupplierDetail = z.infer<typeof SupplierDetailSchema>;
