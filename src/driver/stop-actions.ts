import { type TripStop } from "@tarvo/domain/delivery/trips";
import { isOpenStop } from "./trips";

/** "here" marks the arrival. */
export type StopAction = "navigate" | "here" | "deliver" | "fail";

export interface StopActions {
  primary: StopAction | null;
  secondary: StopAction[];
}

/** What a driver can do at a stop, the likely step first. A stop without a map link can't be navigated to. */
export function stopActions({ status }: Pick<TripStop, "status">, canNavigate: boolean): StopActions {
  switch (status) {
    case "pending":
      return canNavigate
        ? { primary: "navigate", secondary: ["deliver", "here", "fail"] }
        : { primary: "here", secondary: ["deliver", "fail"] };
    case "en_route":
      return { primary: "here", secondary: ["deliver", "fail"] };
    case "arrived":
      return { primary: "deliver", secondary: ["fail"] };
    default:
      return { primary: null, secondary: [] };
  }
}

/** Closing such a stop also records the arrival that the driver never marked. */
export function impliesArrival(stop: Pick<TripStop, "status" | "arrivedAt">): boolean {
  return isOpenStop(stop) && stop.status !== "arrived" && !stop.arrivedAt;
}
