import { Pressable, StyleSheet } from "react-native";
import { useTheme } from "../theme/theme";
import { radius, spacing } from "../theme/tokens";
import { useDisplayText } from "./display-text";
import { TOUCH } from "./layout";
import { T } from "./text";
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
  const display = useDisplayText();
  return (
    <Pressable
      role="button"
      aria-label={accessibilityLabel && display(accessibilityLabel)}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [
        styles.button,
        disabled && styles.disabled,
        pressed && { backgroundColor: palette.subtle },
      ]}
    >
      <T tone={tone} weight="600" style={styles.title}>
        {title}
      </T>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  button: {
    minWidth: TOUCH,
    minHeight: TOUCH,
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
