import { useState } from "react";
import { type DutySummary } from "../sharing/duty-summary-chip";

/**
 * Whether the driver's shift isn't tracked, and whether that is news: it is for a shift that turns out untracked, as
 * after a departure, but not for one that was tracked until now.
 */
export function useUntrackedShift(duty: DutySummary) {
  // The last state of the shift that was known, which counts while the state is read again, as after each photo.
  const [lastKnown, setLastKnown] = useState({ duty, wasTracked: false });
  if (duty !== null && duty !== lastKnown.duty)
    setLastKnown({ duty, wasTracked: lastKnown.duty === "driver.duty.on" });
  const isUntracked = lastKnown.duty === "driver.duty.trackingOff";
  return { isUntracked, isNews: isUntracked && !lastKnown.wasTracked };
}
