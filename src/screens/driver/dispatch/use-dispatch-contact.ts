/*
 * Follows two things for a driver: the contact for a trip, and whether duty decides whom to call.
 * The first hook derives from the runtime's snapshot whether the trip is in progress and runs a
 * follower just for that time, while the contact is read from the follower as an external store.
 * The second asks the server only when the day's data gives no answer.
 */
import { type DispatchContact } from "@tarvo/domain/delivery/desk";
import { useCallback, useEffect, useMemo, useState, useSyncExternalStore } from "react";
import { findTrip, pendingEvents } from "../../../driver/days";
import { type DriverSnapshot } from "../../../driver/types";
import { useCore } from "../../../ui/core";
import { useDriverRuntime } from "../use-driver";

/** Follows who is the dispatcher on duty for a trip that is under way. */
export function useDispatchContact(subject: string, trip: string | null) {
  const { dispatchContacts } = useCore().driver;
  const runtime = useDriverRuntime(trip === null ? null : subject);
  const isUnderWay = useCallback(
    () => runtime !== null && trip !== null && isTripUnderWay(runtime.getSnapshot(), trip),
    [runtime, trip],
  );
  // The snapshot is a plain boolean, so countdowns and other changes in the runtime don't redraw
  // the caller until the trip starts or ends.
  const underWay = useSyncExternalStore(runtime?.subscribe ?? neverChanges, isUnderWay, isUnderWay);
  const follower = useMemo(
    () => (trip === null ? null : dispatchContacts.follower(subject, trip, isUnderWay)),
    [dispatchContacts, subject, trip, isUnderWay],
  );

  // What `start` returns becomes the effect's cleanup, so it runs when the trip ends, the follower
  // is replaced or the screen goes.
  useEffect(() => (follower && underWay ? follower.start() : undefined), [follower, underWay]);
  const contact = useSyncExternalStore(
    follower?.subscribe ?? neverChanges,
    follower?.contact ?? nobody,
    follower?.contact ?? nobody,
  );
  const resolveForCall = useCallback(async () => (await follower?.resolveForCall()) ?? null, [follower]);
  return { contact, resolveForCall };
}

/**
 * Whether the driver shares his position by duty, and so calls the dispatcher on duty; undefined while that is unknown.
 */
export function useDispatchMode(subject: string, dayFlag: boolean | undefined): boolean | undefined {
  const { scopedApi } = useCore().services;
  // Kept with its subject, so that one driver's answer is not used for the next while the new
  // request runs.
  const [answer, setAnswer] = useState<{ subject: string; required: boolean } | null>(null);
  useEffect(() => {
    if (dayFlag !== undefined) return;
    let current = true;
    scopedApi(subject)
      .dispatchDutyRequired(subject)
      .then(
        (required) => {
          if (current) setAnswer({ subject, required });
        },
        () => undefined,
      );
    return () => {
      current = false;
    };
  }, [scopedApi, subject, dayFlag]);
  // A day flag of false counts as an answer too, because `??` passes over null and undefined only.
  // A failed request leaves the result undefined.
  return dayFlag ?? (answer?.subject === subject ? answer.required : undefined);
}

function isTripUnderWay(state: DriverSnapshot, trip: string): boolean {
  if (!state.ready || state.forbidden) return false;
  return findTrip(state.days, pendingEvents(state.pending), trip)?.trip.status === "in_progress";
}

/**
 * Defined once out here because React subscribes anew whenever it gets a different subscribe
 * function.
 */
const neverChanges = () => () => {};
const nobody = (): DispatchContact | null => null;
