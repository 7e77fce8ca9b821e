import { type TripDetail } from "@tarvo/domain/delivery/trips";

/** The trip's id while it is on the road: only then is it tracked, and only then has it a dispatcher to call. */
export function tripInProgressId(trip: Pick<TripDetail, "id" | "status"> | null | undefined): string | null {
  return trip?.status === "in_progress" ? trip.id : null;
}
