import { type TripDetail, type TripStop } from "@tarvo/domain/delivery/trips";
import { canFinish, type HeldStop } from "../../../driver/undo";
import { isBehindGate } from "../load/departure";

/** Every stop of a trip in the order of the round, the skipped ones after it. */
export function listedStops({ stops }: Pick<TripDetail, "stops">): TripStop[] {
  const isSkipped = ({ status }: TripStop) => Number(status === "skipped");
  return [...stops].sort((one, other) => isSkipped(one) - isSkipped(other) || one.sequence - other.sequence);
}

/**
 * Whether to offer the end of a trip. Not before the loading check allows its departure, since the end would never be
 * sent.
 */
export function offersFinish(trip: TripDetail, held: readonly HeldStop[]): boolean {
  return canFinish(trip, held) && !isBehindGate(trip);
}
