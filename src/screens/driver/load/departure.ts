import { type LoadingGate, type TripDetail } from "@tarvo/domain/delivery/trips";
import { parseOdometer } from "../../../driver/odometer";
import { type StepBody } from "../../../driver/steps";
import { todayStep } from "../../../driver/trips";
import { type TranslationKey } from "../../../i18n/en";

/** Whether the trip has not left yet and needs the server's consent to leave. */
export function isBehindGate({ status, loadingGate }: Pick<TripDetail, "status" | "loadingGate">): boolean {
  return status === "planned" && loadingGate !== undefined;
}

const WAITS_FOR: Record<LoadingGate, TranslationKey> = {
  awaiting_loader: "driver.load.waitLoader",
  discrepancy: "driver.load.waitManager",
  ready: "driver.load.checkStops",
};

export interface Departure {
  gated: boolean;
  /** How many stops are still to be served whose goods are not on the truck. */
  unloaded: number;
  /** Who must do what before the driver may leave. */
  waitsFor: TranslationKey | null;
  /** Why the button is off, shown beside the button. */
  offBecause: TranslationKey | null;
  /** Whether the driver has done his part, so that only the word of the loader or the manager is missing. */
  awaitsOffice: boolean;
  canGo: boolean;
  /** Whether to ask before leaving, since the driver may leave goods behind, but not by accident. */
  asksFirst: boolean;
}

/** What still keeps a planned trip from leaving. */
export function departureOf(trip: TripDetail, online: boolean): Departure {
  const { unloaded } = todayStep(trip);
  const gate = trip.loadingGate;
  if (!gate) {
    const free = { waitsFor: null, offBecause: null, awaitsOffice: false, canGo: true };
    return { gated: false, unloaded, ...free, asksFirst: unloaded > 0 };
  }
  const isReady = gate === "ready" && unloaded === 0;
  const waitsFor = isReady ? null : WAITS_FOR[gate];
  return {
    gated: true,
    unloaded,
    waitsFor,
    offBecause: online ? waitsFor : "driver.load.retryDeparture",
    awaitsOffice: gate !== "ready" && unloaded === 0,
    canGo: isReady && online,
    asksFirst: false,
  };
}

/** The step that records the departure, with the odometer reading from what the driver typed. */
export function departureBody({ id, loadingCheck }: TripDetail, odometer: string): StepBody {
  return {
    type: "trip.started",
    ...(loadingCheck && { loadingCheck }),
    tripId: id,
    odometer: parseOdometer(odometer),
  };
}
