import { type safety as en } from "../en/safety";

export const safety: Record<keyof typeof en, string> = {
  "driver.safety.queue.group": "{kind} ({count}) · {scope} · {result}",
};
