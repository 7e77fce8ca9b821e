import { useState } from "react";
import { type DutySummary } from "../sharing/duty-summary-chip";

/** Whether the driver must see that his shift isn't tracked, and whether that is news: a departure starts the shift. */
export function useUntrackedShift(duty: DutySummary) {
  // The last state of the shift that was known, which counts while the state is read again, as after each photo.
  const [told, setTold] = useState({ duty, wasTracked: false });
  if (duty !== null && duty !== told.duty) setTold({ duty, wasTracked: told.duty === "driver.duty.on" });
  const isUntracked = told.duty === "driver.duty.trackingOff";
  return { isUntracked, isNews: isUntracked && !told.wasTracked };
}
