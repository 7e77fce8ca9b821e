import { useIsFocused } from "expo-router";
import { useCallback, useEffect, useState } from "react";
import { fallBackTo, ignore } from "../../../async/ignore";
import { tracking } from "../../../core";
import { phone } from "../../../device/phone";
import { type DutyStatus } from "../../../tracking/base/operations";
import { type PolledRead } from "../../../ui/polling";
import { usePolling } from "../../../ui/use-polling";

const READ_MS = 5_000;

/** Follows a driver's shift while its screen is looked at. */
export function useDutyStatus(subject: string, tripUnderWay: string | null) {
  const [status, setStatus] = useState<DutyStatus | null>(null);
  const [isUnreadable, setUnreadable] = useState(false);
  const [safetyCount, setSafetyCount] = useState<number | null>(null);

  const read = useCallback<PolledRead<DutyStatus | null>>(
    async (isCurrent) => {
      const next = await tracking.dutyStatus(subject).catch(fallBackTo(null));
      if (!isCurrent()) return null;
      setStatus(next);
      setUnreadable(next === null);
      const count = next?.active && tripUnderWay !== null ? await countSafetyRecords(subject) : null;
      if (isCurrent()) setSafetyCount(count);
      return next;
    },
    [subject, tripUnderWay],
  );
  const refresh = usePolling(read, READ_MS, useIsFocused());
  // What was true before the driver left the app may have changed.
  useEffect(() => phone.appState.onChange(() => setStatus(null)), []);

  return { status, isUnreadable, safetyCount, refresh, setStatus };
}

/** Null when it can't be told. */
async function countSafetyRecords(subject: string): Promise<number | null> {
  try {
    const { waiting, held } = await tracking.safetyQueueCounts(subject);
    return waiting + held;
  } catch (error) {
    ignore(error);
    return null;
  }
}
