import * as z from "zod";
import { TruckRefSchema } from "../../delivery/trips.ts";
import { VEHICLE_CLASSES } from "../../delivery/vocabulary.ts";
import { afterFields, queryNumber, reportBroken, trimmedText, uuid } from "../../fields.ts";
import { VehicleSpecSchema } from "../vehicle-spec.ts";
import {
  ITEM_SHAPES,
  LOAD_LAYERS,
  LOAD_WARNINGS,
  RECORDED_SIZE_SOURCES,
  SELLING_UNITS,
  SIZE_BASIS_CODES,
  SIZE_CONFIDENCES,
  SIZE_LIMITS,
  SIZE_SOURCES,
  SIZE_TYPE_KEYS,
} from "./vocabulary.ts";

const textOrNull = z.string().nullable();
const numberOrNull = z.number().nullable();

/** One reason for a size, with the figure that it rests on. */
export const SizeBasisSchema = z.object({ code: z.enum(SIZE_BASIS_CODES), value: z.string().optional() });
export type SizeBasis = z.infer<typeof SizeBasisSchema>;

/** The estimated size of an item as it is sold: one piece, one metre, one carton. */
export const ItemSizeSchema = z.object({
  itemCode: z.string(),
  type: z.enum(SIZE_TYPE_KEYS).nullable(),
  sellingUnit: z.enum(SELLING_UNITS),
  weightKg: z.number(),
  /** The longest side, then the others. */
  lengthCm: z.number(),
  widthCm: z.number(),
  heightCm: z.number(),
  volumeM3: z.number(),
  /** What must fit the bed: a pipe sold by the metre still travels whole. */
  longestCm: z.number(),
  unitsPerCarton: z.int().nullable(),
  shape: z.enum(ITEM_SHAPES),
  fragile: z.boolean(),
  stackable: z.boolean(),
  weightSource: z.enum(SIZE_SOURCES),
  dimsSource: z.enum(SIZE_SOURCES),
  weightConfidence: z.enum(SIZE_CONFIDENCES),
  dimsConfidence: z.enum(SIZE_CONFIDENCES),
  /** The worse of the two. */
  confidence: z.enum(SIZE_CONFIDENCES),
  basis: z.array(SizeBasisSchema),
  /** Items with the same key are of the same type and sizes. */
  similarityKey: textOrNull,
});
export type ItemSize = z.infer<typeof ItemSizeSchema>;

/** What a person recorded of an item. */
export const RecordedItemSizeSchema = z.object({
  source: z.enum(RECORDED_SIZE_SOURCES),
  weightKg: numberOrNull,
  lengthCm: numberOrNull,
  widthCm: numberOrNull,
  heightCm: numberOrNull,
  unitsPerCarton: z.int().nullable(),
  fragile: z.boolean().nullable(),
  stackable: z.boolean().nullable(),
  note: textOrNull,
  recordedBy: textOrNull,
  recordedAt: z.string(),
});
export type RecordedItemSize = z.infer<typeof RecordedItemSizeSchema>;

export const ItemSizeDetailSchema = z.object({
  unit: textOrNull,
  size: ItemSizeSchema,
  recorded: RecordedItemSizeSchema.nullable(),
  canRecord: z.boolean(),
});
export type ItemSizeDetail = z.infer<typeof ItemSizeDetailSchema>;

const side = z.number().positive().max(SIZE_LIMITS.sideCmMax).nullish();
const sizeRecordFields = z.strictObject({
  source: z.enum(RECORDED_SIZE_SOURCES).default("measured"),
  weightKg: z.number().positive().max(SIZE_LIMITS.weightKgMax).nullish(),
  lengthCm: side,
  widthCm: side,
  heightCm: side,
  unitsPerCarton: z.int().positive().max(SIZE_LIMITS.unitsPerCartonMax).nullish(),
  fragile: z.boolean().nullish(),
  stackable: z.boolean().nullish(),
  note: trimmedText(0, 300).nullish(),
});
export type ItemSizeRecord = z.infer<typeof sizeRecordFields>;

/** The form in which a size is recorded. */
export const ItemSizeRecordSchema = sizeRecordFields.superRefine(
  reportBroken<ItemSizeRecord>([
    {
      field: "lengthCm",
      message: "Give all three sides or none",
      broken: ({ lengthCm, widthCm, heightCm }) =>
        new Set([lengthCm, widthCm, heightCm].map((given) => given == null)).size > 1,
    },
    {
      field: "weightKg",
      message: "Give a weight or the three sides",
      broken: ({ weightKg, lengthCm }) => weightKg == null && lengthCm == null,
    },
  ]),
  afterFields,
);

