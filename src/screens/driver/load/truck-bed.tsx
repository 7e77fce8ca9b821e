import { StyleSheet, View } from "react-native";
import { AdaptedText, layout } from "../../../ui/kit";
import { useT } from "../../../ui/theme/i18n";
import { useTheme } from "../../../ui/theme/theme";
import { radius, spacing } from "../../../ui/theme/tokens";

export interface TruckBedSlot {
  id: string;
  /** The slot's length in the drawing, compared with the other slots. */
  size: number;
  label: string;
  /** Whether the slot is to be loaded next. */
  armed: boolean;
  done: boolean;
}

/**
 * Draws where the goods lie, from the front of the truck's bed to its back. Hidden from screen readers, since the load
 * list says the same in words.
 */
export function TruckBed({ slots }: { slots: readonly TruckBedSlot[] }) {
  const palette = useTheme();
  const t = useT();
  return (
    <View aria-hidden style={styles.block}>
      <View style={[styles.bed, { borderColor: palette.textMuted }]}>
        {slots.map(({ id, size, label, armed, done }) => (
          <View
            key={id}
            style={[
              styles.slot,
              { flexGrow: size, backgroundColor: done ? palette.primary : palette.surface },
              armed
                ? { borderWidth: 2, borderColor: palette.primary }
                : { borderWidth: 1, borderColor: palette.track },
            ]}
          >
            <AdaptedText size="sm" weight="700" style={{ color: done ? palette.onPrimary : palette.text }}>
              {label}
            </AdaptedText>
          </View>
        ))}
      </View>
      <View style={[layout.row, styles.ends]}>
        <AdaptedText size="xs" tone="muted">
          {t("driver.load.front")}
        </AdaptedText>
        <AdaptedText size="xs" tone="muted">
          {t("driver.load.back")}
        </AdaptedText>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  block: { gap: spacing.xs },
  bed: {
    minHeight: 64,
    flexDirection: "row",
    flexWrap: "wrap",
    gap: spacing.xs,
    borderWidth: 2,
    borderRadius: radius.sm,
    padding: spacing.xs,
  },
  slot: {
    minWidth: 28,
    minHeight: 52,
    flexBasis: 0,
    alignItems: "center",
    justifyContent: "center",
    borderRadius: radius.sm / 2,
  },
  ends: { justifyContent: "space-between" },
});
