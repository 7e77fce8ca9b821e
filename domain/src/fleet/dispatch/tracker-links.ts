import { withoutDirectionMarks } from "../../direction-marks.ts";
import { normalizeNoticeText } from "./notice-text.ts";
import { normalizePlate } from "./plates.ts";
import { type FleetTracker } from "./trackers.ts";
import { type FleetVehicle } from "./violation-records.ts";

/** A fixed UUID for each tracker, for records that ask for one. */
export function trackerDisplayId(unitId: number): string {
  return `00000000-0000-4000-8000-${unitId.toString(16).padStart(12, "0").slice(-12)}`;
}

const LETTER = "[\\u0621-\\u064a]";
const LETTERS = `(${LETTER}(?:\\s+${LETTER}){0,2})`;
const DIGITS = "0-9\\u0660-\\u0669";
const LETTERS_FIRST = new RegExp(`(?:^|\\s)${LETTERS}\\s*([${DIGITS}]{1,4})(?![${DIGITS}])`);
const DIGITS_FIRST = new RegExp(`(?:^|[^${DIGITS}])([${DIGITS}]{1,4})\\s*${LETTERS}(?=\\s|$)`);

/** The plate in a tracker's name, which people fill with fleet numbers and words as well. */
export function trackerPlate(written: string): string | null {
  const name = withoutDirectionMarks(written);
  const wholeName = hasOneNumber(name) ? normalizePlate(name) : null;
  return wholeName ?? plateWithin(name, LETTERS_FIRST) ?? plateWithin(name, DIGITS_FIRST);
}

/**
 * Whether the digits in a name are one number with gaps, as in «1 2 3 4» and «12 34». In «7 123» the 7 is a fleet
 * number.
 */
function hasOneNumber(name: string): boolean {
  const parts = normalizeNoticeText(name).match(/\d+/g) ?? [];
  return parts.every(({ length }) => length === parts[0]!.length);
}

function plateWithin(name: string, pattern: RegExp): string | null {
  const parts = pattern.exec(name);
  return parts && normalizePlate(`${parts[1]} ${parts[2]}`);
}

export interface TrackerLink<Vehicle> {
  vehicle: Vehicle;
  linkedBy: NonNullable<FleetTracker["linkedBy"]>;
}

/** Each tracker's vehicle by unit id. A vehicle that names its tracker is never found by its plate. */
export function matchTrackers<Vehicle extends Pick<FleetVehicle, "trackerUnitId" | "plate">>(
  trackers: readonly Pick<FleetTracker, "unitId" | "name">[],
  vehicles: readonly Vehicle[],
): Map<number, TrackerLink<Vehicle>> {
  const byUnit = new Map<number, Vehicle>();
  const byPlate = new Map<string, Vehicle>();
  for (const vehicle of vehicles) {
    const plate = normalizePlate(vehicle.plate ?? "");
    if (vehicle.trackerUnitId !== null) byUnit.set(vehicle.trackerUnitId, vehicle);
    else if (plate) byPlate.set(plate, vehicle);
  }

  const links = new Map<number, TrackerLink<Vehicle>>();
  for (const { unitId, name } of trackers) {
    const linked = byUnit.get(unitId);
    if (linked) {
      links.set(unitId, { vehicle: linked, linkedBy: "link" });
      continue;
    }
    const plate = trackerPlate(name);
    const found = plate && byPlate.get(plate);
    if (!found) continue;
    links.set(unitId, { vehicle: found, linkedBy: "plate" });
    byPlate.delete(plate);
  }
  return links;
}
