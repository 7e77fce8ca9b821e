import { mulberry32 } from "../../purchasing/demand/statistics.ts";
import { type GpsFix } from "../gps-fix.ts";

/** A stretch of the drive: speed and direction change evenly over its time. */
export interface Stretch {
  seconds: number;
  toKmh?: number;
  turnDeg?: number;
  sky?: Sky;
}

/** How well the phone's receiver does: between high buildings it is poor, in a tunnel it is silent. */
export type Sky = "ideal" | "open" | "city" | "tunnel";

export interface Drive {
  fixes: GpsFix[];
  /** The way really driven under a sky that the receiver could see. */
  seenMetres: number;
}

export const DRIVE_START = Date.UTC(2026, 2, 1, 6, 30);

const ORIGIN = { lat: 24.7136, lng: 46.6753 };
const METRES_PER_DEGREE = 111_195;
const STEPS = 20;

/** Typical errors of a receiver, and how often it names no speed. */
const RECEIVERS = {
  ideal: { accuracyM: [5, 5], speedAccuracyMps: 0.5, positionM: 0, speedMps: 0, headingDeg: 0, speedless: 0 },
  open: {
    accuracyM: [4, 8],
    speedAccuracyMps: 0.4,
    positionM: 2,
    speedMps: 0.12,
    headingDeg: 1,
    speedless: 0,
  },
  city: {
    accuracyM: [9, 18],
    speedAccuracyMps: 0.9,
    positionM: 7,
    speedMps: 0.3,
    headingDeg: 2,
    speedless: 0.1,
  },
} as const;

/** What a phone in a truck reports of a drive, one fix at the end of each interval. */
export function drive(
  stretches: readonly Stretch[],
  { seed = 1, intervalMs = 1000, sky = "open" as Sky } = {},
): Drive {
  const random = mulberry32(seed);
  const noise = (size: number) => size * 2 * (random() + random() + random() - 1.5);
  const truck = { mps: 0, headingDeg: 0, east: 0, north: 0 };
  const error = { east: 0, north: 0 };
  const result: Drive = { fixes: [], seenMetres: 0 };
  let timestamp = DRIVE_START;

  for (const stretch of stretches) {
    const ticks = Math.round((stretch.seconds * 1000) / intervalMs);
    const gain = stretch.toKmh === undefined ? 0 : (stretch.toKmh / 3.6 - truck.mps) / ticks;
    const turn = (stretch.turnDeg ?? 0) / ticks;
    const overhead = stretch.sky ?? sky;
    for (let tick = 0; tick < ticks; tick++) {
      const metres = advance(truck, gain, turn, intervalMs / 1000);
      timestamp += intervalMs;
      if (overhead === "tunnel") continue;

      result.seenMetres += metres;
      const receiver = RECEIVERS[overhead];
      const [best, worst] = receiver.accuracyM;
      // The error of a position wanders slowly; it does not jump from fix to fix.
      error.east = 0.97 * error.east + noise(0.24 * receiver.positionM);
      error.north = 0.97 * error.north + noise(0.24 * receiver.positionM);
      const stands = truck.mps < 0.1;
      const speedless = random() < receiver.speedless;
      result.fixes.push({
        timestamp,
        ...placeOf(truck.east + error.east, truck.north + error.north),
        accuracyM: best + random() * (worst - best),
        speedMps: speedless ? null : stands ? 0 : Math.max(0, truck.mps + noise(receiver.speedMps)),
        speedAccuracyMps: speedless ? null : receiver.speedAccuracyMps,
        headingDeg: speedless || stands ? null : (truck.headingDeg + noise(receiver.headingDeg) + 360) % 360,
      });
    }
  }
  return result;
}

/** The same fixes as a restless location service hands them over: some twice, some again after later ones. */
export function handedOverBadly(fixes: readonly GpsFix[], seed: number): GpsFix[] {
  const random = mulberry32(seed);
  return fixes.flatMap((fix, index) => {
    const luck = random();
    const late = fixes[index - 1 - Math.floor(random() * 5)];
    if (luck < 0.1) return [fix, { ...fix, speedMps: 0 }];
    return luck < 0.2 && late ? [fix, { ...late, lat: late.lat + 0.01 }] : [fix];
  });
}

function advance(
  truck: { mps: number; headingDeg: number; east: number; north: number },
  gainMps: number,
  turnDeg: number,
  seconds: number,
): number {
  let metres = 0;
  for (let step = 0; step < STEPS; step++) {
    const way = ((truck.mps + gainMps / STEPS / 2) * seconds) / STEPS;
    const heading = ((truck.headingDeg + turnDeg / STEPS / 2) * Math.PI) / 180;
    truck.east += way * Math.sin(heading);
    truck.north += way * Math.cos(heading);
    truck.mps = Math.max(0, truck.mps + gainMps / STEPS);
    truck.headingDeg += turnDeg / STEPS;
    metres += way;
  }
  truck.headingDeg = (truck.headingDeg + 360) % 360;
  return metres;
}

function placeOf(east: number, north: number) {
  return {
    lat: ORIGIN.lat + north / METRES_PER_DEGREE,
    lng: ORIGIN.lng + east / METRES_PER_DEGREE / Math.cos((ORIGIN.lat * Math.PI) / 180),
  };
}
