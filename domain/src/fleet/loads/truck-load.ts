import { STOP_SIZES, type StopStatus } from "../../delivery/vocabulary.ts";
import { rounded, sum } from "../../foundation/statistics.ts";
import { type VehicleSpec } from "../vehicle-spec.ts";
import { type ItemSize, type LoadedLine, type StopLoad, type TripLoad } from "./records.ts";
import {
  LOAD_LAYERS,
  LOAD_RULES,
  type LoadLayer,
  loadUnit,
  type LoadWarning,
  packedVolume,
} from "./vocabulary.ts";

/** What loading needs to know of an item. */
type LoadedItem = Pick<
  ItemSize,
  "weightKg" | "volumeM3" | "longestCm" | "shape" | "fragile" | "stackable" | "confidence"
>;

/** Goods to pick up have a positive `qty`, too: a line with the ERP's negative one is left out. */
export interface LoadLine extends Pick<LoadedLine, "itemCode" | "nameAr" | "nameEn" | "qty"> {
  /** The size of one selling unit; null when the item has none. */
  size: LoadedItem | null;
}

export interface LoadStop {
  id: string;
  /** The stop's place in the delivery order. */
  sequence: number;
  /** In loads. */
  size: number;
  status: StopStatus;
  lines: readonly LoadLine[];
}

export type StopCargo = Omit<StopLoad, "customerName" | "customerNameEn" | "size">;
export type TripCargo = Omit<TripLoad, "tripId" | "vehicle" | "stops"> & { stops: StopCargo[] };

const TOLERANCE = 1e-9;

/** What a stop's goods weigh, how much room they take and where on the truck they go. */
export function stopLoad(stop: LoadStop): StopCargo {
  const unit = loadUnit();
  const lines = stop.lines
    .filter(({ qty }) => qty > 0)
    .map(loadedLine)
    .sort((a, b) => rank(a.layer) - rank(b.layer) || b.weightKg - a.weightKg);
  const assumed = lines.length === 0;
  const weightKg = assumed ? stop.size * unit.kg : sum(lines.map((line) => line.weightKg));
  const volumeM3 = assumed ? stop.size * unit.m3 : sum(lines.map((line) => line.volumeM3));
  const need = assumed ? stop.size : Math.max(weightKg / unit.kg, volumeM3 / unit.m3) - TOLERANCE;
  return {
    stopId: stop.id,
    sequence: stop.sequence,
    weightKg: rounded(weightKg, 2),
    volumeM3: rounded(volumeM3, 3),
    longestCm: Math.max(0, ...lines.map((line) => line.longestCm)),
    roughWeightKg: rounded(sum(lines.map((line) => (line.rough ? line.weightKg : 0))), 2),
    unknownLines: lines.filter(({ known }) => !known).length,
    assumed,
    suggestedSize: STOP_SIZES.find((size) => size >= need) ?? null,
    lines,
    zone: null,
  };
}

const rank = (layer: LoadLayer) => LOAD_LAYERS.indexOf(layer);

// Written out, since a spread costs several times as much and a day has thousands of lines.
function loadedLine({ itemCode, nameAr, nameEn, qty, size }: LoadLine): LoadedLine {
  return {
    itemCode,
    nameAr,
    nameEn,
    qty,
    weightKg: size ? rounded(size.weightKg * qty, 2) : 0,
    volumeM3: size ? rounded(size.volumeM3 * qty, 3) : 0,
    longestCm: size?.longestCm ?? 0,
    layer: size ? layerOf(size) : "middle",
    rough: !size || size.confidence === "low",
    known: Boolean(size),
  };
}

function layerOf({ shape, weightKg, volumeM3, fragile, stackable }: LoadedItem): LoadLayer {
  if (shape === "long") return "floor_long";
  if (volumeM3 > 0 && weightKg / volumeM3 >= LOAD_RULES.floorDensity) return "floor";
  return stackable && !fragile ? "middle" : "top";
}

/**
 * How full a trip makes its vehicle, what is wrong with the load, and which stretch of the bed each stop takes. The
 * stops are loaded by their `sequence`, which a new order of `planStopOrder` doesn't change by itself.
 */
