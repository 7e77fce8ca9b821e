import { type ReactNode, type Ref } from "react";
import { type StyleProp, StyleSheet, View, type ViewStyle } from "react-native";
import { cardShadow } from "../theme/shadow";
import { useTheme } from "../theme/theme";
import { radius, spacing } from "../theme/tokens";
import { type Tone, toneColor } from "./tone";

interface CardProps {
  ref?: Ref<View>;
  children?: ReactNode;
  /** Draws a stripe in its colour along the start edge. */
  tone?: Tone;
  style?: StyleProp<ViewStyle>;
}

export function Card({ ref, children, tone, style }: CardProps) {
  const palette = useTheme();
  return (
    <View ref={ref} style={[styles.card, cardShadow, { backgroundColor: palette.surface }, style]}>
      {tone && <View style={[styles.stripe, { backgroundColor: toneColor(palette, tone) }]} />}
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  card: { borderRadius: radius.lg, padding: spacing.md, gap: 12, overflow: "hidden" },
  stripe: { position: "absolute", top: 0, bottom: 0, start: 0, width: 4 },
});
