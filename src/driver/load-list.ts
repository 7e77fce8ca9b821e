import { type TripDetail, type TripStop } from "@tarvo/domain/delivery/trips";
import { isOpenStop, isOpenTrip } from "./trips";

export interface LoadRow {
  stop: TripStop;
  /** Place in the order in which goods go onto the truck, from 1. */
  position: number;
  size: number;
  done: boolean;
}

export function stopSize({ size }: Pick<TripStop, "size">): number {
  return size > 0 ? size : 1;
}

/**
 * The stops still to be served as their goods go onto the truck: the last customer's first. None on a trip that
 * has ended: the server takes no loading for it any more.
 */
export function loadList(trip: Pick<TripDetail, "status" | "loadOrder" | "stops">): TripStop[] {
  const { loadOrder, stops } = trip;
  if (!isOpenTrip(trip)) return [];
  return loadOrder.flatMap((id) => stops.find((stop) => stop.id === id && isOpenStop(stop)) ?? []);
}

export function loadChecklist(trip: TripDetail): LoadRow[] {
  return loadList(trip).map((stop, index) => ({
    stop,
    position: index + 1,
    size: stopSize(stop),
    done: Boolean(stop.loadedAt),
  }));
}

/**
 * The stop to load next: the first one without its goods after the stop that was handled last, else the first such stop
 * of all.
 */
export function armedLoadRow(trip: TripDetail, lastStopId: string | null): TripStop | null {
  const list = loadList(trip);
  const after = list.findIndex(({ id }) => id === lastStopId) + 1;
  return [...list.slice(after), ...list].find(({ loadedAt }) => !loadedAt) ?? null;
}
