import { type TripDetail, type TripStop } from "@tarvo/domain/delivery/trips";
import { riyadhToday } from "@tarvo/domain/foundation/riyadh-time";
import { type QueuedPhoto, type Shot } from "./photos";
import { type EnqueueRequest } from "./queue";
import { closeStopEvents, type ClosingBody, type StepPosition } from "./steps";

type PhotoFields = Omit<QueuedPhoto, keyof Shot>;
type Photos = NonNullable<EnqueueRequest["photos"]>;

export function queuedPhotos(shots: readonly Shot[], fields: PhotoFields, holdUntil: number | null): Photos {
  return shots.map((shot) => ({ photo: { ...shot, ...fields }, holdUntil }));
}

/** A stop as it was when the driver confirmed: what he changes while the position is read isn't part of it. */
export interface Closing {
  trip: Pick<TripDetail, "id" | "status">;
  stop: Pick<TripStop, "id" | "status" | "arrivedAt">;
  body: ClosingBody;
  shots: readonly Shot[];
}

/** Everything that closes the stop: one time, one place and one hold for all of it. */
export function closingRequest(
  { trip, stop, body, shots }: Closing,
  at: { fix: StepPosition | null; now: number; holdMs: number; newId: () => string },
): EnqueueRequest {
  const { fix, now, holdMs } = at;
  const position = { lat: fix?.lat ?? null, lng: fix?.lng ?? null, accuracyM: fix?.accuracyM ?? null };
  const stage = body.type === "stop.delivered" ? "delivery" : "failure";
  const fields = { tripId: trip.id, stopId: stop.id, stage, ...position } as const;
  return {
    photos: queuedPhotos(shots, fields, holdMs > 0 ? now + holdMs : null),
    events: closeStopEvents({ trip, stop, closing: body, ...at }),
  };
}

/** Whether the driver is asked what delayed the delivery. */
export function isLate({ promisedDate }: Pick<TripStop, "promisedDate">, now: number): boolean {
  return Boolean(promisedDate) && String(promisedDate) < riyadhToday(new Date(now));
}
