import { Pressable, StyleSheet } from "react-native";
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
  accessibilityLabel?: string;
}

export function LinkButton({
  title,
  onPress,
  tone = "primary",
  disabled = false,
  accessibilityLabel,
}: LinkButtonProps) {
  const palette = useTheme();
  const adapt = useAdaptText();
  return (
    <Pressable
      role="button"
      aria-label={accessibilityLabel && adapt(accessibilityLabel)}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [
        styles.button,
        disabled && styles.disabled,
        pressed && { backgroundColor: palette.subtle },
      ]}
    >
      <AdaptedText tone={tone} weight="600" style={styles.title}>
        {title}
      </AdaptedText>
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
});
