/*
 * Tells whether this driver shares the position of one trip, and lets him change that. A poll
 * every 30 seconds reconciles the tracking state, from which the grant and the state of the
 * location services are derived. The toggle uses both to choose its action, then reads the status
 * again, so that the next press decides on the new state. The consent to driving safety is kept
 * here until a start succeeds.
 */
import { useCallback, useEffect, useState } from "react";
import { fallBackTo, ignore } from "../../../async/ignore";
import { isOpenTrip } from "../../../driver/trips";
import { type TranslationKey } from "../../../i18n/en";
import { type TrackedTrip, type TrackingStatus, type TripTrackingResult } from "../../../tracking";
import { useBusy } from "../../../ui/busy";
import { useCore } from "../../../ui/core";
import { type PolledRead } from "../../../ui/polling";
import { useT } from "../../../ui/theme/i18n";
import { usePolling } from "../../../ui/use-polling";

const READ_MS = 30_000;

/**
 * A result without an entry, such as "started", clears the message.
 */
const REFUSALS: Partial<Record<TripTrackingResult, TranslationKey>> = {
  denied: "driver.tracking.denied",
  unverified: "driver.safety.verifyFailed",
  unavailable: "driver.tracking.unavailable",
};

/** Whether the position of a trip is shared, with the functions that change it. */
export function useTripSharing(subject: string, trip: TrackedTrip) {
  const t = useT();
  const { phone, tracking } = useCore();
  const { busy, run } = useBusy();
  const [message, setMessage] = useState<TranslationKey | null>(null);
  const [withSafety, setWithSafety] = useState(false);
  const { status, refresh } = useTrackingStatus(subject, trip.id, !isOpenTrip(trip));

  // Compared with false on purpose: while the status is null, the services aren't reported as off.
  const servicesOff = status?.servicesEnabled === false;
  // Worked out at each render, so an expired grant is gone at the next render, even before a new
  // read.
  const grant = status?.servicesEnabled ? ownGrant(status, subject, trip.id, phone.clock.now()) : null;

  const start = async (officeWall: boolean) => {
    const result = await tracking.startTripTracking({
      subject,
      trip,
      officeWall,
      safetyConsent: withSafety,
      notificationTitle: t("driver.tracking.notificationTitle"),
      notificationBody: t(withSafety ? "driver.safety.notification" : "driver.tracking.notificationBody"),
    });
    // A successful start uses up the consent, so a later one needs it anew. After a refusal it
    // stays for the next attempt.
    if (result === "started") setWithSafety(false);
    setMessage(REFUSALS[result] ?? null);
  };

  /**
   * Turns the phone's location on if it is off, because nothing can be shared without it. Otherwise stops the sharing
   * of the trip, or starts it.
   */
  const toggle = (officeWall = false) =>
    run(async () => {
      setMessage(null);
      try {
        if (servicesOff) await tracking.enableTrackingServices();
        else if (grant) await tracking.stopTripTracking(subject, trip.id);
        else await start(officeWall);
      } catch (error) {
        ignore(error);
        setMessage("driver.tracking.unavailable");
      }
      // Runs after a failure too, since the state may have changed before the error came.
      await refresh();
    });

  const testCrash = () =>
    run(async () => {
      try {
        // The message changes only when the answer is in, so an older one stays visible until
        // then.
        setMessage((await tracking.simulateSafety(subject, trip.id)) ? null : "driver.safety.waitFix");
      } catch (error) {
        ignore(error);
        setMessage("driver.tracking.unavailable");
      }
    });

  return { busy, message, servicesOff, grant, withSafety, setWithSafety, toggle, testCrash };
}

export type TripSharing = ReturnType<typeof useTripSharing>;

/**
 * The status may hold a grant for another trip or driver, which doesn't count here. A grant with
 * expiresAt 1000 counts at 999, but no longer at 1000.
 */
function ownGrant({ grant }: TrackingStatus, subject: string, tripId: string, now: number) {
  const isOwn = grant?.subject === subject && grant.tripId === tripId;
  return isOwn && grant.expiresAt > now ? grant : null;
}

/** Follows what is shared; null while that is unknown. Stops the sharing of a trip that is over. */
function useTrackingStatus(subject: string, tripId: string, isOver: boolean) {
  const { phone, tracking } = useCore();
  const [status, setStatus] = useState<TrackingStatus | null>(null);
  const read = useCallback<PolledRead<void>>(
    async (isCurrent) => {
      // Comes before the read, so that the status reflects the stop. A failure is ignored, because
      // each later poll tries again while the trip is over.
      if (isOver) await tracking.stopTripTracking(subject, tripId).catch(ignore);
      const next = await tracking.reconcileTrackingState(subject).catch(fallBackTo(null));
      if (isCurrent()) setStatus(next);
    },
    [tracking, subject, tripId, isOver],
  );
  const refresh = usePolling(read, READ_MS);
  // Clears the status only when the app becomes active again, since it may be out of date by then.
  useEffect(() => phone.appState.onChange((active) => active && setStatus(null)), [phone.appState]);
  return { status, refresh };
}
