import { hasPin, haversineKm, pathKm, type Point } from "./geometry.ts";
import { OPEN_STOP_STATUSES, type StopStatus, type TripStatus } from "./vocabulary.ts";

const TOLERANCE = 1e-9;
const MAX_PASSES = 50;

export interface StopCandidate {
  id: string;
  lat?: number | null;
  lng?: number | null;
}

export interface StopOrder {
  order: string[];
  currentKm: number;
  suggestedKm: number;
  /** Ids of the stops without a pin, which come last in their present order. */
  unpinned: string[];
}

/** Suggests a short delivery order: from each stop to the nearest next one, then untangled. */
export function suggestStopOrder(origin: Point | null, stops: readonly StopCandidate[]): StopOrder {
  const pinned = stops.filter((stop) => hasPin(stop));
  const unpinned = stops.filter((stop) => !hasPin(stop)).map(({ id }) => id);
  const currentKm = pathKm(origin, pinned);
  const route = pinned.length > 1 ? shortRoute(origin, pinned) : pinned;
  return {
    order: [...route.map(({ id }) => id), ...unpinned],
    currentKm,
    suggestedKm: pathKm(origin, route),
    unpinned,
  };
}

function shortRoute<Stop extends Point>(origin: Point | null, stops: readonly Stop[]): Stop[] {
  const places: Point[] = origin ? [origin, ...stops] : [...stops];
  const distances = places.map((from) => places.map((to) => haversineKm(from, to)));
  const between = (a: number, b: number | undefined) => (b === undefined ? 0 : distances[a]![b]!);

  const path = nearestNeighbours(places.length, between);
  for (let pass = 0; pass < MAX_PASSES && untangle(path, between); pass += 1);
  return (origin ? path.slice(1) : path).map((place) => stops[origin ? place - 1 : place]!);
}

type Distance = (a: number, b: number | undefined) => number;

/** Starts at place 0 and always goes on to the nearest place left; of equal ones, to the first. */
function nearestNeighbours(count: number, between: Distance): number[] {
  const path = [0];
  const left = Array.from({ length: count - 1 }, (_, index) => index + 1);
  while (left.length > 0) {
    const here = path.at(-1)!;
    const nearest = left.reduce((best, place) =>
      between(here, place) < between(here, best) - TOLERANCE ? place : best,
    );
    left.splice(left.indexOf(nearest), 1);
    path.push(nearest);
  }
  return path;
}

/** One pass of 2-opt over an open path whose start stays. Tells whether it made the path shorter. */
function untangle(path: number[], between: Distance): boolean {
  let improved = false;
  for (let i = 1; i < path.length - 1; i += 1) {
    for (let j = i + 1; j < path.length; j += 1) {
      const before = between(path[i - 1]!, path[i]) + between(path[j]!, path[j + 1]);
      const after = between(path[i - 1]!, path[j]) + between(path[i]!, path[j + 1]);
      if (after < before - TOLERANCE) {
        path.splice(i, j - i + 1, ...path.slice(i, j + 1).reverse());
        improved = true;
      }
    }
  }
  return improved;
}

export interface LoadedStop {
  size: number;
  status?: StopStatus;
  id?: string;
  replannedFrom?: { stopId: string } | null;
}

/** Truck loads on a trip. A stop that another one replans is not counted twice. */
export function loadsOnTrip(stops: readonly LoadedStop[]): number {
  const replanned = new Set(stops.map((stop) => stop.replannedFrom?.stopId));
  return stops
    .filter(({ status, id }) => status !== "skipped" && (id === undefined || !replanned.has(id)))
    .reduce((loads, { size }) => loads + size, 0);
}

/** Whether one more stop fits; a capacity of null has no limit. */
export function fitsCapacity(capacityLoads: number | null, loads: number, size: number): boolean {
  return capacityLoads === null || loads + size <= capacityLoads + TOLERANCE;
}

/**
 * Whether a stop's goods must be planned anew. Leave out stops that another one's `replannedFrom` names, since these
 * are planned again already.
 */
export function needsReplan(stopStatus: StopStatus, tripStatus: TripStatus): boolean {
  if (stopStatus === "failed" || stopStatus === "skipped") return true;
  return tripStatus === "cancelled" && OPEN_STOP_STATUSES.includes(stopStatus);
}

/** The last customer's goods go on the truck first. */
export function loadOrder<Stop>(deliveryOrder: readonly Stop[]): Stop[] {
  return [...deliveryOrder].reverse();
}
