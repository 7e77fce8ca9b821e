import { type TripStop } from "@tarvo/domain/delivery/trips";
import { type StepBody } from "../../../driver/steps";
import { stopActions } from "../../../driver/stop-actions";

/** What the driver says of the site's saved pin on the map; null if he says nothing. */
export type PinAnswer = "confirm" | "correct" | null;

export function arrivalStep(
  tripId: string,
  { id: stopId, site }: Pick<TripStop, "id" | "site">,
  answer: PinAnswer,
): StepBody {
  const siteCheck = answer &&
    site && { siteId: site.id, action: answer, savedLat: site.lat, savedLng: site.lng };
  return { type: "stop.arrived", tripId, stopId, ...(siteCheck && { siteCheck }) };
}

/** Whether to ask about the site's pin: until the arrival has been recorded, on whichever screen that happens. */
export function asksForPin(stop: TripStop, askedStopId: string | null): boolean {
  const { primary, secondary } = stopActions(stop, true);
  return stop.site !== null && stop.id === askedStopId && [primary, ...secondary].includes("here");
}
