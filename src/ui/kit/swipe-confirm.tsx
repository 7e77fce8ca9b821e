import { useRef, useState } from "react";
import { ActivityIndicator, type GestureResponderEvent, StyleSheet, View } from "react-native";
import { Path } from "react-native-svg";
import { ignore } from "../../async/ignore";
import { useBusy } from "../busy";
import { TextInAppFont } from "../theme/fonts";
import { Glyph } from "../theme/glyph";
import { useI18n } from "../theme/i18n";
import { useTheme } from "../theme/theme";
import { fontSize, minDriverActionTarget, spacing } from "../theme/tokens";
import { Confirm } from "./confirm";
import { LinkButton } from "./link-button";
import { KNOB, MAX_DRIFT, swipeTravel } from "./swipe-travel";

interface SwipeConfirmProps {
  /** What the swipe confirms. */
  title: string;
  /** Written on the track. */
  swipeLabel: string;
  /** Must report its failures itself, since they are ignored here. */
  onConfirm(): unknown;
  disabled?: boolean;
  /** Keeps the room of the link below the track while the control is disabled, so that nothing moves once it isn't. */
  keepsRoom?: boolean;
  busy?: boolean;
}

/**
 * Confirms a step that must not happen by accident: the driver slides the knob along the track, or presses two buttons.
 */
export function SwipeConfirm({
  title,
  swipeLabel,
  onConfirm,
  disabled = false,
  keepsRoom = false,
  busy = false,
}: SwipeConfirmProps) {
  const { t } = useI18n();
  const [asking, setAsking] = useState(false);
  const { busy: confirming, run } = useBusy();
  const off = disabled || busy;

  const submit = async () => {
    if (off) return;
    const confirm = async () => {
      setAsking(false);
      await onConfirm();
    };
    await run(confirm).catch(ignore);
  };

  if (asking && !off) {
    return (
      <Confirm
        title={title}
        confirmLabel={title}
        cancelLabel={t("driver.keepWorking")}
        onConfirm={() => void submit()}
        onCancel={() => setAsking(false)}
      />
    );
  }
  const ask = () => {
    if (!off) setAsking(true);
  };
  return (
    <View style={styles.block}>
      <View
        accessible
        role="button"
        aria-label={title}
        aria-disabled={off}
        aria-busy={busy || confirming}
        accessibilityActions={[{ name: "activate", label: title }]}
        onAccessibilityAction={ask}
        onAccessibilityTap={ask}
      >
        <Track label={swipeLabel} off={off} confirming={confirming} onComplete={submit} />
      </View>
      {(!disabled || keepsRoom) && (
        // While busy the link is invisible but keeps its room, so that the knob doesn't move. Without `collapsable`, React
        // Native would move the link to another view meanwhile, and end the app if the page closed just then.
        <View collapsable={false} aria-hidden={off} style={off && styles.gone}>
          <LinkButton title={t("driver.confirm.useButtons")} disabled={off} onPress={ask} />
        </View>
      )}
    </View>
  );
}

interface Touch {
  identifier: string;
  pageX: number;
  pageY: number;
}

interface TrackProps {
  label: string;
  off: boolean;
  /** Whether the confirmed step is under way. */
  confirming: boolean;
  /**
   * Called when the swipe is complete. The knob stays at the end of the track until the promise settles, or the swipe
   * would look refused.
   */
  onComplete(): Promise<void>;
}

function Track({ label, off, confirming, onComplete }: TrackProps) {
  const palette = useTheme();
  const { isRTL } = useI18n();
  const [width, setWidth] = useState(0);
  const [distance, setDistance] = useState(0);
  const touch = useRef<Touch | null>(null);

  const drop = () => {
    touch.current = null;
    setDistance(0);
  };
  const take = ({ nativeEvent }: GestureResponderEvent) => {
    touch.current = nativeEvent.touches.length > 1 ? null : nativeEvent;
    // "true" keeps the scroll view around the track from taking over a thumb that strays up or down.
    return true;
  };
  /**
   * How far the finger has drawn the knob; null if another finger has joined, or the finger has strayed too far up or
   * down.
   */
  const travelOf = ({ nativeEvent }: GestureResponderEvent) => {
    const start = touch.current;
    if (!start || off || nativeEvent.identifier !== start.identifier || nativeEvent.touches.length > 1) {
      return null;
    }
    const drift = nativeEvent.pageY - start.pageY;
    if (Math.abs(drift) > MAX_DRIFT) return null;
    return swipeTravel(nativeEvent.pageX - start.pageX, drift, width, isRTL);
  };
  const move = (event: GestureResponderEvent) => {
    const travel = travelOf(event);
    if (travel) setDistance(travel.distance);
    else drop();
  };
  const release = (event: GestureResponderEvent) => {
    const travel = travelOf(event);
    touch.current = null;
    if (travel?.complete) void onComplete().then(drop);
    else drop();
  };

  const isAcross = confirming && distance > 0;
  return (
    <View
      testID="swipe-track"
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
      style={[
        styles.track,
        isAcross && styles.across,
        { backgroundColor: off ? palette.subtle : palette.primary },
      ]}
    >
      <TextInAppFont style={[styles.label, { color: off ? palette.textMuted : palette.onPrimary }]}>
        {label}
      </TextInAppFont>
      <View
        aria-hidden
        testID="swipe-knob"
        onStartShouldSetResponder={() => !off && !confirming}
        onResponderGrant={take}
        onResponderMove={move}
        onResponderRelease={release}
        onResponderTerminationRequest={() => true}
        onResponderTerminate={drop}
        style={[styles.knob, { backgroundColor: palette.surface, start: REST + distance }]}
      >
        {confirming ? (
          <ActivityIndicator size={28} color={palette.primary} />
        ) : (
          <Glyph size={28} color={palette.primary} strokeWidth={2.5}>
            <Path d={isRTL ? "M20 12H4M10 6l-6 6 6 6" : "M4 12h16M14 6l6 6-6 6"} />
          </Glyph>
        )}
      </View>
    </View>
  );
}

const REST = 6;
/** How far the track stays away from the screen's edges, since a swipe that begins at an edge is Android's way back. */
const CLEAR_OF_EDGE = 18;

const styles = StyleSheet.create({
  block: { gap: spacing.xs },
  gone: { opacity: 0 },
  track: {
    minHeight: minDriverActionTarget,
    justifyContent: "center",
    marginHorizontal: CLEAR_OF_EDGE,
    borderRadius: minDriverActionTarget / 2,
    paddingStart: REST + KNOB + REST,
    paddingEnd: 14,
    paddingVertical: spacing.sm,
  },
  /** With the knob at the end of the track, the label's room is on its other side. */
  across: { paddingStart: 14, paddingEnd: REST + KNOB + REST },
  label: { fontSize: fontSize.md, fontWeight: "700", textAlign: "center" },
  /**
   * Centred by the track's `justifyContent`, since Android takes a `top` in percent of the height without the padding.
   */
  knob: {
    position: "absolute",
    width: KNOB,
    height: KNOB,
    alignItems: "center",
    justifyContent: "center",
    borderRadius: KNOB / 2,
  },
});
