import { Pressable, StyleSheet, View } from "react-native";
import { Glyph } from "../theme/glyph";
import { marks } from "../theme/marks";
import { useTheme } from "../theme/theme";
import { minTouchTarget, radius, spacing } from "../theme/tokens";
import { layout } from "./layout";
import { TapShield } from "./tap-shield";
import { AdaptedText } from "./text";

interface ToggleProps {
  label: string;
  value: boolean;
  onChange(value: boolean): void;
  disabled?: boolean;
}

/** A check box with its label. A double tap changes it once. */
export function Toggle({ label, value, onChange, disabled = false }: ToggleProps) {
  const palette = useTheme();
  const fill = value
    ? { backgroundColor: palette.primary, borderColor: palette.primary }
    : { borderColor: palette.textMuted };
  return (
    <TapShield topic={String(value)}>
      <Pressable
        role="checkbox"
        aria-checked={value}
        disabled={disabled}
        onPress={() => onChange(!value)}
        style={({ pressed }) => [layout.row, styles.row, { opacity: disabled ? 0.45 : pressed ? 0.8 : 1 }]}
      >
        <View style={[styles.box, fill]}>
          {value && (
            <Glyph size={16} color={palette.onPrimary} strokeWidth={3.5}>
              {marks.check}
            </Glyph>
          )}
        </View>
        <AdaptedText style={layout.grow}>{label}</AdaptedText>
      </Pressable>
    </TapShield>
  );
}

const styles = StyleSheet.create({
  row: { minHeight: minTouchTarget, gap: 12, paddingVertical: spacing.sm },
  box: {
    minWidth: 24,
    minHeight: 24,
    alignItems: "center",
    justifyContent: "center",
    borderWidth: 2,
    borderRadius: radius.sm,
  },
});
