import { type DriverSnapshot } from "../../../driver/types";
import { type Translate } from "../../../i18n/translate";
import {
  SAFETY_INVALID_ROW,
  SAFETY_TRIP_UNKNOWN_RESULT,
  SAFETY_WAITING_FOR_CRASH,
} from "../../../tracking/base/safety-queue";

/** Safety records still to be sent; null when that can't be told, "hidden" where the screen shows none. */
export type PendingSafety = number | null | "hidden";

/** With something refused or unreadable, or without the phone's storage, not everything is sent. */
export function canReportSent(state: Pick<DriverSnapshot, "storageOk" | "rejected" | "unreadable">): boolean {
  return state.storageOk && state.rejected.length === 0 && state.unreadable === 0;
}

/** For a screen without waiting steps and photos. Only what is known to be all is called that. */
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

/** When it is tried again; null for an answer, which goes when its crash has gone. */
export function safetyRetryText(
  t: Translate,
  { result, nextRetry }: { result: number | null; nextRetry: number },
  now: number,
): string | null {
  if (result === SAFETY_WAITING_FOR_CRASH) return null;
  const minutes = Math.ceil((nextRetry - now) / 60_000);
  return minutes > 0 ? t("driver.safety.queue.later", { minutes }) : t("driver.safety.queue.ready");
}
