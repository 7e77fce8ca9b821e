import { StyleSheet, View } from "react-native";
import { Path } from "react-native-svg";
import { AppText } from "../theme/fonts";
import { Glyph } from "../theme/glyph";
import { useI18n } from "../theme/i18n";
import { useTheme } from "../theme/theme";
import { fontSize, radius, spacing } from "../theme/tokens";
import { Button } from "./button";

interface EmptyStateProps {
  title: string;
  body: string;
  action?: { title: string; onPress(): void };
}

export function EmptyState({ title, body, action }: EmptyStateProps) {
  const palette = useTheme();
  const { isRTL } = useI18n();
  const direction = { writingDirection: isRTL ? "rtl" : "ltr" } as const;
  return (
    <View style={[styles.card, { backgroundColor: palette.surface, borderColor: palette.border }]}>
      <View style={[styles.tile, { backgroundColor: palette.subtle }]}>
        <Glyph size={28} color={palette.textMuted}>
          <Path d="M3 13h5l2 3h4l2-3h5M3 13l3-8h12l3 8v6H3v-6z" />
        </Glyph>
      </View>
      <AppText style={[styles.title, direction, { color: palette.text }]}>{title}</AppText>
      <AppText style={[styles.body, direction, { color: palette.textMuted }]}>{body}</AppText>
      {action && <Button title={action.title} onPress={action.onPress} variant="secondary" />}
    </View>
  );
}

const styles = StyleSheet.create({
  card: {
    alignItems: "center",
    gap: 12,
    borderWidth: 1,
    borderRadius: radius.lg,
    padding: spacing.xl,
  },
  tile: {
    width: 48,
    height: 48,
    alignItems: "center",
    justifyContent: "center",
    borderRadius: radius.md,
  },
  title: { fontSize: fontSize.lg, fontWeight: "600", textAlign: "center" },
  body: { maxWidth: 360, fontSize: fontSize.sm, lineHeight: 22, textAlign: "center" },
});
