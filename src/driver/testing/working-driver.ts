import { type TripEvent, type TripEventInput, TripEventSchema } from "@tarvo/domain/delivery/events";
import { type TripDetail, type TripStop } from "@tarvo/domain/delivery/trips";
import { type Person } from "../../../standin/people";
import { pendingEvents, viewTrips } from "../days";
import { type StopDraft } from "../drafts";
import { failureBody } from "../failure";
import { deliveryBody, emptyDeliverForm } from "../handover";
import { createPhotoFiles } from "../photo-files";
import { type QueuedPhoto, type Shot } from "../photos";
import { type EnqueueRequest } from "../queue";
import { type DriverRuntime } from "../runtime";
import { closeStopEvents, departEvents, makeEvent } from "../steps";
import { activeTrip, isOpenStop, isOpenTrip, nextStop } from "../trips";
import { canFinish, heldStops, UNDO_MS } from "../undo";
import { type App, type Field } from "./field";

/** What a driver did in one go, and what the phone said about it. */
export interface Deed {
  driver: Person;
  events: TripEvent[];
  photos: QueuedPhoto[];
  /** "unknown": the app ended, or lost the network, before it said anything. */
  told: "saved" | "not saved" | "taken back" | "unknown";
}

/** A driver who does what the phone shows as next, and remembers everything. */
export function createWorkingDriver(field: Pick<Field, "phone">, driver: Person, random: () => number) {
  const deeds: Deed[] = [];
  const refused = new Set<string>();
  const givenUp = new Set<string>();
  const chance = (share: number) => random() < share;

  async function record(
    told: Deed["told"],
    deed: Omit<Deed, "driver" | "told">,
    save: () => Promise<unknown>,
  ) {
    const entry: Deed = { driver, told: "unknown", ...deed };
    deeds.push(entry);
    try {
      await save();
      entry.told = told;
      return true;
    } catch {
      entry.told = "not saved";
      return false;
    }
  }

  return {
    driver,
    deeds,
    /** Client ids of the steps and photos that the driver found refused, and of those discarded then. */
    refused,
    givenUp,

    async work(app: Pick<App, "device">, runtime: DriverRuntime): Promise<void> {
      const { clock } = app.device;
      const { newId } = runtime;
      const { today, days, pending, ready, storageOk } = runtime.getSnapshot();
      const steps = pendingEvents(pending);
      const trip = activeTrip((viewTrips(days[today], steps) ?? []).filter(isOpenTrip));
      if (!trip || !ready || !storageOk) return;
      const fix = chance(0.7) ? { lat: 24.7, lng: 46.7, accuracyM: 12 } : null;
      const event = (body: Parameters<typeof makeEvent>[0]) => makeEvent(body, fix, clock.now(), newId);

      const save = ({ photos = [], events }: EnqueueRequest) =>
        record(
          "saved",
          {
            events: events.map(({ body }) => TripEventSchema.parse(body)),
            photos: photos.map(({ photo }) => photo),
          },
          () => runtime.enqueue({ photos, events }),
        );
      const tap = (...events: TripEventInput[]) =>
        save({ events: events.map((body) => ({ body, holdUntil: null })) });

      async function shoot(): Promise<Shot | null> {
        const clientId = newId();
        const camera = field.phone.files.capture(new TextEncoder().encode(`photo ${clientId}`));
        const files = createPhotoFiles(app.device);
        const stored = await files.storePhoto(camera, clientId).catch(() => null);
        return stored && { clientId, ...stored, capturedAt: new Date(clock.now()).toISOString() };
      }
      const queued = (stop: TripStop, stage: QueuedPhoto["stage"], shot: Shot): QueuedPhoto => ({
        ...shot,
        tripId: trip.id,
        stopId: stop.id,
        stage,
        lat: fix?.lat ?? null,
        lng: fix?.lng ?? null,
        accuracyM: fix?.accuracyM ?? null,
      });

      async function load(stop: TripStop): Promise<void> {
        const ids = { tripId: trip!.id, stopId: stop.id };
        const shot = chance(0.7) ? await shoot() : null;
        if (!shot) return void (await tap(event({ type: "stop.load_waived", ...ids, reason: "other" })));
        const body = event({ type: "stop.loaded", ...ids, photoClientIds: [shot.clientId] });
        await save({
          photos: [{ photo: queued(stop, "loading", shot), holdUntil: null }],
          events: [{ body, holdUntil: null }],
        });
      }

      async function depart(gated: TripDetail): Promise<void> {
        const { loadingGate, loadingCheck, id: tripId } = gated;
        if (loadingGate !== "ready") return;
        const departure = event({ type: "trip.started", tripId, odometer: 1200, loadingCheck });
        const deed: Omit<Deed, "driver" | "told"> = {
          events: [TripEventSchema.parse(departure)],
          photos: [],
        };
        await record("saved", deed, async () => {
          if (!(await runtime.confirmDeparture(departure))) throw new Error("Not confirmed");
        });
        // The server may have taken it all the same: only a confirmation says something.
        const last = deeds.at(-1)!;
        if (last.told === "not saved") last.told = "unknown";
      }

      async function close(stop: TripStop): Promise<void> {
        const kind = chance(0.8) ? "deliver" : "fail";
        const draft = await runtime.drafts.read(stop.id, kind).catch(() => null);
        const shots = [...(draft?.shots ?? [])];
        if (shots.length === 0 && chance(0.6)) shots.push(...[await shoot()].filter((shot) => shot !== null));
        const photoClientIds = shots.map(({ clientId }) => clientId);
        const strokes = [[...Array(20).keys()].map((step): [number, number] => [step, step * 2])];
        const form = {
          ...emptyDeliverForm(stop),
          who: "other-person",
          otherName: "أبو سعد",
          noPhoto: shots.length > 0 ? ("" as const) : ("other" as const),
        };
        const failure = { reason: "customer_absent" as const, note: "" };
        const common = {
          tripId: trip!.id,
          stopId: stop.id,
          updatedAt: new Date(clock.now()).toISOString(),
          shots,
        };
        const open: StopDraft =
          kind === "deliver"
            ? { kind, ...common, form, strokes }
            : { kind, ...common, form: failure, strokes: null };
        await runtime.drafts.write(open).catch(() => undefined);

        const closing =
          kind === "deliver"
            ? deliveryBody({ trip: trip!, stop, form, photoClientIds, strokes })
            : failureBody({ trip: trip!, stop, form: failure });
        const now = clock.now();
        const events = closeStopEvents({
          trip: trip!,
          stop,
          closing: closing!,
          fix,
          now,
          holdMs: UNDO_MS,
          newId,
        });
        const stage = kind === "deliver" ? "delivery" : "failure";
        const photos = shots.map((shot) => ({ photo: queued(stop, stage, shot), holdUntil: now + UNDO_MS }));
        if (await save({ photos, events })) await runtime.drafts.clear(stop.id).catch(() => undefined);
      }

      const unloaded = trip.stops.find((stop) => isOpenStop(stop) && !stop.loadedAt);
      if (trip.status === "planned" && unloaded && (trip.loadingGate || chance(0.5))) return load(unloaded);
      if (trip.status === "planned" && trip.loadingGate) return depart(trip);
      const stop = nextStop(trip);
      if (stop?.status === "pending" && chance(0.5)) {
        return void (await tap(...departEvents({ trip, stop, fix, now: clock.now(), newId })));
      }
      if (stop && stop.status !== "arrived" && chance(0.5)) {
        return void (await tap(event({ type: "stop.arrived", tripId: trip.id, stopId: stop.id })));
      }
      if (stop) return close(stop);
      if (canFinish(trip, heldStops(pending, clock.now()))) {
        await tap(event({ type: "trip.completed", tripId: trip.id, odometer: null }));
      }
    },

    /** Takes back a closing that the phone still offers to take back. */
    async undo(app: Pick<App, "device">, runtime: DriverRuntime): Promise<void> {
      const [held] = heldStops(runtime.getSnapshot().pending, app.device.clock.now());
      const closes = ({ type, ...event }: TripEvent) =>
        (type === "stop.delivered" || type === "stop.failed") &&
        "stopId" in event &&
        event.stopId === held?.stopId;
      const deed = deeds.findLast(({ events }) => events.some(closes));
      if (!held || !deed) return;
      const before = deed.told;
      deed.told = "unknown";
      deed.told = (await runtime.undo(held.stopId)) ? "taken back" : before;
    },

    /** Looks after what the server has refused. */
    async settleRefused(runtime: DriverRuntime, retries = 0.5): Promise<void> {
      for (const op of runtime.getSnapshot().rejected) {
        const { clientId } = op.kind === "event" ? op.event : op.photo;
        refused.add(clientId);
        if (chance(retries)) await runtime.retry(op.id);
        else {
          givenUp.add(clientId);
          await runtime.discard(op.id);
        }
      }
    },
  };
}
