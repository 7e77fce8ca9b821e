import { isDeepStrictEqual } from "node:util";
import { type TripEvent, type TripEventResult } from "@tarvo/domain/delivery/events";
import { hasPin } from "@tarvo/domain/delivery/geometry";
import { permitsPendingLoadStep } from "@tarvo/domain/delivery/loading";
import { type TripStop } from "@tarvo/domain/delivery/trips";
import {
  CLOCK_SKEW_MS,
  type EventSkipReason,
  PIN_FROM_DELIVERY_MAX_ACCURACY_M,
} from "@tarvo/domain/delivery/vocabulary";
import { Refusal } from "./answer";
import { namedId } from "./named-id";
import { type PlatformData, type StoredEvent } from "./platform-data";
import { isOpen, type LiveTrip, prove, SETTLING_MS } from "./trip-record";

type StopEvent = Extract<TripEvent, { stopId: string }>;

/** Stores a driver's step and says what became of it. A step that is sent again has no further effect. */
export function takeEvent(
  data: PlatformData,
  driver: string,
  event: TripEvent,
  now: number,
): TripEventResult {
  const earlier = data.events.get(event.clientId);
  if (earlier) return answerAgain(data, driver, event, earlier);

  const trip = data.tripOf(driver, event.tripId);
  const clockSkew = Date.parse(event.occurredAt) > now + CLOCK_SKEW_MS;
  // A step from the future counts as taken now. One from the past keeps its time, since it may have been sent late.
  const at = new Date(clockSkew ? now : event.occurredAt).toISOString();
  const reason = apply(data, trip, event, { at, now });
  const result = { applied: reason === null, reason, ...statuses(data, event), clockSkew };
  const answer = { clientId: event.clientId, ...result };
  data.events.set(event.clientId, {
    driver,
    event,
    result: answer,
    receivedAt: new Date(now).toISOString(),
  });
  return answer;
}

/** Answers a step that is sent again, also when dispatch has given the trip to somebody else since. */
function answerAgain(
  data: PlatformData,
  driver: string,
  event: TripEvent,
  earlier: StoredEvent,
): TripEventResult {
  if (earlier.driver !== driver || !isDeepStrictEqual(earlier.event, event)) {
    throw new Refusal(409, "conflict", "Another step was recorded under this id");
  }
  const reason = earlier.result.reason ?? "duplicate";
  return { ...earlier.result, applied: false, reason, ...statuses(data, event) };
}

function statuses(data: PlatformData, event: TripEvent): Pick<TripEventResult, "tripStatus" | "stopStatus"> {
  const trip = data.trips.find(({ id }) => id === event.tripId);
  const stop = "stopId" in event ? data.findStop(event.stopId)?.stop : null;
  return { tripStatus: trip?.status ?? "cancelled", stopStatus: stop?.status ?? null };
}

interface Moment {
  /** When the step was taken. */
  at: string;
  now: number;
}

/** Applies a step to its trip. Returns null if the step took effect, else why it did not. */
function apply(data: PlatformData, trip: LiveTrip, event: TripEvent, moment: Moment): EventSkipReason | null {
  const { at, now } = moment;
  if ("stopId" in event) return applyToStopOf(data, trip, event, at);
  if (trip.status === "completed" || trip.status === "cancelled") return "trip_closed";
  if (!permitsPendingLoadStep(trip, event)) return "load_check_required";

  switch (event.type) {
    case "trip.load_issue":
      if (trip.status !== "planned") return "already_started";
      if (trip.loading) {
        trip.loading.issues += 1;
        trip.loading.settledAt = now + SETTLING_MS;
      }
      return null;
    case "trip.started":
      if (trip.status !== "planned") return "already_started";
      // The driver has checked the goods once every stop's are marked.
      if (trip.loading && trip.stops.some((stop) => isOpen(stop) && !stop.loadedAt))
        return "load_check_required";
      start(trip, at);
      return null;
    case "trip.completed":
      if (trip.status === "planned" && trip.stops.some(isOpen)) return "trip_not_started";
      trip.status = "completed";
      trip.startedAt ??= at;
      trip.completedAt = at;
      return null;
  }
}

function start(trip: LiveTrip, at: string): void {
  trip.status = "in_progress";
  trip.startedAt = at;
}

function applyToStopOf(
  data: PlatformData,
  trip: LiveTrip,
  event: StopEvent,
  at: string,
): EventSkipReason | null {
  const found = data.findStop(event.stopId);
  if (!found) throw new Refusal(404, "not_found", "No such stop");
  if (found.trip !== trip) return "stop_moved";
  if (trip.status === "completed" || trip.status === "cancelled") return "trip_closed";
  if (!permitsPendingLoadStep(trip, event)) return "load_check_required";
  if (!isOpen(found.stop)) return "stop_closed";

  const reason = applyToStop(found.stop, event, at);
  const isLoading = event.type === "stop.loaded" || event.type === "stop.load_waived";
  // Setting off for a stop, arriving there or closing it also starts the trip.
  if (reason === null && !isLoading && trip.status === "planned") start(trip, at);
  return reason;
}

function applyToStop(stop: TripStop, event: StopEvent, at: string): EventSkipReason | null {
  switch (event.type) {
    case "stop.loaded":
    case "stop.load_waived": {
      if (stop.loadedAt) return "already_loaded";
      const waived = event.type === "stop.load_waived";
      stop.loadedAt = at;
      stop.loadWaiverReason = waived ? event.reason : null;
      prove(stop, { loading: waived ? "waived" : "done" });
      return null;
    }
    case "stop.en_route":
      if (stop.status !== "pending") return stop.status === "arrived" ? "already_arrived" : "duplicate";
      stop.status = "en_route";
      return null;
    case "stop.arrived":
      if (stop.status === "arrived") return "already_arrived";
      stop.status = "arrived";
      stop.arrivedAt = at;
      if (event.lat !== null) prove(stop, { arrival_gps: "done" });
      if (event.siteCheck?.action === "correct") movePin(stop, event);
      return null;
    case "stop.delivered":
      deliver(stop, event, at);
      return null;
    case "stop.failed":
      stop.status = "failed";
      stop.completedAt = at;
      stop.failureReason = event.reason;
      stop.failureNote = event.note;
      return null;
  }
}

function deliver(stop: TripStop, event: Extract<StopEvent, { type: "stop.delivered" }>, at: string): void {
  stop.status = "delivered";
  stop.completedAt = at;
  stop.partial = event.partial;
  stop.receivedBy = event.receiverName;
  prove(stop, { receiver: "done", signature: event.signature ? "done" : "waived" });
  if (event.lat !== null) prove(stop, { delivery_gps: "done" });
  if (event.noPhotoReason) prove(stop, { delivery_photo: "waived" });

  const isPrecise = event.accuracyM !== null && event.accuracyM <= PIN_FROM_DELIVERY_MAX_ACCURACY_M;
  if (stop.site && !hasPin(stop.site) && isPrecise) movePin(stop, event);
  const isKnown = stop.contacts.some(({ name }) => name === event.receiverName);
  if (event.saveReceiver && !isKnown && stop.contacts.length < 30) {
    stop.contacts.push({
      id: namedId("contact", stop.site?.id ?? stop.id, event.receiverName),
      name: event.receiverName,
      role: event.receiverRole ?? "receiver",
      mobile: null,
      canSign: true,
    });
  }
}

function movePin({ site }: TripStop, { lat, lng }: StopEvent): void {
  if (site && lat !== null && lng !== null) Object.assign(site, { lat, lng });
}
