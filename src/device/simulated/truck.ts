import { course, distanceMeters, type Point } from "@tarvo/domain/delivery/geometry";

interface Reception {
  /** How well the satellites are heard; null in a tunnel. */
  accuracyM?: number | null;
}

/** A straight drive from one standstill to the next. */
export interface Drive extends Reception {
  to: Point;
  kmh: number;
  /** How hard the truck speeds up and brakes; gently by default. */
  accelerationMps2?: number;
  brakingMps2?: number;
}

export interface Stand extends Reception {
  standMs: number;
}

export type Route = readonly (Drive | Stand)[];

export interface TruckState extends Point {
  speedMps: number;
  accelerationMps2: number;
  headingDeg: number;
  accuracyM: number | null;
}

interface Stretch {
  until: number;
  at: (elapsedMs: number) => TruckState;
}

export interface Truck {
  /** Sets off from where the truck is and drops what it was doing. Returns how long the route takes. */
  drive(route: Route): number;
  /** Stops the truck from one moment to the next. */
  stopDead(): void;
  state(at?: number): TruckState;
}

const YARD: Point = { lat: 24.6408, lng: 46.7728 };
const GENTLE_MPS2 = 1;
const GOOD_ACCURACY_M = 5;

export function createTruck(elapsed: () => number, start: Point = YARD): Truck {
  let rest = standing(start, 0, GOOD_ACCURACY_M);
  let stretches: Stretch[] = [];

  const state = (at = elapsed()) => (stretches.find(({ until }) => at < until)?.at ?? (() => rest))(at);

  return {
    state,
    drive: (route) => {
      const from = elapsed();
      let place = state();
      let until = from;
      stretches = route.map((part) => {
        const accuracyM = part.accuracyM === undefined ? GOOD_ACCURACY_M : part.accuracyM;
        const begin = until;
        if ("standMs" in part) {
          until += part.standMs;
          const here = standing(place, place.headingDeg, accuracyM);
          return { until, at: () => here };
        }
        const origin = place;
        const headingDeg = course(origin, part.to);
        const motion = planMotion(distanceMeters(origin, part.to), part);
        until += motion.durationMs;
        place = standing(part.to, headingDeg, accuracyM);
        return {
          until,
          at: (now) => {
            const { way, ...speeds } = motion.after((now - begin) / 1000);
            return { ...between(origin, part.to, way), ...speeds, headingDeg, accuracyM };
          },
        };
      });
      rest = standing(place, place.headingDeg, GOOD_ACCURACY_M);
      return until - from;
    },
    stopDead: () => {
      const { headingDeg, accuracyM, ...place } = state();
      rest = standing(place, headingDeg, accuracyM);
      stretches = [];
    },
  };
}

function standing({ lat, lng }: Point, headingDeg: number, accuracyM: number | null): TruckState {
  return { lat, lng, headingDeg, accuracyM, speedMps: 0, accelerationMps2: 0 };
}

function between(from: Point, to: Point, share: number): Point {
  return {
    lat: from.lat + (to.lat - from.lat) * share,
    lng: from.lng + (to.lng - from.lng) * share,
  };
}

/** Speeds up, keeps the speed, brakes; on a short way the truck brakes before it is fast. */
function planMotion(lengthM: number, { kmh, accelerationMps2: up, brakingMps2: down }: Drive) {
  const gain = up ?? GENTLE_MPS2;
  const loss = down ?? GENTLE_MPS2;
  const top = Math.min(kmh / 3.6, Math.sqrt((2 * lengthM) / (1 / gain + 1 / loss)));
  const rampUpS = top / gain;
  const rampDownS = top / loss;
  const steadyS = lengthM === 0 ? 0 : (lengthM - (top * (rampUpS + rampDownS)) / 2) / top;
  const totalS = rampUpS + steadyS + rampDownS;
  return {
    durationMs: totalS * 1000,
    after: (seconds: number) => {
      const left = totalS - seconds;
      if (seconds < rampUpS)
        return { way: (gain * seconds ** 2) / 2 / lengthM, speedMps: gain * seconds, accelerationMps2: gain };
      if (left < rampDownS)
        return { way: 1 - (loss * left ** 2) / 2 / lengthM, speedMps: loss * left, accelerationMps2: -loss };
      const way = ((top * rampUpS) / 2 + top * (seconds - rampUpS)) / lengthM;
      return { way, speedMps: top, accelerationMps2: 0 };
    },
  };
}
