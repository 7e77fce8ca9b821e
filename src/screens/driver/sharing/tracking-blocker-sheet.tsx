/*
 * Polls the phone's settings every five seconds during a shift and puts up a sheet of fixes while
 * something in them blocks tracking. useObstacles supplies one reading, which the sheet shows and
 * useFieldErrors records. Closing the sheet only hides it for BLOCKER_SNOOZE_MS; reading goes on,
 * so the sheet comes back with a later reading if a blocker is still there.
 */
import { useIsFocused } from "expo-router";
import { useCallback, useEffect, useRef, useState } from "react";
import { ignore } from "../../../async/ignore";
import { type Core } from "../../../core/create";
import { useCore } from "../../../ui/core";
import { AdaptedText, BottomSheet, Button, Notice } from "../../../ui/kit";
import { type PolledRead } from "../../../ui/polling";
import { useT } from "../../../ui/theme/i18n";
import { usePolling } from "../../../ui/use-polling";
import { readBackgroundSettings } from "./background-settings";
import {
  batterySaverLocation,
  BLOCKER_SNOOZE_MS,
  blockerFieldError,
  blockerScreen,
  type TrackingBlocker,
  trackingBlockers,
} from "./tracking-blockers";

const READ_MS = 5_000;

interface TrackingBlockerSheetProps {
  subject: string;
  /** Whether a shift is being tracked. */
  active: boolean;
  tripActive?: boolean;
}

/** A sheet that opens when the phone's settings are about to stop the tracking of a shift. */
export function TrackingBlockerSheet({ subject, active, tripActive = false }: TrackingBlockerSheetProps) {
  const { clock } = useCore().phone;
  const obstacles = useObstacles(active);
  // Compared with the time of the reading, not with the present: a sheet closed at 1,000,000 ms
  // stays hidden until a reading at 1,600,000 or later. Zero lets the first reading open it.
  const [snoozedUntil, setSnoozedUntil] = useState(0);
  // Only the screen in front opens the sheet, since the same card on a screen underneath would open a second one.
  const focused = useIsFocused();
  const { blockers, readAt } = obstacles;
  useFieldErrors(subject, active, blockers);
  // With no blocker left the sheet is unmounted, which also gives back its hold on the screen. A
  // snooze only hides the sheet and keeps the hold.
  if (!active || blockers.length === 0) return null;
  return (
    <BlockerSheet
      obstacles={obstacles}
      visible={focused && readAt >= snoozedUntil}
      tripActive={tripActive}
      onClose={() => setSnoozedUntil(clock.now() + BLOCKER_SNOOZE_MS)}
    />
  );
}

interface BlockerSheetProps {
  obstacles: Obstacles;
  visible: boolean;
  tripActive: boolean;
  onClose(): void;
}

function BlockerSheet({ obstacles, visible, tripActive, onClose }: BlockerSheetProps) {
  const t = useT();
  const { native } = useCore().tracking;
  const { blockers, saver, charging } = obstacles;
  const { held, toggle } = useScreenHold();
  // A lit screen helps only against a saver that acts once the screen is off. It is offered only
  // during a trip and on a charging phone.
  const canHoldScreen = tripActive && charging && blockers.includes("battery_saver_location");
  const openScreen = (blocker: TrackingBlocker) => {
    native.openPowerSettings(blockerScreen[blocker]).catch(ignore);
  };
  const actions = (
    <>
      {blockers.map((blocker) => (
        <Button
          key={blocker}
          title={t(`driver.blocker.open.${blocker}`)}
          onPress={() => openScreen(blocker)}
        />
      ))}
      {canHoldScreen && (
        <Button
          title={t(held ? "driver.blocker.screen.release" : "driver.blocker.screen.hold")}
          variant="secondary"
          onPress={() => void toggle()}
        />
      )}
    </>
  );
  return (
    <BottomSheet
      fullHeight
      visible={visible}
      title={t("driver.blocker.title")}
      onClose={onClose}
      actions={actions}
      footer={<Button title={t("driver.blocker.later")} variant="secondary" onPress={onClose} />}
    >
      {blockers[0] && <Notice tone="danger">{t(`driver.blocker.${blockers[0]}`)}</Notice>}
      {blockers.map((blocker) => (
        <AdaptedText key={blocker}>{t(`driver.blocker.fix.${blocker}`)}</AdaptedText>
      ))}
      {saver === "throttle" && <AdaptedText tone="muted">{t("driver.blocker.throttle")}</AdaptedText>}
      {canHoldScreen && <AdaptedText tone="muted">{t("driver.blocker.screen.why")}</AdaptedText>}
      {held && <AdaptedText tone="success">{t("driver.blocker.screen.held")}</AdaptedText>}
    </BottomSheet>
  );
}

type Obstacles = ReturnType<typeof readObstacles>;

/**
 * Reads everything in one go, so the blockers, the saver and the charging state share one readAt.
 * Charging counts only if the phone says a clear true.
 */
function readObstacles({ phone, tracking: { native } }: Core) {
  const settings = readBackgroundSettings(native);
  return {
    blockers: trackingBlockers(settings),
    saver: batterySaverLocation(settings),
    charging: native.isCharging() === true,
    readAt: phone.clock.now(),
  };
}

/**
 * Stands in until the first read; without blockers, nothing is shown or recorded.
 */
const NONE: Obstacles = { blockers: [], saver: null, charging: false, readAt: 0 };

function useObstacles(active: boolean): Obstacles {
  const core = useCore();
  const [obstacles, setObstacles] = useState(NONE);
  const read = useCallback<PolledRead<void>>(async () => setObstacles(readObstacles(core)), [core]);
  usePolling(read, READ_MS, active);
  return obstacles;
}

/** Records for the diagnostics which settings are in the way, once until they change. */
function useFieldErrors(subject: string, active: boolean, blockers: readonly TrackingBlocker[]): void {
  const { diagnostics } = useCore().tracking;
  const noted = useRef("");
  // Each reading brings a new array of blockers, so this runs every time, and the joined names
  // tell a real change. When the blockers go during a shift the note becomes empty, so the same
  // blocker is recorded again if it returns.
  useEffect(() => {
    const names = blockers.join();
    if (!active || names === noted.current) return;
    noted.current = names;
    for (const blocker of blockers)
      diagnostics.recordFieldError(subject, blockerFieldError[blocker]).catch(ignore);
  }, [diagnostics, subject, active, blockers]);
}

/** Lets the driver keep the screen on, for as long as the calling sheet is there. */
function useScreenHold() {
  const { keepScreenOn } = useCore().tracking.native;
  const [held, setHeld] = useState(false);
  // The identity of this object marks the sheet as a holder. State keeps the same object over all
  // renders, so the release on unmount matches the hold.
  const [holder] = useState(() => ({}));
  useEffect(() => () => void keepScreenOn(holder, false), [keepScreenOn, holder]);
  // The state follows only once the phone has done it, so a refused hold isn't shown as held.
  const toggle = async () => {
    if (await keepScreenOn(holder, !held)) setHeld(!held);
  };
  return { held, toggle };
}
