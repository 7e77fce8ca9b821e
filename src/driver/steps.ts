import { type TripEventInput } from "@tarvo/domain/delivery/events";
import { type TripDetail, type TripStop } from "@tarvo/domain/delivery/trips";
import { impliesArrival } from "./stop-actions";

/** Where the driver was when a step was recorded. */
export interface StepPosition {
  lat: number;
  lng: number;
  accuracyM?: number | null;
}

type BaseField = "clientId" | "occurredAt" | "lat" | "lng" | "accuracyM";
type WithoutBase<Event> = Event extends unknown ? Omit<Event, BaseField> : never;

/** What a step says, before it gets its id, time and position. */
export type StepBody = WithoutBase<TripEventInput>;
export type ClosingBody = Extract<StepBody, { type: "stop.delivered" | "stop.failed" }>;

/**
 * The body of a step that a form makes. It must name every field, since one that the form asks for could otherwise be
 * forgotten here and never be sent.
 */
export type FormBody<Type extends ClosingBody["type"]> = Naming<Extract<ClosingBody, { type: Type }>>;
type Naming<Body> = { [Field in keyof Required<Body>]: Body[Field] };

/** A step for the outbox. Until its hold ends it can be taken back and isn't sent. */
export interface QueuedStep {
  body: TripEventInput;
  holdUntil: number | null;
}

interface Recording {
  trip: Pick<TripDetail, "id" | "status">;
  stop: Pick<TripStop, "id" | "status" | "arrivedAt">;
  fix: StepPosition | null;
  now: number;
  newId: () => string;
}

export function makeEvent(
  body: StepBody,
  fix: StepPosition | null,
  now: number,
  newId: () => string,
): TripEventInput {
  return {
    ...body,
    clientId: newId(),
    occurredAt: new Date(now).toISOString(),
    lat: fix?.lat ?? null,
    lng: fix?.lng ?? null,
    accuracyM: fix?.accuracyM ?? null,
  };
}

/** When something happened, as the server is told of a shift's records. */
export type RecordTime = (phoneTime: number) => Promise<number>;

/**
 * Dates a departure like the shift's positions, since the server refuses those from before the trip's start. All other
 * steps keep the phone's time.
 */
export async function dateDeparture(step: TripEventInput, recordTime: RecordTime): Promise<TripEventInput> {
  if (step.type !== "trip.started") return step;
  return { ...step, occurredAt: new Date(await recordTime(Date.parse(step.occurredAt))).toISOString() };
}

/** The driver leaves for a stop; the first departure also starts the trip. */
export function departEvents({ trip, stop, fix, now, newId }: Recording): TripEventInput[] {
  if (stop.status !== "pending") return [];
  const bodies: StepBody[] = [{ type: "stop.en_route", tripId: trip.id, stopId: stop.id }];
  if (trip.status === "planned") bodies.unshift({ type: "trip.started", tripId: trip.id, odometer: null });
  return bodies.map((body) => makeEvent(body, fix, now, newId));
}

/** The driver ends the trip. Without a start, the server would not end one that never left. */
export function finishEvents({
  trip,
  odometer,
  fix,
  now,
  newId,
}: Omit<Recording, "stop"> & { odometer: number | null }): TripEventInput[] {
  const bodies: StepBody[] = [{ type: "trip.completed", tripId: trip.id, odometer }];
  if (trip.status === "planned") bodies.unshift({ type: "trip.started", tripId: trip.id, odometer: null });
  return bodies.map((body) => makeEvent(body, fix, now, newId));
}

/** The driver delivers or fails a stop. An arrival that was never marked goes ahead and is taken back with it. */
export function closeStopEvents({
  trip,
  stop,
  closing,
  fix,
  now,
  holdMs,
  newId,
}: Recording & { closing: ClosingBody; holdMs: number }): QueuedStep[] {
  const holdUntil = holdMs > 0 ? now + holdMs : null;
  const bodies: StepBody[] = [closing];
  if (impliesArrival(stop)) bodies.unshift({ type: "stop.arrived", tripId: trip.id, stopId: stop.id });
  return bodies.map((body) => ({ body: makeEvent(body, fix, now, newId), holdUntil }));
}