export function tripLoad(stops: readonly LoadStop[], spec: VehicleSpec | null): TripCargo {
  const loads = stops
    .filter(({ status }) => status !== "skipped")
    .map(stopLoad)
    .sort((a, b) => b.sequence - a.sequence);
  const weightKg = rounded(sum(loads.map((load) => load.weightKg)), 2);
  const volumeM3 = rounded(sum(loads.map((load) => load.volumeM3)), 3);
  const roughKg = sum(loads.map((load) => load.roughWeightKg + (load.assumed ? load.weightKg : 0)));
  const roughShare = weightKg > 0 ? rounded(roughKg / weightKg, 3) : 0;
  const room = spec ? fillingOf(spec, weightKg, volumeM3) : NO_VEHICLE;
  const tooLong = spec ? itemsLongerThan(loads, bedLimitCm(spec)) : [];

  const warnings: [LoadWarning, boolean][] = [
    ["rough_estimates", roughShare > LOAD_RULES.roughShare],
    ["unknown_items", loads.some(({ unknownLines }) => unknownLines > 0)],
    ["assumed_from_size", loads.some(({ assumed }) => assumed)],
    ["no_vehicle", !spec && loads.length > 0],
    ["over_weight", isOver(room.weightShare)],
    ["over_volume", isOver(room.volumeShare)],
    ["nearly_full", (room.share ?? 0) >= LOAD_RULES.nearlyFull && !isOver(room.share)],
    ["too_long", tooLong.length > 0],
  ];
  return {
    weightKg,
    volumeM3,
    longestCm: Math.max(0, ...loads.map((load) => load.longestCm)),
    ...room,
    roughShare,
    warnings: warnings.filter(([, holds]) => holds).map(([warning]) => warning),
    tooLong,
    stops: spec ? withZones(loads, spec) : loads,
  };
}

const NO_VEHICLE = {
  payloadKg: null,
  capacityM3: null,
  weightShare: null,
  volumeShare: null,
  share: null,
};

function fillingOf(spec: VehicleSpec, weightKg: number, volumeM3: number) {
  const { payloadKg } = spec;
  const capacityM3 = capacityOf(spec);
  const weightShare = payloadKg > 0 ? rounded(weightKg / payloadKg, 3) : null;
  const volumeShare = capacityM3 > 0 ? rounded(volumeM3 / capacityM3, 3) : null;
  const share = Math.max(weightShare ?? 0, volumeShare ?? 0);
  return { payloadKg, capacityM3, weightShare, volumeShare, share };
}

const isOver = (share: number | null) => share !== null && share > 1 + TOLERANCE;

/** In m³, as it is shown and compared. */
export const capacityOf = (spec: VehicleSpec) => rounded(packedVolume(spec), 3);

/** The longest piece that may travel, part of it out of the bed. */
export const bedLimitCm = ({ bedLengthCm, overhangCm }: VehicleSpec) => bedLengthCm + overhangCm;

function itemsLongerThan(loads: readonly StopCargo[], limitCm: number): string[] {
  const lines = loads.flatMap((load) => load.lines).filter(({ longestCm }) => longestCm > limitCm);
  return [...new Set(lines.map(({ itemCode }) => itemCode))];
}

function withZones(loads: readonly StopCargo[], { bedWidthCm, bedHeightCm }: VehicleSpec): StopCargo[] {
  const crossSectionM2 = (bedWidthCm * bedHeightCm) / 10_000;
  let position = 0;
  return loads.map((load) => {
    const from = position;
    if (crossSectionM2 > 0) {
      position += (load.volumeM3 / LOAD_RULES.packingEfficiency / crossSectionM2) * 100;
    }
    return { ...load, zone: { fromCm: Math.round(from), toCm: Math.round(position) } };
  });
}

export interface OwnMeasures {
  payloadKg: number | null;
  bedLengthCm: number | null;
  bedWidthCm: number | null;
  bedHeightCm: number | null;
  overhangCm?: number | null;
}

/** What a vehicle carries by its own record, and by its class where that is silent. */
export function vehicleSpec(
  classDefault: VehicleSpec | null | undefined,
  vehicle: OwnMeasures,
): VehicleSpec | null {
  const measure = (field: Exclude<keyof VehicleSpec, "overhangCm">) => {
    const own = vehicle[field];
    return own && own > 0 ? own : classDefault?.[field];
  };
  const payloadKg = measure("payloadKg");
  const bedLengthCm = measure("bedLengthCm");
  const bedWidthCm = measure("bedWidthCm");
  const bedHeightCm = measure("bedHeightCm");
  if (!payloadKg || !bedLengthCm || !bedWidthCm || !bedHeightCm) return null;
  const overhangCm = vehicle.overhangCm ?? classDefault?.overhangCm ?? 0;
  return { payloadKg, bedLengthCm, bedWidthCm, bedHeightCm, overhangCm };
}