/** One item line of a stop's load. */
export const LoadedLineSchema = z.object({
  itemCode: z.string(),
  nameAr: textOrNull,
  nameEn: z.string().nullish(),
  qty: z.number(),
  weightKg: z.number(),
  volumeM3: z.number(),
  longestCm: z.number(),
  layer: z.enum(LOAD_LAYERS),
  /** The item's size is missing or only a guess. */
  rough: z.boolean(),
  /** The item has a size at all. */
  known: z.boolean(),
});
export type LoadedLine = z.infer<typeof LoadedLineSchema>;

export const StopLoadSchema = z.object({
  stopId: uuid,
  sequence: z.int(),
  customerName: textOrNull,
  customerNameEn: z.string().nullish(),
  /** In loads, as dispatch planned it. */
  size: z.number(),
  weightKg: z.number(),
  volumeM3: z.number(),
  longestCm: z.number(),
  roughWeightKg: z.number(),
  unknownLines: z.int(),
  /** Nothing is known of the goods, so the load follows from the stop's size. */
  assumed: z.boolean(),
  /** The size that the goods need; null when they need more than a stop may have. */
  suggestedSize: numberOrNull,
  lines: z.array(LoadedLineSchema),
  /** The stretch of the bed that the goods take, from the end that is loaded first. */
  zone: z.object({ fromCm: z.number(), toCm: z.number() }).nullable(),
});
export type StopLoad = z.infer<typeof StopLoadSchema>;

export const TripLoadSchema = z.object({
  tripId: uuid,
  vehicle: TruckRefSchema.extend({
    vehicleClass: z.enum(VEHICLE_CLASSES).nullable(),
    spec: VehicleSpecSchema.nullable(),
    usesClassDefaults: z.boolean(),
  }).nullable(),
  weightKg: z.number(),
  volumeM3: z.number(),
  longestCm: z.number(),
  payloadKg: numberOrNull,
  capacityM3: numberOrNull,
  weightShare: numberOrNull,
  volumeShare: numberOrNull,
  /** The larger of the two: how full the vehicle is. */
  share: numberOrNull,
  /** How much of the weight is a rough estimate. */
  roughShare: z.number(),
  warnings: z.array(z.enum(LOAD_WARNINGS)),
  /** Codes of the items that stand out too far. */
  tooLong: z.array(z.string()),
  stops: z.array(StopLoadSchema),
});
export type TripLoad = z.infer<typeof TripLoadSchema>;

const foundItem = z.object({
  itemCode: z.string(),
  nameAr: z.string(),
  nameEn: textOrNull,
  unit: textOrNull,
});

/** How many sizes are known, and which items to measure next. */
export const SizesOverviewSchema = z.object({
  /** The figures cover so many days. */
  days: z.int(),
  items: z.object({ total: z.int(), recorded: z.int(), moved: z.int(), movedRecorded: z.int() }),
  shipped: z.object({ weightKg: z.number(), recordedKg: z.number(), roughKg: z.number() }),
  queue: z
    .array(
      foundItem.extend({
        category: textOrNull,
        movedQty: z.number(),
        shippedKg: z.number(),
        size: ItemSizeSchema,
      }),
    )
    .max(100),
  recent: z.array(foundItem.extend({ recorded: RecordedItemSizeSchema })).max(20),
});
export type SizesOverview = z.infer<typeof SizesOverviewSchema>;

export const SizesQuerySchema = z.object({
  days: queryNumber(z.int().min(7).max(365)).default(90),
  limit: queryNumber(z.int().min(1).max(100)).default(50),
});
export type SizesQuery = z.infer<typeof SizesQuerySchema>;

export const SizeItemSearchQuerySchema = z.object({
  q: trimmedText(2, 64),
  limit: queryNumber(z.int().min(1).max(20)).default(6),
});
export type SizeItemSearchQuery = z.infer<typeof SizeItemSearchQuerySchema>;

export const SizeItemSearchSchema = z.object({ items: z.array(foundItem).max(20) });
export type SizeItemSearch = z.infer<typeof SizeItemSearchSchema>;
