import { type DriverSnapshot } from "../../../driver/types";
import { type Translate } from "../../../i18n/translate";
import { SAFETY_INVALID_ROW, SAFETY_TRIP_UNKNOWN_RESULT, SAFETY_WAITING_FOR_CRASH } from "../../../tracking";

/** How many safety records wait to be sent; null when that is unknown, "hidden" where the screen doesn't show it. */
export type PendingSafety = number | null | "hidden";

/**
 * Whether an empty queue means that all was sent. With refused or unreadable steps, or without the phone's storage, it
 * doesn't.
 */
export function canReportSent(state: Pick<DriverSnapshot, "storageOk" | "rejected" | "unreadable">): boolean {
  return state.storageOk && state.rejected.length === 0 && state.unreadable === 0;
}

/** What a screen says when no step or photo waits: "All sent" only if that is certain. */
export function nothingWaitingText(t: Translate, canReport: boolean, safety: PendingSafety): string {
  return canReport && safety === 0 ? `✓ ${t("driver.sync.allSent")}` : t("driver.sync.noneWaiting");
}

export function pendingSafetyText(t: Translate, safety: PendingSafety): string | null {
  if (safety === null) return t("driver.safety.queueUnknown");
  return typeof safety === "number" && safety > 0 ? t("driver.safety.queueCount", { count: safety }) : null;
}

/** Why a safety record has not arrived. */
export function safetyResultText(t: Translate, result: number | null): string {
  switch (result) {
    case null:
      return t("driver.safety.queue.notRecorded");
    case 0:
      return t("driver.safety.queue.noResponse");
    case SAFETY_INVALID_ROW:
      return t("driver.safety.queue.invalid");
    case SAFETY_WAITING_FOR_CRASH:
      return t("driver.safety.queue.waitingForCrash");
    case SAFETY_TRIP_UNKNOWN_RESULT:
      return t("driver.safety.queue.tripUnknown");
  }
  const isStatus = result >= 400 && result <= 599;
  return isStatus ? t("driver.safety.queue.http", { code: result }) : t("driver.safety.queue.unconfirmed");
}

/**
 * When a safety record is sent again; null for the answer to a crash question, which waits until the crash itself is
 * sent.
 */
export function safetyRetryText(
  t: Translate,
  { result, nextRetry }: { result: number | null; nextRetry: number },
  now: number,
): string | null {
  if (result === SAFETY_WAITING_FOR_CRASH) return null;
  const minutes = Math.ceil((nextRetry - now) / 60_000);
  return minutes > 0 ? t("driver.safety.queue.later", { minutes }) : t("driver.safety.queue.ready");
}
