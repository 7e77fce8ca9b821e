import * as z from "zod";
import { afterFields, codeText, reportBroken } from "../fields.ts";

/** A numbered warehouse of the ERP and the platform's location that it stands for. */
export const WarehouseMappingEntrySchema = z.object({
  warehouse: z.int().min(1).max(5),
  locationCode: codeText,
});
export type WarehouseMappingEntry = z.infer<typeof WarehouseMappingEntrySchema>;

export const WarehouseMappingSchema = z
  .object({ mappings: z.array(WarehouseMappingEntrySchema).max(5) })
  .superRefine(
    reportBroken([
      {
        field: "mappings",
        message: "Each ONYX warehouse can only be mapped once",
        broken: ({ mappings }) => hasRepeats(mappings.map((entry) => entry.warehouse)),
      },
      {
        field: "mappings",
        message: "Each Tarvo location can only receive one ONYX warehouse",
        broken: ({ mappings }) => hasRepeats(mappings.map((entry) => entry.locationCode)),
      },
    ]),
    afterFields,
  );
export type WarehouseMapping = z.infer<typeof WarehouseMappingSchema>;

const hasRepeats = (values: readonly unknown[]) => new Set(values).size < values.length;
