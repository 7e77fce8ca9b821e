import { type Point } from "../../delivery/geometry.ts";
import { loadOrder, suggestStopOrder } from "../../delivery/planning.ts";

export interface PlannedStop {
  key: string;
  pin: Point | null;
}

export interface PlannedStopOrder {
  order: string[];
  loading: string[];
  source: "google" | "straight_line";
}

/**
 * The order of a trip's stops: `byRoad` if it names exactly those with a pin, else by straight lines. Those without one
 * come last. `tripLoad` goes by each load's `sequence`: write a stop's place in `order` there before you ask it.
 */
export function planStopOrder(
  start: Point | null,
  stops: readonly PlannedStop[],
  byRoad: readonly string[] | null = null,
): PlannedStopOrder {
  const pinned = stops.filter(({ pin }) => pin).map(({ key }) => key);
  const unpinned = stops.filter(({ pin }) => !pin).map(({ key }) => key);
  if (byRoad && byRoad.length > 0 && isOrderOf(byRoad, pinned)) {
    const order = [...byRoad, ...unpinned];
    return { order, loading: loadOrder(order), source: "google" };
  }
  const { order } = suggestStopOrder(
    start,
    stops.map(({ key, pin }) => ({ ...pin, id: key })),
  );
  return { order, loading: loadOrder(order), source: "straight_line" };
}

function isOrderOf(order: readonly string[], keys: readonly string[]): boolean {
  const named = new Set(order);
  return order.length === keys.length && named.size === keys.length && keys.every((key) => named.has(key));
}
