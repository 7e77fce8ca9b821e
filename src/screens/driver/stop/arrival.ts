import { type TripStop } from "@tarvo/domain/delivery/trips";
import { type StepBody } from "../../../driver/steps";
import { stopActions } from "../../../driver/stop-actions";

/** What the driver says of the site's saved pin. Null: nothing. */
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

/** The question about the pin ends with the arrival, on whichever screen that was recorded. */
export function asksForPin(stop: TripStop, checkedStopId: string | null): boolean {
  const { primary, secondary } = stopActions(stop, true);
  return stop.site !== null && stop.id === checkedStopId && [primary, ...secondary].includes("here");
}
