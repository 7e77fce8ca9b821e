import { useIsFocused } from "expo-router";
import { useCallback, useState } from "react";
import { fallBackTo } from "../../async/ignore";
import { type SafetyQueueCounts, type Tracking } from "../../tracking";
import { useCore } from "../../ui/core";
import { type PolledRead } from "../../ui/polling";
import { usePolling } from "../../ui/use-polling";

const PERIOD_MS = 5_000;

/** Counts the driver's safety records that have not reached the server; null while the numbers are unknown. */
export function useSafetyCounts(subject: string, enabled = true): SafetyQueueCounts | null {
  const { tracking } = useCore();
  const [counts, setCounts] = useState<SafetyQueueCounts | null>(null);
  const read = useCallback<PolledRead<void>>(
    async (isCurrent) => {
      const next = await tracking.safetyQueueCounts(subject).catch(fallBackTo(null));
      if (isCurrent()) setCounts(next);
    },
    [tracking, subject],
  );
  usePolling(read, PERIOD_MS, useIsFocused() && enabled);
  return counts;
}

export function usePendingSafety(subject: string, enabled = true): number | null {
  const counts = useSafetyCounts(subject, enabled);
  return counts && counts.waiting + counts.held;
}

export type TripSafety = Awaited<ReturnType<Tracking["tripSafetySummary"]>>;

/** How the trip was driven, as far as the phone could measure it. */
export function useTripSafety(subject: string, tripId: string, enabled: boolean): TripSafety {
  const { tracking } = useCore();
  const [summary, setSummary] = useState<TripSafety>(null);
  const read = useCallback<PolledRead<void>>(
    async (isCurrent) => {
      const found = await tracking.tripSafetySummary(subject, tripId);
      if (isCurrent()) setSummary(found);
    },
    [tracking, subject, tripId],
  );
  usePolling(read, PERIOD_MS, useIsFocused() && enabled);
  return summary;
}
