/*
 * Turns the driver's actions into events and hands them to the runtime, one at a time through
 * `record`. A photo passes from the camera to a `Recipient`, whose `keep` finds the position and
 * queues photo and event together. Waivers and reported differences are queued without a position.
 * A departure is queued too, unless the trip is behind a gate, where the server must confirm it at
 * once. Failures don't reach the caller: they end up in `message`, which the next step clears.
 */
import { type TripDetail, type TripStop } from "@tarvo/domain/delivery/trips";
import { type LoadWaiverReason } from "@tarvo/domain/delivery/vocabulary";
import { useNavigation } from "expo-router";
import { useEffect, useEffectEvent, useState } from "react";
import { ignore } from "../../../async/ignore";
import { isDiskFull } from "../../../device/disk-full";
import { queuedPhotos } from "../../../driver/closing";
import { loadList } from "../../../driver/load-list";
import { type Shot } from "../../../driver/photos";
import { type DriverRuntime } from "../../../driver/runtime";
import { makeEvent, type StepBody, type StepPosition } from "../../../driver/steps";
import { type Capture, type Recipient } from "../../../driver/take-photo";
import { useBusy } from "../../../ui/busy";
import { useCore } from "../../../ui/core";
import { CAPTURE_PROBLEMS, useCamera } from "../camera/use-camera";
import { type Problem } from "../driver-notices";
import { useLocate } from "../location/use-locate";
import { goHome } from "../navigation";
import { departureBody, isBehindGate } from "./departure";

const PHOTO_LOCATE_MS = 5_000;
const DEPARTURE_LOCATE_MS = 3_000;
const SKIP_AFTER_MS = 3_000;

/** A difference between the truck and its loading sheet. */
export interface LoadDifference {
  kind: "missing" | "extra";
  item: string;
}

/**
 * The name under which a stop's photo is filed with the photographer. Taking a photo and looking
 * for a left one must use the same name, or the left photo would not be found.
 */
const photoForm = ({ id }: TripStop) => `${id} load`;

