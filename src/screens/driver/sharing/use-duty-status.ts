import { useIsFocused } from "expo-router";
import { useCallback, useEffect, useState } from "react";
import { fallBackTo, ignore } from "../../../async/ignore";
import { type DutyStatus, type TrackingOperations } from "../../../tracking";
import { useCore } from "../../../ui/core";
import { type PolledRead } from "../../../ui/polling";
import { usePolling } from "../../../ui/use-polling";

const READ_MS = 5_000;
/** How long a departure takes to start the shift; after that the status is read once more. */
const STARTED_MS = 2_000;

/** Follows the state of a driver's shift while its screen is in front. */
export function useDutyStatus(subject: string, tripUnderWay: string | null) {
  const { phone, tracking } = useCore();
  const [status, setStatus] = useState<DutyStatus | null>(null);
  const [isUnreadable, setUnreadable] = useState(false);
  const [safetyCount, setSafetyCount] = useState<number | null>(null);

  const read = useCallback<PolledRead<DutyStatus | null>>(
    async (isCurrent) => {
      const next = await tracking.dutyStatus(subject).catch(fallBackTo(null));
      if (!isCurrent()) return null;
      setStatus(next);
      setUnreadable(next === null);
      const count =
        next?.active && tripUnderWay !== null ? await countSafetyRecords(tracking, subject) : null;
      if (isCurrent()) setSafetyCount(count);
      return next;
    },
    [tracking, subject, tripUnderWay],
  );
  const isFocused = useIsFocused();
  const refresh = usePolling(read, READ_MS, isFocused);
  useEffect(() => {
    if (isFocused && tripUnderWay !== null) return phone.clock.after(STARTED_MS, () => void refresh());
  }, [phone.clock, isFocused, tripUnderWay, refresh]);
  // Forgets the status when the driver leaves the app or returns, since it may have changed meanwhile.
  useEffect(() => phone.appState.onChange(() => setStatus(null)), [phone.appState]);

  return { status, isUnreadable, safetyCount, refresh, setStatus };
}

/** How many safety records have not reached the server; null when the number is unknown. */
async function countSafetyRecords(tracking: TrackingOperations, subject: string): Promise<number | null> {
  try {
    const { waiting, held } = await tracking.safetyQueueCounts(subject);
    return waiting + held;
  } catch (error) {
    ignore(error);
    return null;
  }
}
