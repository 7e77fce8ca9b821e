import { type TripEventInput } from "@tarvo/domain/delivery/events";
import { type TripDetail } from "@tarvo/domain/delivery/trips";
import { type Person } from "../../../standin/people";
import { findTrip, pendingEvents } from "../days";
import { createPhotoFiles } from "../photo-files";
import { type QueuedPhoto } from "../photos";
import { closeStopEvents, makeEvent, type StepBody } from "../steps";
import { UNDO_MS } from "../undo";
import { createField, type Field, imran } from "./field";

export type Day = Awaited<ReturnType<typeof openDay>>;

/** A driver opens the app at eight in the morning, or goes on with a phone that was in use. */
export async function openDay({
  person = imran,
  field = createField(),
}: { person?: Person; field?: Field } = {}) {
  const { clock, platform } = field;
  const app = field.startApp();
  await app.signIn(person);
  const runtime = app.driverRuntime(person.sub);
  const release = app.retainDriverRuntime();
  await clock.advance(100);

  const trip: TripDetail = platform.data.tripsOn(person.employeeCode!, "2026-03-02")[0]!;
  const step = (body: StepBody): TripEventInput => makeEvent(body, null, clock.now(), runtime.newId);
  const enqueue = (...bodies: StepBody[]) =>
    runtime.enqueue({ events: bodies.map((body) => ({ body: step(body), holdUntil: null })) });
  const shown = () => {
    const { days, pending } = runtime.getSnapshot();
    return findTrip(days, pendingEvents(pending), trip.id)?.trip ?? null;
  };
  return { field, ...field, app, runtime, release, trip, stop: trip.stops[0]!, step, enqueue, shown };
}

/** Closes the trip's first stop as its form does: with a photo, and five seconds to take it back. */
export async function closeStop({ app, phone, clock, runtime, trip, stop }: Day): Promise<QueuedPhoto> {
  const clientId = runtime.newId();
  const stored = await createPhotoFiles(app.device).storePhoto(
    phone.files.capture(new Uint8Array(9)),
    clientId,
  );
  const ids = { tripId: trip.id, stopId: stop.id };
  const place = { lat: 24.7, lng: 46.7, accuracyM: 12, capturedAt: "2026-03-02T05:00:00Z" };
  const photo: QueuedPhoto = { clientId, ...stored, ...ids, stage: "failure", ...place };
  const closing = { type: "stop.failed" as const, ...ids, reason: "site_closed" as const, note: "مغلق" };
  const now = clock.now();
  const events = closeStopEvents({
    trip,
    stop,
    closing,
    fix: null,
    now,
    holdMs: UNDO_MS,
    newId: runtime.newId,
  });
  await runtime.enqueue({ photos: [{ photo, holdUntil: now + UNDO_MS }], events });
  return photo;
}

/** Leaves nothing to load and returns the departure that the server must confirm. */
export async function loadTruck(day: Day): Promise<TripEventInput> {
  const { enqueue, clock, trip, step, shown } = day;
  await enqueue(
    ...trip.stops.map(({ id: stopId }) => ({
      type: "stop.load_waived" as const,
      tripId: trip.id,
      stopId,
      reason: "other" as const,
    })),
  );
  await clock.settle();
  return step({ type: "trip.started", tripId: trip.id, loadingCheck: shown()!.loadingCheck });
}

export const isFor = (path: string) => (request: Request) => new URL(request.url).pathname === path;
export const toTrips = isFor("/v1/me/trips");
export const toEvents = isFor("/v1/me/trip-events");
export const isUpload = ({ method }: Request) => method === "PUT";
