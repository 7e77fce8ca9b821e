import { type safety as en } from "../en/safety";

export const safety: Record<keyof typeof en, string> = {
  "driver.safety.openToAnswer": "افتح ترفو للرد",
  "driver.safety.question": "هل أنت بخير؟",
  "driver.safety.queue.group": "{kind} ({count}) · {scope} · {result}",
};
