import { ActivityIndicator, Pressable, StyleSheet, View } from "react-native";
import { useTheme } from "../theme/theme";
import { minTouchTarget, radius, spacing } from "../theme/tokens";
import { useAdaptText } from "./adapt-text";
import { AdaptedText } from "./text";
import { type Tone } from "./tone";

interface LinkButtonProps {
  title: string;
  onPress(): void;
  tone?: Tone;
  disabled?: boolean;
  /** Shows that the action is under way, and takes no further taps. */
  busy?: boolean;
  accessibilityLabel?: string;
}

export function LinkButton({
  title,
  onPress,
  tone = "primary",
  disabled = false,
  busy = false,
  accessibilityLabel,
}: LinkButtonProps) {
  const palette = useTheme();
  const adapt = useAdaptText();
  const off = disabled || busy;
  return (
    <Pressable
      role="button"
      // Always labelled, since without a label Android goes on calling the button "busy" once it has been.
      aria-label={adapt(accessibilityLabel ?? title)}
      aria-busy={busy}
      disabled={off}
      onPress={onPress}
      style={({ pressed }) => [
        styles.button,
        off && styles.disabled,
        pressed && { backgroundColor: palette.subtle },
      ]}
    >
      <AdaptedText tone={tone} weight="600" style={styles.title}>
        {title}
      </AdaptedText>
      {busy && (
        <View aria-hidden style={styles.spinner}>
          <ActivityIndicator color={palette.text} />
        </View>
      )}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  button: {
    minWidth: minTouchTarget,
    minHeight: minTouchTarget,
    maxWidth: "100%",
    alignItems: "center",
    justifyContent: "center",
    borderRadius: radius.md,
    paddingHorizontal: spacing.sm,
    paddingVertical: spacing.xs,
  },
  disabled: { opacity: 0.45 },
  title: { textAlign: "center" },
  /** The spinner lies over the title, so that nothing moves. */
  spinner: { ...StyleSheet.absoluteFill, justifyContent: "center" },
});
