/*
 * Draws a tinted disc with an icon above a short title, as one large button. The caller supplies
 * both texts and the action, and keeps the open or closed state that `expanded` merely announces.
 */
import { Pressable, StyleSheet, View } from "react-native";
import { AdaptedText } from "../../../ui/kit";
import { useTheme } from "../../../ui/theme/theme";
import { minTouchTarget, radius, spacing } from "../../../ui/theme/tokens";
import { type DriverAction, DriverActionIcon } from "./driver-action-icon";

interface StopShortcutProps {
  icon: DriverAction;
  title: string;
  accessibilityLabel: string;
  /** Whether the details are open, for the shortcut that opens them on the same screen. */
  expanded?: boolean;
  onPress(): void;
}

/** A button that opens the map, a call, a chat or the details with one tap. */
export function StopShortcut({ icon, title, accessibilityLabel, expanded, onPress }: StopShortcutProps) {
  const palette = useTheme();
  // One color serves twice: at full strength for the icon and at 0.12 opacity for the disc behind
  // it.
  const color = icon === "whatsapp" ? palette.success : palette.primary;
  return (
    <Pressable
      role="button"
      aria-label={accessibilityLabel}
      aria-expanded={expanded}
      onPress={onPress}
      style={({ pressed }) => [styles.shortcut, pressed && styles.pressed]}
    >
      <View style={styles.disc}>
        <View style={[StyleSheet.absoluteFill, styles.tint, { backgroundColor: color }]} />
        <DriverActionIcon name={icon} color={color} />
      </View>
      <AdaptedText size="sm" weight="600" style={styles.title}>
        {title}
      </AdaptedText>
    </Pressable>
  );
}

/**
 * The tint is a layer of its own because opacity on the disc would fade the icon too. Its radius
 * of 28 is half of 56, which makes a circle. Four shortcuts need at least 4 × 68 = 272 points
 * before the row wraps.
 */
const styles = StyleSheet.create({
  shortcut: {
    flexGrow: 1,
    minWidth: 68,
    minHeight: minTouchTarget,
    alignItems: "center",
    gap: spacing.xs,
    borderRadius: radius.md,
  },
  pressed: { opacity: 0.65 },
  disc: { width: 56, height: 56, alignItems: "center", justifyContent: "center" },
  tint: { borderRadius: 28, opacity: 0.12 },
  title: { textAlign: "center" },
});
