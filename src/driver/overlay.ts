/*
 * Predicts what a trip looks like once the driver's waiting steps are taken, and merges the
 * server's answer to a step. `applyPending` folds the steps in order through `applyEvent`, so each
 * one meets the trip as the steps before it left it, and a step behind the closing of its trip or
 * stop has no effect. `settleEvent` reuses that fold for a single step and then lets the answer's
 * statuses overrule it. Nothing is changed in place, and an unchanged trip, list or stop keeps its
 * identity, which is how callers detect that nothing happened.
 */
import { type TripEvent } from "@tarvo/domain/delivery/events";
import { permitsPendingLoadStep } from "@tarvo/domain/delivery/loading";
import { type TripDetail, type TripStop } from "@tarvo/domain/delivery/trips";
import { type EventAnswer } from "../services/platform/outcomes";
import { countStops, isOpenStop, isOpenTrip } from "./trips";

/**
 * The `default` branch of `applyEvent` relies on this type: a new event without a `stopId` won't
 * compile until it gets its own case there.
 */
type StopEvent = Extract<TripEvent, { stopId: string }>;

/** The trip as it will be once the server has taken these steps; the same object when they change nothing. */
export function applyPending(trip: TripDetail, events: readonly TripEvent[]): TripDetail {
  const overlaid = events.reduce(applyEvent, trip);
  // Counts are made once, after the fold; while it runs, they are still those of the trip handed
  // in.
  return overlaid === trip ? trip : { ...overlaid, counts: countStops(overlaid.stops) };
}

/** The trip after the server's answer to one step. Whatever the answer says of the trip and its stop holds. */
export function settleEvent(
  trip: TripDetail,
  event: TripEvent,
  answer: Pick<EventAnswer, "applied" | "reason" | "tripStatus" | "stopStatus">,
): TripDetail {
  if (event.tripId !== trip.id) return trip;
  // A step whose answer was lost is sent again, and has taken effect the first time.
  const hasApplied = answer.applied || answer.reason === "duplicate";
  const settled = hasApplied ? applyPending(trip, [event]) : trip;
  const status = answer.tripStatus ?? settled.status;
  const { stopStatus } = answer;
  // Only the status is copied. A refused delivery answered with "skipped" leaves `completedAt` as
  // it was.
  const stops =
    "stopId" in event && stopStatus
      ? changeStop(settled.stops, event.stopId, (stop) =>
          stop.status === stopStatus ? stop : { ...stop, status: stopStatus },
        )
      : settled.stops;
  if (stops === settled.stops && status === settled.status) return settled;
  return { ...settled, status, stops, counts: countStops(stops) };
}

function applyEvent(trip: TripDetail, event: TripEvent): TripDetail {
  if (event.tripId !== trip.id || !isOpenTrip(trip) || !permitsPendingLoadStep(trip, event)) return trip;
  const { occurredAt } = event;
  switch (event.type) {
    case "trip.completed":
      // A trip completed without a start gets the completion time for both, and its open stops
      // stay open.
      return {
        ...trip,
        status: "completed",
        startedAt: trip.startedAt ?? occurredAt,
        completedAt: occurredAt,
      };
    case "trip.started":
      return startTrip(trip, occurredAt);
    case "trip.load_issue": {
      const waits = trip.status === "planned" && trip.loadingGate && trip.loadingGate !== "discrepancy";
      return waits ? { ...trip, loadingGate: "discrepancy" } : trip;
    }
    default:
      return applyStopEvent(trip, event);
  }
}

function applyStopEvent(trip: TripDetail, event: StopEvent): TripDetail {
  const stops = changeStop(trip.stops, event.stopId, (stop) =>
    isOpenStop(stop) ? stopAfter(stop, event) : stop,
  );
  // A step that changes no stop must not start the trip either.
  if (stops === trip.stops) return trip;
  const changed = { ...trip, stops };
  const loading = event.type === "stop.loaded" || event.type === "stop.load_waived";
  return loading ? changed : startTrip(changed, event.occurredAt);
}

function startTrip(trip: TripDetail, startedAt: string): TripDetail {
  // The first start wins; later steps keep its time.
  return trip.status === "planned" ? { ...trip, status: "in_progress", startedAt } : trip;
}

/** Changes one stop. Returns the same list if the stop isn't on it or stays as it was. */
function changeStop(stops: TripStop[], id: string, change: (stop: TripStop) => TripStop): TripStop[] {
  const stop = stops.find((one) => one.id === id);
  const changed = stop && change(stop);
  // A missing stop makes both values undefined, which already returns the list; `!changed` narrows
  // the type for the compiler.
  return changed === stop || !changed ? stops : stops.map((one) => (one === stop ? changed : one));
}

function stopAfter(stop: TripStop, event: StopEvent): TripStop {
  const { occurredAt } = event;
  switch (event.type) {
    case "stop.loaded":
      // The first loading or waiver wins, so a later one changes neither time nor reason.
      return stop.loadedAt ? stop : { ...stop, loadedAt: occurredAt, loadWaiverReason: null };
    case "stop.load_waived":
      return stop.loadedAt ? stop : { ...stop, loadedAt: occurredAt, loadWaiverReason: event.reason };
    case "stop.en_route":
      return stop.status === "pending" ? { ...stop, status: "en_route" } : stop;
    case "stop.arrived":
      // Arrival needs no departure before it: a pending stop may go straight to "arrived".
      return stop.status === "arrived" ? stop : { ...stop, status: "arrived", arrivedAt: occurredAt };
    case "stop.delivered":
      return {
        ...stop,
        status: "delivered",
        completedAt: occurredAt,
        partial: event.partial,
        receivedBy: event.receiverName,
      };
    case "stop.failed":
      return {
        ...stop,
        status: "failed",
        completedAt: occurredAt,
        failureReason: event.reason,
        failureNote: event.note,
      };
  }
}