/** Everything that the driver records before a trip leaves, one step at a time. */
export function useLoadSteps(runtime: DriverRuntime, trip: TripDetail) {
  const { phone, driver, session } = useCore();
  const { photographer } = driver;
  const navigation = useNavigation();
  const camera = useCamera(runtime);
  const gps = useLocate();
  const { busy, run } = useBusy();
  const [message, setMessage] = useState<Problem | null>(null);
  // Changes only after a photo or waiver has been saved, so a failed step doesn't move the driver
  // on to the next goods.
  const [lastStopId, setLastStopId] = useState<string | null>(null);

  // The clock is read when this is called. For photos and departures that is after the wait for a
  // position, so the event's time belongs to the end of that wait.
  const stepOf = (body: StepBody, fix: StepPosition | null = null) =>
    makeEvent(body, fix, phone.clock.now(), runtime.newId);
  const store = (body: StepBody) => runtime.enqueue({ events: [{ body: stepOf(body), holdUntil: null }] });

  /** Does the work that saves a step. Returns whether it succeeded; if not, the driver is told. */
  async function save(work: () => Promise<void>): Promise<boolean> {
    try {
      await work();
      return true;
    } catch (error) {
      ignore(error);
      setMessage("driver.saveFailed");
      return false;
    }
  }

  // The photo and its event go into one call and name the same stop, and the event refers to the
  // photo by `clientId`. Queuing them apart could leave one without the other.
  async function storeLoaded(stop: TripStop, shot: Shot): Promise<void> {
    const fix = await gps.locate(PHOTO_LOCATE_MS, SKIP_AFTER_MS);
    // Without a fix all three values are null, and the photo is stored all the same.
    const { lat = null, lng = null, accuracyM = null } = fix ?? {};
    const place = { tripId: trip.id, stopId: stop.id };
    const photoClientIds = [shot.clientId];
    await runtime.enqueue({
      photos: queuedPhotos([shot], { ...place, stage: "loading", lat, lng, accuracyM }, null),
      events: [{ body: stepOf({ type: "stop.loaded", ...place, photoClientIds }, fix), holdUntil: null }],
    });
  }

  const recipient = (stop: TripStop): Recipient => ({
    form: photoForm(stop),
    // `save` catches a failure to store, so this doesn't reject for it; the driver reads the
    // message and the last stop stays as it was.
    keep: async (shot) => {
      if (await save(() => storeLoaded(stop, shot))) setLastStopId(stop.id);
    },
  });

  function tellProblem(capture: Capture): void {
    if (capture.kind !== "shot") setMessage(CAPTURE_PROBLEMS[capture.kind]);
  }

  // Behind a gate the result is the server's answer. Otherwise the departure counts as accepted
  // once it's in the queue, even with no connection.
  async function depart(odometer: string): Promise<void> {
    const fix = await gps.locate(DEPARTURE_LOCATE_MS, SKIP_AFTER_MS);
    const departure = stepOf(departureBody(trip, odometer), fix);
    const isAccepted = isBehindGate(trip)
      ? await runtime.confirmDeparture(departure)
      : await runtime.enqueue({ events: [{ body: departure, holdUntil: null }] }).then(() => true);
    // Makes a refusal take the same path as a failed request, so that `go` needs just one place to
    // choose the advice.
    if (!isAccepted) throw new Error("The departure was not confirmed");
  }

  /** Records one step at a time. The message of the step before disappears. */
  const record = <Result>(step: () => Promise<Result>) =>
    run(() => {
      // Cleared before the step starts, so a message seen afterwards belongs to this step.
      setMessage(null);
      return step();
    });

  /** Keeps a photo that was taken while Android ended the app to make room for the camera. */
  const keepLeftPhoto = useEffectEvent(async () => {
    // Stops that are loaded already need no photo. The search ends at the first picture found, so
    // one opening of the page keeps one at most.
    for (const stop of loadList(trip).filter(({ loadedAt }) => !loadedAt)) {
      const left = await photographer.leftPicture(photoForm(stop));
      // Goes through `record` and the same recipient as a new photo, so the page is busy meanwhile
      // and the result is the same event.
      if (left) return record(async () => tellProblem(await photographer.keep(left, recipient(stop))));
    }
  });
  // Runs once for each opening of the page. As an effect event, `keepLeftPhoto` needs no place in
  // the dependency list.
  useEffect(() => void keepLeftPhoto(), []);

  return {
    busy,
    message,
    gps,
    takingPhoto: camera.busy,
    lastStopId,

    photograph: (stop: TripStop) => record(async () => tellProblem(await camera.shoot(recipient(stop)))),
    waive: (stop: TripStop, reason: LoadWaiverReason) =>
      record(async () => {
        // `as const` keeps `type` a literal, which the union of step bodies needs to recognise
        // this one.
        const body = { type: "stop.load_waived", tripId: trip.id, stopId: stop.id, reason } as const;
        if (await save(() => store(body))) setLastStopId(stop.id);
      }),
    /** Returns true if the report was saved. */
    report: ({ kind, item }: LoadDifference) =>
      record(() => save(() => store({ type: "trip.load_issue", tripId: trip.id, kind, item: item.trim() }))),
    go: (odometer: string) =>
      record(async () => {
        // A full disk adds a second line to the advice: without a gate the message becomes
        // retryDeparture and saveFailed together, while any other error gives just the first. In
        // either case the driver stays on the page.
        try {
          await depart(odometer);
        } catch (error) {
          // Only a departure that the server must confirm needs the session.
          const isSignInDue = isBehindGate(trip) && session.getState().signInEnded;
          const advice = isSignInDue ? "driver.signedOut" : "driver.load.retryDeparture";
          setMessage(isDiskFull(error) ? [advice, "driver.saveFailed"] : advice);
          return;
        }
        // Leads home only if the driver is still here, since the departure may take minutes.
        if (navigation.isFocused()) goHome();
      }),
  };
}

export type LoadSteps = ReturnType<typeof useLoadSteps>;
