import { StyleSheet, View } from "react-native";
import { Path } from "react-native-svg";
import { Glyph } from "../theme/glyph";
import { useTheme } from "../theme/theme";
import { radius, spacing } from "../theme/tokens";
import { Button } from "./button";
import { TextAsWritten } from "./text";

interface EmptyStateProps {
  title: string;
  body: string;
  action?: { title: string; onPress(): void };
}

export function EmptyState({ title, body, action }: EmptyStateProps) {
  const palette = useTheme();
  return (
    <View style={[styles.card, { backgroundColor: palette.surface, borderColor: palette.border }]}>
      <View style={[styles.tile, { backgroundColor: palette.subtle }]}>
        <Glyph size={28} color={palette.textMuted}>
          <Path d="M3 13h5l2 3h4l2-3h5M3 13l3-8h12l3 8v6H3v-6z" />
        </Glyph>
      </View>
      <TextAsWritten size="lg" weight="600" style={styles.title}>
        {title}
      </TextAsWritten>
      <TextAsWritten tone="muted" size="sm" style={styles.body}>
        {body}
      </TextAsWritten>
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
  title: { textAlign: "center" },
  /** Padded, since Android cuts off what reaches below the height of the last line, such as dots below letters. */
  body: { maxWidth: 360, lineHeight: 22, paddingVertical: spacing.xs, textAlign: "center" },
});
