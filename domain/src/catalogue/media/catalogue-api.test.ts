import {
  CATALOG_API_FIELDS,
  CATALOG_KEY_PATTERN,
  CatalogApiItemsQuerySchema,
  CatalogApiItemsSchema,
  CatalogApiLocationsSchema,
  CatalogKeyCreateSchema,
} from "./catalogue-api.ts";

test("a key is the prefix and exactly 43 URL-safe characters", () => {
  const good = `tcat_${"aZ0_-".repeat(9).slice(0, 43)}`;
  const bad = [good.slice(1), good.slice(0, -1), `${good}a`, `${good}\n`, good.replace("Z", "+")];
  expect([good, ...bad].filter((key) => CATALOG_KEY_PATTERN.test(key))).toEqual([good]);
});

const item = {
  itemCode: "1001",
  nameAr: "كوع",
  nameEn: null,
  unit: null,
  category: null,
  barcodes: [],
  priceExVat: 10,
  priceIncVat: 11.5,
  available: 5,
  stock: [{ locationCode: "WH-MAIN", qty: 5 }],
};

test("an answer with a cost in it never leaves", () => {
  const page = (one: object) => CatalogApiItemsSchema.safeParse({ items: [one], nextCursor: null }).success;
  expect([page(item), page({ ...item, cost: 8 })]).toEqual([true, false]);
});

test("the fields named are those of the answers", () => {
  const locations = { locations: [{ code: "BR", nameAr: "فرع", nameEn: "Branch" }] };
  expect(CatalogApiLocationsSchema.safeParse(locations).success).toBe(true);
  const fields = new Set<string>();
  JSON.stringify([{ items: [item], nextCursor: null }, locations], (key, value: unknown) => {
    if (key && !/^\d+$/.test(key)) fields.add(key);
    return value;
  });
  expect([...fields].sort()).toEqual([...CATALOG_API_FIELDS].sort());
});

test("a query's limit may be text and has bounds; a new key lives 90 days unless told otherwise", () => {
  const limitOf = (limit?: unknown) => CatalogApiItemsQuerySchema.safeParse({ limit }).data?.limit;
  expect([limitOf(), limitOf("200"), limitOf(201), limitOf(0)]).toEqual([50, 200, undefined, undefined]);
  const daysOf = (days: object) =>
    CatalogKeyCreateSchema.safeParse({ label: "a", holderName: "b", ...days }).data?.expiresInDays;
  expect([daysOf({}), daysOf({ expiresInDays: 366 }), daysOf({ expiresInDays: "30" })]).toEqual([
    90,
    undefined,
    undefined,
  ]);
});
