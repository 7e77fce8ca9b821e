import { waitsForRefused } from "../../../driver/queue";
import { type DriverOp } from "../../../driver/types";
import { undoable } from "../../../driver/undo";
import { type AppLocale } from "../../../i18n/locales";
import { clockTime, saudiToday } from "../../../i18n/saudi-time";
import { shortDate } from "../../../i18n/short-date";
import { type Translate } from "../../../i18n/translate";
import { rejectionCode } from "../../../services/platform/outcomes";

export function syncRowTitle(t: Translate, op: DriverOp): string {
  return op.kind === "event"
    ? t(`driver.sync.event.${op.event.type}`)
    : t(`driver.sync.photo.${op.photo.stage}`);
}

/** When the driver took the step or the photo; epoch ms. */
const takenAt = (op: DriverOp) => (op.kind === "event" ? Date.parse(op.event.occurredAt) : op.createdAt);

export function syncRowTime(op: DriverOp): string {
  return clockTime(takenAt(op));
}

export function syncRowDate(op: DriverOp, locale: AppLocale): string {
  return shortDate(saudiToday(takenAt(op)), locale);
}

export function syncRowStopId(op: DriverOp): string | null {
  if (op.kind === "photo") return op.photo.stopId;
  return "stopId" in op.event ? op.event.stopId : null;
}

const KNOWN_REFUSALS = [
  "bad_request",
  "forbidden",
  "not_found",
  "conflict",
  "photo_missing",
  "not_applied",
] as const;

export function refusalText(t: Translate, { lastError }: Pick<DriverOp, "lastError">): string {
  const code = rejectionCode(lastError);
  return t(`driver.sync.reason.${KNOWN_REFUSALS.find((known) => known === code) ?? "unknown"}`);
}

/** Why a step or photo has not been sent yet; null if nothing has held it up so far. */
export function pendingNote(
  t: Translate,
  op: DriverOp,
  { rejected, clock }: { rejected: readonly DriverOp[]; clock: number },
): { text: string; tone: "danger" | "muted" } | null {
  if (waitsForRefused(op, rejected)) return { text: t("driver.sync.waitsForRefused"), tone: "danger" };
  if (undoable(op, clock)) return { text: t("driver.sync.held"), tone: "muted" };
  return op.attempts > 0 ? { text: t("driver.sync.tries", { count: op.attempts }), tone: "muted" } : null;
}
