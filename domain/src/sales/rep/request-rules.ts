import { STOP_SIZES } from "../../delivery/vocabulary.ts";
import { canMoveBy, type Transitions } from "../../transitions.ts";

export const DELIVERY_REQUEST_STATUSES = [
  "new",
  "planned",
  "rejected",
  "cancelled",
  "delivered",
  "failed",
] as const;
export type DeliveryRequestStatus = (typeof DELIVERY_REQUEST_STATUSES)[number];

/** The statuses in which a request still waits for an outcome. */
export const OPEN_REQUEST_STATUSES: readonly DeliveryRequestStatus[] = ["new", "planned"];

export const REQUEST_SOURCES = ["rep", "quotation", "console"] as const;

/** The sizes of requests in truck loads, the same as for the stops that serve them. */
export const REQUEST_SIZES = STOP_SIZES;
export const DEFAULT_REQUEST_SIZE = 1;

export const DELIVERY_REQUEST_LINES_MAX = 100;
export const INVOICE_NUMBERS_MAX = 30;
export const REQUEST_NUMBER_PATTERN = /^DR-\d{4}-\d{5}$/;

export const DELIVERY_REQUEST_TRANSITIONS: Transitions<DeliveryRequestStatus> = {
  new: ["planned", "rejected", "cancelled"],
  planned: ["new", "delivered", "failed"],
  rejected: [],
  cancelled: [],
  delivered: [],
  failed: [],
};
/** Keep a request "planned" while its stop will be tried again, since a "failed" one can't be delivered any more. */
export const requestCanMove = canMoveBy(DELIVERY_REQUEST_TRANSITIONS);

export function requestNumber(year: number, sequence: number): string {
  return `DR-${year}-${String(sequence).padStart(5, "0")}`;
}
