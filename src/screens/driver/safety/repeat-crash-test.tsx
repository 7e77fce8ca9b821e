/*
 * Shows a button that lets a driver simulate a crash, as long as tracking watches the given trip.
 * After mounting, a hook asks whether this is a test driver and reads the expiry of his tracking
 * grant, which the component compares with `now`. Pressing the button runs the simulation and
 * turns its outcome into a message.
 */
import { useEffect, useState } from "react";
import { ignore } from "../../../async/ignore";
import { type TranslationKey } from "../../../i18n/en";
import { useBusy } from "../../../ui/busy";
import { useCore } from "../../../ui/core";
import { AdaptedText, Button } from "../../../ui/kit";
import { useT } from "../../../ui/theme/i18n";

interface RepeatCrashTestProps {
  subject: string;
  trip: string;
  /**
   * Comes from the parent; no timer runs here, so an expired grant hides the button at the next
   * render.
   */
  now: number;
}

/** Lets a test driver try out the question after a crash again, while driving safety watches the trip. */
export function RepeatCrashTest({ subject, trip, now }: RepeatCrashTestProps) {
  const t = useT();
  const { tracking } = useCore();
  const watchedUntil = useWatchedUntil(subject, trip);
  const { busy, run } = useBusy();
  const [message, setMessage] = useState<TranslationKey | null>(null);
  // Stays below the hooks, which must run in each render. The initial 0 hides the button until a
  // grant is found.
  if (now >= watchedUntil) return null;

  const test = async () => {
    try {
      setMessage((await tracking.simulateSafety(subject, trip)) ? null : "driver.safety.waitFix");
    } catch (error) {
      ignore(error);
      setMessage("driver.tracking.unavailable");
    }
  };
  return (
    <>
      <Button
        title={t("driver.safety.test")}
        variant="secondary"
        disabled={busy}
        onPress={() => void run(test)}
      />
      {message && <AdaptedText tone="danger">{t(message)}</AdaptedText>}
    </>
  );
}

/** Until when driving safety watches the trip of a test driver; 0 for everybody else. */
function useWatchedUntil(subject: string, trip: string): number {
  const { tracking } = useCore();
  const [until, setUntil] = useState(0);
  useEffect(() => {
    // Drops an answer that arrives after the trip changed or the component went away.
    let current = true;
    const find = async () => {
      if (!(await tracking.isTestDriver(subject))) return;
      const grant = await tracking.reconcileTripTracking(subject);
      const isWatched = grant?.subject === subject && grant.tripId === trip && grant.safetyVersion === 1;
      if (current && isWatched) setUntil(grant.expiresAt);
    };
    find().catch(ignore);
    return () => {
      current = false;
    };
  }, [tracking, subject, trip]);
  return until;
}
