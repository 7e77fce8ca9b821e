/*
 * Draws a button whose look and readiness follow from three flags: `danger` picks the colours,
 * while `disabled` and `busy` both stop taps and dim it. The visible title and the spoken label go
 * through the same `adapt`, so digits and direction marks are treated alike in both.
 */
import { ActivityIndicator, Pressable, StyleSheet, View } from "react-native";
import { TextInAppFont } from "../theme/fonts";
import { useTheme } from "../theme/theme";
import { fontSize, minDriverActionTarget, radius, spacing } from "../theme/tokens";
import { useAdaptText } from "./adapt-text";

interface LargeButtonProps {
  title: string;
  onPress(): void;
  disabled?: boolean;
  danger?: boolean;
  /** Shows that the action is under way, and takes no further taps. */
  busy?: boolean;
  /**
   * Spoken in place of `title`, which stays on screen. Without it the title is spoken.
   */
  accessibilityLabel?: string;
}

/** The large button for a screen's next step. */
export function LargeButton({
  title,
  onPress,
  disabled = false,
  danger = false,
  busy = false,
  accessibilityLabel,
}: LargeButtonProps) {
  const palette = useTheme();
  const adapt = useAdaptText();
  // Either flag turns the button off, and the dimming for that (0.45) comes before the one for a
  // press (0.8). Only `busy` adds the spinner.
  const off = disabled || busy;
  const color = danger ? palette.danger : palette.onPrimary;
  // A danger is drawn as an outline on the surface colour, the normal button as a filled shape.
  // The normal one has a border too, in its fill colour, so both kinds measure the same.
  const fill = danger
    ? { backgroundColor: palette.surface, borderColor: palette.danger }
    : { backgroundColor: palette.primary, borderColor: palette.primary };
  return (
    <Pressable
      role="button"
      // Always labelled, since without a label Android goes on calling the button "busy" once it has been.
      aria-label={adapt(accessibilityLabel ?? title)}
      aria-busy={busy}
      disabled={off}
      onPress={onPress}
      style={({ pressed }) => [styles.button, fill, { opacity: off ? 0.45 : pressed ? 0.8 : 1 }]}
    >
      {busy && (
        <View aria-hidden>
          <ActivityIndicator color={color} />
        </View>
      )}
      <TextInAppFont style={[styles.title, { color }]}>{adapt(title)}</TextInAppFont>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  button: {
    minWidth: minDriverActionTarget,
    minHeight: minDriverActionTarget,
    flexDirection: "row",
    alignItems: "center",
    justifyContent: "center",
    gap: spacing.sm,
    borderRadius: radius.md,
    borderWidth: 2,
    paddingHorizontal: spacing.md,
    paddingVertical: spacing.sm,
  },
  title: { flexShrink: 1, fontSize: fontSize.lg, fontWeight: "700", textAlign: "center" },
});
