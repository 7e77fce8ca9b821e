import { complaints } from "../testing/complaints.ts";
import {
  CustomersQuerySchema,
  ItemArchiveRequestSchema,
  ItemsQuerySchema,
  SupplierPickerSchema,
} from "./catalogue-records.ts";

test("the unsold filter reads query text and names the months it knows", () => {
  expect(ItemsQuerySchema.parse({ unsold: "12" })).toEqual({ unsold: 12, limit: 50, offset: 0 });
  expect(complaints(ItemsQuerySchema, { unsold: "9" })).toEqual(["unsold: unsold must be 3, 6 or 12"]);
  expect(complaints(ItemsQuerySchema, { unsold: "" })).toEqual(["unsold: unsold must be 3, 6 or 12"]);
  expect(complaints(ItemsQuerySchema, { unsold: "six" })).toEqual(["unsold: Invalid input: expected number"]);
});

test("days without a visit may be left out, but not be endless", () => {
  expect(CustomersQuerySchema.parse({}).notVisitedDays).toBeUndefined();
  expect(CustomersQuerySchema.parse({ notVisitedDays: "30" }).notVisitedDays).toBe(30);
  expect(complaints(CustomersQuerySchema, { notVisitedDays: "36501" })).toHaveLength(1);
});

test("item codes to archive are trimmed, and a blank one is no code", () => {
  expect(ItemArchiveRequestSchema.parse({ itemCodes: [" A1 "] }).itemCodes).toEqual(["A1"]);
  expect(complaints(ItemArchiveRequestSchema, { itemCodes: ["  "] })).toHaveLength(1);
  expect(complaints(ItemArchiveRequestSchema, { itemCodes: [] })).toHaveLength(1);
});

test("a supplier picker row shows nothing of the supplier's account", () => {
  const row = { supplierCode: "1001", name: "مورد" };
  expect(complaints(SupplierPickerSchema, row)).toEqual([]);
  expect(complaints(SupplierPickerSchema, { ...row, stockBalance: "12.00" })).toHaveLength(1);
});
