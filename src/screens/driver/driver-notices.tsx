import { useIsFocused } from "expo-router";
import { useEffect, useEffectEvent } from "react";
import { StyleSheet, View } from "react-native";
import { type DriverSnapshot } from "../../driver/types";
import { type HeldStop } from "../../driver/undo";
import { type TranslationKey } from "../../i18n/en";
import { secondsLeft } from "../../i18n/saudi-time";
import { useCore } from "../../ui/core";
import {
  AdaptedText,
  layout,
  LinkButton,
  Notice,
  NoticeStack,
  type StackedNotice,
  useCountedModal,
  useFooterRoom,
} from "../../ui/kit";
import { useAuth } from "../../ui/session/auth-context";
import { useT } from "../../ui/theme/i18n";
import { type Locate } from "./location/use-locate";
import { useLocationAccess } from "./location/use-location-access";
import { useAppSettings } from "./stop/open-links";
import { type SyncLine, syncLines } from "./sync/sync-lines";

interface SyncNoticesOptions {
  state: DriverSnapshot;
  /** When the trips on show were loaded; epoch ms. */
  savedAt: number | null;
  showWaiting?: boolean;
  /** Opens the screen that shows what waits to be sent. */
  onOpen?(): void;
  onSignIn(): void;
  onRetry?(): void;
  /** Called when the driver has read that saved work was damaged. */
  onClose?(): void;
}

/** Why the trips on show may be old, and what waits to be sent. */
export function useSyncNotices({
  state,
  savedAt,
  showWaiting = true,
  onOpen,
  onSignIn,
  onRetry,
  onClose,
}: SyncNoticesOptions): StackedNotice[] {
  const t = useT();
  const { signInEnded } = useAuth();
  const links: Record<
    NonNullable<SyncLine["action"]>,
    { title: string; label?: string; press?: () => void }
  > = {
    signIn: { title: t("driver.signIn"), press: onSignIn },
    open: {
      title: t("driver.sync.open"),
      label: `${t("driver.sync.open")}: ${t("driver.sync.title")}`,
      press: onOpen,
    },
    // The title changes while the trips load, since with a weak signal nothing else would soon show that the press
    // counted.
    retry: { title: t(state.refreshing ? "common.loading" : "common.retry"), press: onRetry },
    close: { title: t("common.close"), press: onClose },
  };
  const lines = syncLines(state, { signInEnded, savedAt, showWaiting, canOpen: onOpen !== undefined }, t);
  return lines.map(({ action, ...line }) => {
    const { title, label, press } = (action && links[action]) ?? {};
    if (!title || !press) return line;
    return { ...line, action: <LinkButton title={title} accessibilityLabel={label} onPress={press} /> };
  });
}

interface Explanation {
  title: TranslationKey;
  body: TranslationKey;
  /** Whether the phone's settings can help, so that a link leads there. */
  settings: boolean;
}

const EXPLAINED: Partial<Record<TranslationKey, Explanation>> = {
  "driver.storageError": {
    title: "driver.sheet.storage.title",
    body: "driver.sheet.storage.body",
    settings: false,
  },
  "driver.camera.denied": {
    title: "driver.sheet.camera.title",
    body: "driver.sheet.camera.body",
    settings: true,
  },
  "driver.camera.deniedFail": {
    title: "driver.sheet.camera.title",
    body: "driver.sheet.cameraFail.body",
    settings: true,
  },
};

/** The message of what went wrong, perhaps followed by a message that says what helps. */
export type Problem = TranslationKey | readonly TranslationKey[];

/** Shows what went wrong last on a screen. */
export function ErrorBanner({ message }: { message: Problem }) {
  const openSettings = useAppSettings();
  const t = useT();
  const notices = [message].flat().map((key) => {
    const explained = EXPLAINED[key];
    const sheet = explained && { title: t(explained.title), body: t(explained.body) };
    const action = explained?.settings && (
      <LinkButton title={t("driver.openSettings")} onPress={openSettings} />
    );
    return { key, tone: "danger" as const, label: t(key), ...sheet, action };
  });
  return <NoticeStack notices={notices} />;
}

/** Asks for access to the phone's position, or tells that steps are recorded without it. */
export function LocationNotice({ storageOk = true }: { storageOk?: boolean }) {
  const t = useT();
  const openSettings = useAppSettings();
  const { access, allow } = useLocationAccess();
  if (!storageOk) return null;
  if (access === "blocked") {
    const action = { label: t("driver.openSettings"), onPress: openSettings };
    return <Notice action={action}>{t("driver.location.blocked")}</Notice>;
  }
  if (access !== "ask") return null;
  return (
    <NoticeStack
      notices={[
        {
          key: "location",
          tone: "info",
          label: t("driver.location.why"),
          title: t("driver.sheet.whyLocation.title"),
          body: t("driver.sheet.whyLocation.body"),
          action: <LinkButton title={t("driver.location.allow")} onPress={() => void allow()} />,
        },
      ]}
    />
  );
}

/** Shown while the position for a step is read. */
export function LocatingLine({ gps }: { gps: Pick<Locate, "locating" | "canSkip" | "skip"> }) {
  const t = useT();
  if (!gps.locating) return null;
  return (
    <View style={layout.wrap}>
      <AdaptedText size="sm" tone="muted" style={layout.grow}>
        {t("driver.locating")}
      </AdaptedText>
      {gps.canSkip && <LinkButton title={t("driver.skipLocation")} onPress={gps.skip} />}
    </View>
  );
}

interface UndoBarProps {
  held: HeldStop;
  /** The time now by the runtime's clock; epoch ms. */
  now: number;
  customer: string;
  /** Whether the closing is being taken back. */
  busy?: boolean;
  onUndo(): void;
}

/** Counts down how long the closing of a stop can be taken back. Give it the stop's id as `key`. */
export function UndoBar({ held, now, customer, busy, onUndo }: UndoBarProps) {
  const { accessibility } = useCore().phone;
  const t = useT();
  const label = t(held.kind === "fail" ? "driver.undo.failed" : "driver.undo.delivered", {
    customer,
    seconds: secondsLeft(held.until, now),
  });
  useFooterRoom();
  // Counts as a modal, so that a tap that comes too late doesn't press what takes the bar's place.
  useCountedModal(useIsFocused());
  const announce = useEffectEvent(() => accessibility.announce(label));
  // Read aloud only once for each stop, since the falling seconds would drown everything else.
  useEffect(() => announce(), [held.stopId]);
  return (
    <View style={[layout.wrap, styles.undo]}>
      <AdaptedText size="sm" weight="600" style={[layout.rest, styles.undoLabel]}>
        {withUnbrokenEnd(label)}
      </AdaptedText>
      <LinkButton
        title={t("driver.undo.action")}
        accessibilityLabel={`${t("driver.undo.action")}: ${customer}`}
        busy={busy}
        onPress={onUndo}
      />
    </View>
  );
}

/** Keeps the last dot and what follows it together on one line. */
function withUnbrokenEnd(text: string): string {
  return text.replace(/ · [^·]*$/, (end) => ` ${end.slice(1).replaceAll(" ", "\u00a0")}`);
}

const styles = StyleSheet.create({
  /** With large letters the button wraps above the text, not below, since there are only seconds to press it. */
  undo: { flexWrap: "wrap-reverse", justifyContent: "flex-end", rowGap: 0 },
  undoLabel: { flexBasis: 140 },
});
