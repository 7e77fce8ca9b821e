import { useIsFocused } from "expo-router";
import { useCallback, useState } from "react";
import { tracking } from "../../tracking";
import { type PolledRead } from "../../ui/polling";
import { usePolling } from "../../ui/use-polling";

const PERIOD_MS = 5_000;

/** How many of the driver's safety records have not reached the server; null while that isn't known. */
export function usePendingSafety(subject: string, enabled = true): number | null {
  const [count, setCount] = useState<number | null>(null);
  const read = useCallback<PolledRead<void>>(
    async (isCurrent) => {
      const counts = await tracking.safetyQueueCounts(subject).catch(() => null);
      if (isCurrent()) setCount(counts && counts.waiting + counts.held);
    },
    [subject],
  );
  usePolling(read, PERIOD_MS, useIsFocused() && enabled);
  return count;
}

export type TripSafety = Awaited<ReturnType<typeof tracking.tripSafetySummary>>;

/** How the trip was driven, as far as the phone could measure it. */
export function useTripSafety(subject: string, tripId: string, enabled: boolean): TripSafety {
  const [summary, setSummary] = useState<TripSafety>(null);
  const read = useCallback<PolledRead<void>>(
    async (isCurrent) => {
      const found = await tracking.tripSafetySummary(subject, tripId);
      if (isCurrent()) setSummary(found);
    },
    [subject, tripId],
  );
  usePolling(read, PERIOD_MS, useIsFocused() && enabled);
  return summary;
}
