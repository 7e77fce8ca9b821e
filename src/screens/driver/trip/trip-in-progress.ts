import { type TripDetail } from "@tarvo/domain/delivery/trips";

/**
 * The trip's id while the trip is on the road, since only then it is tracked and has a dispatcher to call; else null.
 */
export function tripInProgressId(trip: Pick<TripDetail, "id" | "status"> | null | undefined): string | null {
  return trip?.status === "in_progress" ? trip.id : null;
}
