import { waiting } from "../../../driver/days";
import { type DriverSnapshot } from "../../../driver/types";
import { clockTime } from "../../../i18n/saudi-time";
import { type Translate } from "../../../i18n/translate";

export interface SyncLine {
  key: string;
  tone: "danger" | "warning" | "info";
  label: string;
  /** The heading and text of the sheet that explains the line. */
  title?: string;
  body?: string;
  action?: "signIn" | "open" | "retry" | "close";
}

/** Why the trips on show may be old and what waits to be sent, the most urgent first. */
export function syncLines(
  snapshot: DriverSnapshot,
  shown: {
    /** Whether nothing can be loaded or sent before the next sign-in. */
    signInEnded: boolean;
    /** When the trips on show were loaded; epoch ms. */
    savedAt: number | null;
    showWaiting: boolean;
    /** Whether a line may lead to the screen that lists what was refused. */
    canOpen: boolean;
  },
  t: Translate,
): SyncLine[] {
  // In an ended session all loading and sending fails for that one reason, which has a line of its own.
  const state = shown.signInEnded ? { ...snapshot, loadError: null, syncFailed: false } : snapshot;
  const { steps, photos } = waiting(state.pending);
  const refused = state.rejected.length;
  const lines: (SyncLine | false | null)[] = [
    !state.storageOk && {
      key: "storage",
      tone: "danger",
      label: t("driver.storageError"),
      title: t("driver.sheet.storage.title"),
      body: t("driver.sheet.storage.body"),
    },
    state.damaged && {
      key: "damage",
      tone: "danger",
      label: t("driver.damage"),
      title: t("driver.sheet.damage.title"),
      body: t("driver.sheet.damage.body"),
      action: "close",
    },
    shown.signInEnded && {
      key: "auth",
      tone: "danger",
      label: t("driver.signedOut"),
      title: t("driver.sheet.signedOut.title"),
      body: t("driver.sheet.signedOut.body"),
      ...(state.online && { action: "signIn" }),
    },
    refused > 0 &&
      shown.canOpen && {
        key: "rejected",
        tone: "danger",
        label: t("driver.sync.rejectedCount", { count: refused }),
        action: "open",
      },
    state.clockWrong && { key: "clock", tone: "danger", label: t("driver.clockWrong") },
    loadLine(state, shown.savedAt, t),
    shown.showWaiting &&
      steps + photos > 0 && {
        key: "waiting",
        tone: "info",
        label: t("driver.sync.waiting", { steps, photos }),
        action: "open",
      },
    steps + photos > 0 &&
      state.syncFailed &&
      state.online && {
        key: "retrying",
        tone: "warning",
        label: t("driver.sync.retrying"),
        title: t("driver.sheet.sending.title"),
        body: t("driver.sheet.sending.body"),
        // No link if loading the trips has failed, too: loading them again also sends what waits.
        ...(state.loadError === null && { action: "retry" }),
      },
    state.others > 0 && {
      key: "others",
      tone: "info",
      label: t("driver.sync.others", { count: state.others }),
      title: t("driver.sheet.otherDriver.title"),
      body: t("driver.sheet.otherDriver.body"),
    },
  ];
  return lines.filter((line) => line !== false && line !== null);
}

function loadLine(state: DriverSnapshot, savedAt: number | null, t: Translate): SyncLine | null {
  if (!state.online || state.loadError === "offline") {
    return { key: "offline", tone: "warning", ...offlineText(state, savedAt, t) };
  }
  if (state.loadError === "waking") return { key: "waking", tone: "info", label: t("driver.waking") };
  if (state.loadError === null) return null;
  const hasCopy = savedAt !== null || Object.keys(state.days).length > 0;
  const label = t(hasCopy ? "driver.loadError" : "driver.noCache.title");
  return { key: "error", tone: "danger", label, action: "retry" };
}

function offlineText(
  { storageOk, online }: DriverSnapshot,
  savedAt: number | null,
  t: Translate,
): Omit<SyncLine, "key" | "tone"> {
  const retry = online ? ({ action: "retry" } as const) : {};
  if (!storageOk) return { label: t("driver.offline.short"), ...retry };
  const time = savedAt === null ? "" : clockTime(savedAt);
  const body = t("driver.sheet.offline.body");
  return {
    label: time ? t("driver.offlineSaved", { time }) : t("driver.offline"),
    title: t("driver.sheet.offline.title"),
    body: time ? `${body}\n${t("driver.sheet.offline.savedAt", { time })}` : body,
    ...retry,
  };
}
