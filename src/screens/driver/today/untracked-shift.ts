import { useState } from "react";
import { type DutySummary } from "../sharing/duty-summary-chip";

/**
 * Whether the driver's shift isn't tracked, and whether that is news: it is for a shift that turns out untracked, as
 * after a departure, but not for one that was tracked until now.
 */
export function useUntrackedShift(duty: DutySummary) {
  // The last state of the shift that was known, which counts while the state is read again, as after each photo.
  const [told, setTold] = useState({ duty, wasTracked: false });
  if (duty !== null && duty !== told.duty) setTold({ duty, wasTracked: told.duty === "driver.duty.on" });
  const isUntracked = told.duty === "driver.duty.trackingOff";
  return { isUntracked, isNews: isUntracked && !told.wasTracked };
}
