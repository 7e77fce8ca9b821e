import { hasPin } from "@tarvo/domain/delivery/geometry";
import { type StopCounts, type TripDetail, type TripStop } from "@tarvo/domain/delivery/trips";
import { OPEN_STOP_STATUSES, type StopStatus } from "@tarvo/domain/delivery/vocabulary";

/** Still to be served. */
export function isOpenStop({ status }: Pick<TripStop, "status">): boolean {
  return OPEN_STOP_STATUSES.includes(status);
}

export function isOpenTrip({ status }: Pick<TripDetail, "status">): boolean {
  return status !== "completed" && status !== "cancelled";
}

/** The order of a trip's stops, to tell whether it has changed. */
export function orderOf({ stops }: Pick<TripDetail, "stops">): string {
  return stops.map(({ id }) => id).join();
}

export function countStops(stops: readonly TripStop[]): StopCounts {
  const open = stops.filter(isOpenStop);
  const withStatus = (status: StopStatus) => stops.filter((stop) => stop.status === status).length;
  return {
    stops: stops.length,
    pending: open.length,
    delivered: withStatus("delivered"),
    failed: withStatus("failed"),
    skipped: withStatus("skipped"),
    loaded: stops.filter((stop) => stop.loadedAt && stop.status !== "skipped").length,
    unpinned: open.filter(({ site }) => !site || !hasPin(site)).length,
  };
}

export function nextStop(trip: TripDetail): TripStop | null {
  return trip.stops.find(isOpenStop) ?? null;
}

/** The trip that the driver is on, else the next one, else the last one. */
export function activeTrip(trips: readonly TripDetail[]): TripDetail | null {
  const first = (status: TripDetail["status"]) => trips.find((trip) => trip.status === status);
  return first("in_progress") ?? first("planned") ?? trips.at(-1) ?? null;
}

export interface TodayStep {
  step: "load" | "stop" | "finish" | "done";
  next: TripStop | null;
  /** Stops still to be served whose goods are not on the truck. */
  unloaded: number;
}

/** What the driver does next on a trip. */
export function todayStep(trip: TripDetail): TodayStep {
  const next = nextStop(trip);
  if (!isOpenTrip(trip)) return { step: "done", next: null, unloaded: 0 };
  if (!next) return { step: "finish", next, unloaded: 0 };
  const unloaded = trip.stops.filter((stop) => isOpenStop(stop) && !stop.loadedAt).length;
  return { step: trip.status === "planned" ? "load" : "stop", next, unloaded };
}

export function tripProgress(trip: TripDetail): { done: number; total: number; ratio: number } {
  const { delivered, failed, open } = tripSummary(trip);
  const done = delivered + failed;
  const total = done + open;
  return { done, total, ratio: total === 0 ? 0 : done / total };
}

export function tripSummary({ stops }: TripDetail): { delivered: number; failed: number; open: number } {
  const { delivered, failed, pending } = countStops(stops);
  return { delivered, failed, open: pending };
}

/** The numbers by which drivers know their stops: skipped ones have none and leave no gap. */
export function stopOrdinals(trip: TripDetail): ReadonlyMap<string, number> {
  const served = trip.stops
    .filter((stop) => stop.status !== "skipped")
    .sort((one, other) => one.sequence - other.sequence);
  return new Map(served.map((stop, index) => [stop.id, index + 1]));
}
