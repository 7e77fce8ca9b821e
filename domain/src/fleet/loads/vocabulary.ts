import { type VehicleClass } from "../../delivery/vocabulary.ts";
import { type VehicleSpec } from "../vehicle-spec.ts";

/** Where an item's weight or its sides are known from, best first. */
export const SIZE_SOURCES = [
  "measured",
  "supplier",
  "salla",
  "similar",
  "type_rule",
  "group_default",
] as const;
export type SizeSource = (typeof SIZE_SOURCES)[number];

/** The sources that a person may record. */
export const RECORDED_SIZE_SOURCES = ["measured", "supplier"] as const satisfies readonly SizeSource[];
export type RecordedSizeSource = (typeof RECORDED_SIZE_SOURCES)[number];

/** Best first. */
export const SIZE_CONFIDENCES = ["high", "medium", "low"] as const;
export type SizeConfidence = (typeof SIZE_CONFIDENCES)[number];

export const SOURCE_CONFIDENCE: Readonly<Record<SizeSource, SizeConfidence>> = {
  measured: "high",
  supplier: "high",
  salla: "medium",
  similar: "medium",
  type_rule: "medium",
  group_default: "low",
};

/** How much there is to gain from measuring an item whose size is trusted so far. */
export const MEASURE_WEIGHTS: Readonly<Record<SizeConfidence, number>> = { high: 0.15, medium: 0.5, low: 1 };

/** Which item to measure first, by how much of it is moved and how well its size is known. */
export function measurePriority(amount: number, confidence: SizeConfidence): number {
  return amount * MEASURE_WEIGHTS[confidence];
}

export const ITEM_SHAPES = ["box", "long", "roll", "sack", "bucket", "flat", "bulky"] as const;
export type ItemShape = (typeof ITEM_SHAPES)[number];

/** The most that a person may record. */
export const SIZE_LIMITS = { weightKgMax: 5000, sideCmMax: 1500, unitsPerCartonMax: 10_000 } as const;

/** The units in which goods are sold. */
export const SELLING_UNITS = [
  "piece",
  "m",
  "m2",
  "carton",
  "box",
  "roll",
  "bag",
  "kg",
  "ton",
  "set",
  "dozen",
  "pack",
  "bucket",
] as const;
export type SellingUnit = (typeof SELLING_UNITS)[number];

/** Why an estimated size is what it is. */
export const SIZE_BASIS_CODES = [
  "diameter_mm",
  "diameter_inch",
  "diameter_default",
  "length_m",
  "length_default",
  "cores_section",
  "section_default",
  "roll_m",
  "tile_cm",
  "tile_box",
  "tile_default",
  "kg_in_name",
  "kg_default",
  "litres_in_name",
  "litres_default",
  "hp",
  "watt",
  "amp",
  "ways",
  "cm_in_name",
  "steel",
  "plastic",
  "typical",
] as const;
export type SizeBasisCode = (typeof SIZE_BASIS_CODES)[number];

/** The kinds of goods whose size can be told from their name. */
export const SIZE_TYPE_KEYS = [
  "basin",
  "bathtub",
  "board",
  "breaker",
  "bucket",
  "bulb",
  "cable",
  "cable_lug",
  "cable_tray",
  "chandelier",
  "chemical_small",
  "cistern",
  "conduit",
  "door",
  "drain_channel",
  "electrical_small",
  "fan",
  "fastener",
  "fitting",
  "flex_conduit",
  "flex_hose",
  "floodlight",
  "floor_drain",
  "flush_part",
  "hand_tool",
  "hardware_small",
  "hose",
  "ladder",
  "led_profile",
  "led_string",
  "linear_light",
  "manhole_cover",
  "membrane_roll",
  "mixer",
  "panel",
  "pipe",
  "plumbing_part",
  "power_tool",
  "profile",
  "pump",
  "sack",
  "seat_cover",
  "shower_arm",
  "shower_cabin",
  "shower_head",
  "shower_set",
  "shower_tray",
  "spotlight",
  "switch_socket",
  "tile",
  "valve",
  "wall_light",
  "wallpaper",
  "waste",
  "water_heater",
  "water_tank",
  "wc",
  "wheelbarrow",
] as const;
export type SizeTypeKey = (typeof SIZE_TYPE_KEYS)[number];

/** From the truck's floor up. */
export const LOAD_LAYERS = ["floor_long", "floor", "middle", "top"] as const;
export type LoadLayer = (typeof LOAD_LAYERS)[number];

export const LOAD_WARNINGS = [
  "over_weight",
  "over_volume",
  "too_long",
  "rough_estimates",
  "unknown_items",
  "assumed_from_size",
  "nearly_full",
  "no_vehicle",
] as const;
export type LoadWarning = (typeof LOAD_WARNINGS)[number];

/** What a vehicle of each class carries unless its own record says otherwise. */
export const VEHICLE_SPECS: Readonly<Record<VehicleClass, Readonly<VehicleSpec>>> = {
  truck_6m: { payloadKg: 7000, bedLengthCm: 600, bedWidthCm: 240, bedHeightCm: 200, overhangCm: 50 },
  truck_small: { payloadKg: 3500, bedLengthCm: 430, bedWidthCm: 200, bedHeightCm: 170, overhangCm: 50 },
  pickup: { payloadKg: 900, bedLengthCm: 150, bedWidthCm: 145, bedHeightCm: 100, overhangCm: 60 },
  sedan: { payloadKg: 250, bedLengthCm: 100, bedWidthCm: 95, bedHeightCm: 45, overhangCm: 0 },
};

export const LOAD_RULES = {
  /** The share of a bed's room that goods really fill. */
  packingEfficiency: 0.7,
  loadsPerTruck6m: 3,
  /** A trip of which more than this share of the weight is a rough estimate gets a warning. */
  roughShare: 0.3,
  nearlyFull: 0.9,
  /** In kg per m³: from here on goods belong on the floor. */
  floorDensity: 500,
} as const;

/** How much room a bed offers for goods, in m³. */
export function packedVolume({ bedLengthCm, bedWidthCm, bedHeightCm }: VehicleSpec): number {
  return ((bedLengthCm * bedWidthCm * bedHeightCm) / 1_000_000) * LOAD_RULES.packingEfficiency;
}

/** One load, in which the sizes of stops are counted. */
export function loadUnit(): { kg: number; m3: number } {
  const truck = VEHICLE_SPECS.truck_6m;
  return {
    kg: truck.payloadKg / LOAD_RULES.loadsPerTruck6m,
    m3: packedVolume(truck) / LOAD_RULES.loadsPerTruck6m,
  };
}
