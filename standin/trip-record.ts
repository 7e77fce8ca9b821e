import { createHash } from "node:crypto";
import { hasPin } from "@tarvo/domain/delivery/geometry";
import { googleMapsDirectionsUrl } from "@tarvo/domain/delivery/links";
import {
  type Evidence,
  type LoadingGate,
  type StopCounts,
  type TripDetail,
  type TripStop,
} from "@tarvo/domain/delivery/trips";
import { EVIDENCE_ITEMS, OPEN_STOP_STATUSES } from "@tarvo/domain/delivery/vocabulary";

/** A trip as the platform keeps it. Fields that follow from others are right only after `bringUpToDate`. */
export interface LiveTrip extends TripDetail {
  loading: Loading | null;
}

/** The loading of a trip that may not leave unchecked. The office does its part by the clock. */
export interface Loading {
  /** When the loader confirms the loading sheet. */
  finishedAt: number;
  /** When the branch manager has settled the latest reported difference. */
  settledAt: number;
  issues: number;
}

/** Time the branch manager takes to settle a load difference. */
export const SETTLING_MS = 2 * 60_000;
const LOADING_MS = 30 * 60_000;

export const isOpen = ({ status }: TripStop) => OPEN_STOP_STATUSES.includes(status);

export function bringUpToDate(trip: LiveTrip, now: number): LiveTrip {
  const { stops, loading } = trip;
  for (const stop of stops) stop.navigationUrl = directionsTo(stop);
  trip.counts = countStops(stops);
  const attempted = stops.filter(({ status }) => status === "delivered" || status === "failed");
  const proven = attempted.reduce((sum, { evidence }) => sum + evidence.completeness, 0);
  trip.completeness = attempted.length === 0 ? null : proven / attempted.length;
  if (!loading) return trip;

  const { finishedAt } = loading;
  trip.loadingGate = gateAt(loading, now);
  trip.loadingCheck = { manifestVersion: manifestOf(stops), revision: 1 + loading.issues };
  if (now >= finishedAt - LOADING_MS) {
    trip.loadingTiming = {
      startedAt: new Date(finishedAt - LOADING_MS).toISOString(),
      finishedAt: now >= finishedAt ? new Date(finishedAt).toISOString() : null,
    };
  }
  return trip;
}

function gateAt({ finishedAt, settledAt }: Loading, now: number): LoadingGate {
  if (now < settledAt) return "discrepancy";
  return now < finishedAt ? "awaiting_loader" : "ready";
}

function manifestOf(stops: readonly TripStop[]): string {
  const sheet = stops.map(({ id, invoiceNumbers }) => [id, ...invoiceNumbers]);
  return createHash("sha256").update(JSON.stringify(sheet)).digest("hex");
}

function directionsTo({ site }: TripStop): string | null {
  if (!site) return null;
  const { street, district, city } = site.address;
  const query = site.address.shortAddress ?? [street, district, city].filter(Boolean).join("، ");
  return googleMapsDirectionsUrl({ lat: site.lat, lng: site.lng, query });
}

function countStops(stops: readonly TripStop[]): StopCounts {
  const count = (counts: (stop: TripStop) => unknown) => stops.filter(counts).length;
  return {
    stops: stops.length,
    pending: count(isOpen),
    delivered: count(({ status }) => status === "delivered"),
    failed: count(({ status }) => status === "failed"),
    skipped: count(({ status }) => status === "skipped"),
    loaded: count(({ loadedAt, status }) => loadedAt && status !== "skipped"),
    unpinned: count((stop) => isOpen(stop) && !(stop.site && hasPin(stop.site))),
  };
}

/** The proof of a stop, with every item that isn't named as missing. */
export function proofOf(known: Partial<Evidence["items"]>): Evidence {
  const items = Object.fromEntries(
    EVIDENCE_ITEMS.map((item) => [item, known[item] ?? "missing"]),
  ) as Evidence["items"];
  const settled = EVIDENCE_ITEMS.filter((item) => items[item] !== "missing").length;
  return { items, completeness: settled / EVIDENCE_ITEMS.length };
}

export function prove(stop: TripStop, items: Partial<Evidence["items"]>): void {
  stop.evidence = proofOf({ ...stop.evidence.items, ...items });
}
