import { complaints } from "../testing/complaints.ts";
import { WarehouseMappingSchema } from "./warehouse-mapping.ts";

const twice = "mappings: Each ONYX warehouse can only be mapped once";
const shared = "mappings: Each Tarvo location can only receive one ONYX warehouse";

test.each([
  ["BR-01", 1, "br-01", 2, []],
  ["BR-01", 1, " BR-01 ", 2, [shared]],
  ["BR-01", 1, "BR-02", 1, [twice]],
  ["BR-01", 1, "BR-01", 1, [twice, shared]],
])(
  "%j from warehouse %i beside %j from warehouse %i: %j",
  (location, warehouse, other, otherWarehouse, expected) => {
    const mappings = [
      { warehouse, locationCode: location },
      { warehouse: otherWarehouse, locationCode: other },
    ];
    expect(complaints(WarehouseMappingSchema, { mappings })).toEqual(expected);
  },
);
