import * as z from "zod";
import { codeText, queryNumber, trimmedText, uuid } from "../../fields.ts";

/** A key is the prefix and 32 random bytes in URL-safe base64. */
export const CATALOG_KEY_PREFIX = "tcat_";
export const CATALOG_KEY_PATTERN = /^tcat_[A-Za-z0-9_-]{43}$/;
export const CATALOG_KEY_SCOPE = "catalog.read";
export const CATALOG_KEY_STATUSES = ["active", "expired", "revoked"] as const;
export const CATALOG_KEY_MAX_DAYS = 365;
export const CATALOG_KEY_DEFAULT_DAYS = 90;

/** How many calls are allowed with one key. */
export const CATALOG_API_PER_MINUTE = 120;
export const CATALOG_API_PER_DAY = 10_000;
/** How many items one answer holds at most, and how many when the caller names no limit. */
export const CATALOG_API_PAGE_MAX = 200;
export const CATALOG_API_PAGE_DEFAULT = 50;

export const CatalogApiItemsQuerySchema = z.object({
  q: trimmedText(1, 200).optional(),
  /** Where the page before ended. */
  cursor: trimmedText(1, 64).optional(),
  limit: queryNumber(z.int().min(1).max(CATALOG_API_PAGE_MAX)).default(CATALOG_API_PAGE_DEFAULT),
});
export type CatalogApiItemsQuery = z.infer<typeof CatalogApiItemsQuerySchema>;

export const CatalogApiItemCodeParams = z.object({ itemCode: codeText });

// The answers go to outside parties: strict records keep a cost or a supplier from slipping in.

export const CatalogApiStockSchema = z.strictObject({ locationCode: z.string(), qty: z.number() });

export const CatalogApiItemSchema = z.strictObject({
  itemCode: z.string(),
  nameAr: z.string(),
  nameEn: z.string().nullable(),
  unit: z.string().nullable(),
  category: z.string().nullable(),
  barcodes: z.array(z.string()).max(50),
  priceExVat: z.number().nullable(),
  priceIncVat: z.number().nullable(),
  available: z.number(),
  stock: z.array(CatalogApiStockSchema).max(100),
});
export type CatalogApiItem = z.infer<typeof CatalogApiItemSchema>;

export const CatalogApiItemsSchema = z.strictObject({
  items: z.array(CatalogApiItemSchema).max(CATALOG_API_PAGE_MAX),
  /** Null on the last page. */
  nextCursor: z.string().nullable(),
});
export type CatalogApiItems = z.infer<typeof CatalogApiItemsSchema>;

export const CatalogApiLocationSchema = z.strictObject({
  code: z.string(),
  nameAr: z.string(),
  nameEn: z.string(),
});

export const CatalogApiLocationsSchema = z.strictObject({
  locations: z.array(CatalogApiLocationSchema).max(500),
});
export type CatalogApiLocations = z.infer<typeof CatalogApiLocationsSchema>;

/** Every field that an answer may contain. */
export const CATALOG_API_FIELDS = [
  "items",
  "nextCursor",
  "itemCode",
  "nameAr",
  "nameEn",
  "unit",
  "category",
  "barcodes",
  "priceExVat",
  "priceIncVat",
  "available",
  "stock",
  "locationCode",
  "qty",
  "locations",
  "code",
] as const;

export const CatalogKeyCreateSchema = z.strictObject({
  label: trimmedText(1, 80),
  holderName: trimmedText(1, 80),
  expiresInDays: z.int().min(1).max(CATALOG_KEY_MAX_DAYS).default(CATALOG_KEY_DEFAULT_DAYS),
});
export type CatalogKeyCreate = z.infer<typeof CatalogKeyCreateSchema>;

/** Calls by how they ended; "limited" ones came too fast. */
export const CatalogKeyCountsSchema = z.strictObject({
  ok: z.int(),
  refused: z.int(),
  limited: z.int(),
  failed: z.int(),
});
export type CatalogKeyCounts = z.infer<typeof CatalogKeyCountsSchema>;

export const CatalogKeySchema = z.strictObject({
  id: uuid,
  /** The start of the key, by which people recognise it. */
  prefix: z.string(),
  label: z.string(),
  holderName: z.string(),
  scope: z.literal(CATALOG_KEY_SCOPE),
  status: z.enum(CATALOG_KEY_STATUSES),
  createdAt: z.string(),
  createdBy: z.string().nullable(),
  expiresAt: z.string(),
  revokedAt: z.string().nullable(),
  lastUsedAt: z.string().nullable(),
  usage: z.strictObject({
    last24h: CatalogKeyCountsSchema,
    last30d: CatalogKeyCountsSchema,
    recent: z.array(CatalogKeyCountsSchema.extend({ hour: z.string() })).max(48),
  }),
});
export type CatalogKey = z.infer<typeof CatalogKeySchema>;

export const CatalogKeysSchema = z.strictObject({
  keys: z.array(CatalogKeySchema).max(500),
  limits: z.strictObject({ perMinute: z.int(), perDay: z.int(), pageMax: z.int(), maxDays: z.int() }),
});
export type CatalogKeys = z.infer<typeof CatalogKeysSchema>;

/** The only record with the whole key: it is shown once. */
export const CatalogKeyCreatedSchema = z.strictObject({
  key: CatalogKeySchema,
  secret: z.string().regex(CATALOG_KEY_PATTERN),
});
export type CatalogKeyCreated = z.infer<typeof CatalogKeyCreatedSchema>;
