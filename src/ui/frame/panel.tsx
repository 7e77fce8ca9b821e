/*
 * Draws a bordered box with a heading above its children; it keeps no state, so whoever renders it
 * decides when it opens and closes.
 */
import { type ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { TextInAppFont } from "../theme/fonts";
import { useTheme } from "../theme/theme";
import { fontSize, radius, spacing } from "../theme/tokens";

/** A panel that opens under the top bar. */
export function Panel({ title, children }: { title: string; children: ReactNode }) {
  const palette = useTheme();
  return (
    <View style={[styles.panel, { backgroundColor: palette.surface, borderColor: palette.border }]}>
      <TextInAppFont role="heading" style={[styles.title, { color: palette.text }]}>
        {title}
      </TextInAppFont>
      {children}
    </View>
  );
}

/**
 * The gap applies between direct children, so rows that should touch need a view of their own
 * around them.
 */
const styles = StyleSheet.create({
  panel: { gap: 12, borderWidth: 1, borderRadius: radius.md, padding: spacing.md },
  title: { fontSize: fontSize.md, fontWeight: "700" },
});
