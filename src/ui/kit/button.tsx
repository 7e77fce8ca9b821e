import { Pressable, StyleSheet, View } from "react-native";
import { TextInAppFont } from "../theme/fonts";
import { useTheme } from "../theme/theme";
import { fontSize, minTouchTarget, radius, spacing } from "../theme/tokens";

interface ButtonProps {
  title: string;
  onPress(): void;
  variant?: "primary" | "secondary";
  disabled?: boolean;
  /** A line under the button. */
  hint?: string;
  /** For one of several answers: whether it is the chosen one, which stays in colour when it takes no taps. */
  selected?: boolean;
  accessibilityLabel?: string;
}

export function Button({
  title,
  onPress,
  selected,
  variant = selected === false ? "secondary" : "primary",
  disabled = false,
  hint,
  accessibilityLabel,
}: ButtonProps) {
  const palette = useTheme();
  const look =
    variant === "primary"
      ? { fill: palette.primary, outline: palette.primary, text: palette.onPrimary }
      : { fill: palette.surface, outline: palette.textMuted, text: palette.text };
  return (
    <View style={styles.block}>
      <Pressable
        role={selected === undefined ? "button" : "radio"}
        aria-checked={selected}
        // Always labelled, since without a label Android goes on reading out the button's former title.
        aria-label={accessibilityLabel ?? title}
        disabled={disabled}
        onPress={onPress}
        style={({ pressed }) => [
          styles.button,
          { backgroundColor: look.fill, borderColor: look.outline },
          { opacity: disabled && !selected ? 0.45 : pressed ? 0.8 : 1 },
        ]}
      >
        <TextInAppFont style={[styles.title, { color: look.text }]}>{title}</TextInAppFont>
      </Pressable>
      {hint !== undefined && (
        <TextInAppFont style={[styles.hint, { color: palette.textMuted }]}>{hint}</TextInAppFont>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  block: { gap: spacing.xs },
  button: {
    minHeight: minTouchTarget,
    alignItems: "center",
    justifyContent: "center",
    borderWidth: 1,
    borderRadius: radius.md,
    // Narrow enough for three buttons with short titles side by side on a small phone.
    paddingHorizontal: 12,
    paddingVertical: spacing.sm,
  },
  title: { fontSize: fontSize.md, fontWeight: "600", textAlign: "center" },
  hint: { fontSize: fontSize.xs, textAlign: "center" },
});
