import { Pressable, StyleSheet, View } from "react-native";
import { useTheme } from "../theme/theme";
import { minTouchTarget, radius, spacing } from "../theme/tokens";
import { layout } from "./layout";
import { AdaptedText } from "./text";

interface ChoiceProps {
  label: string;
  detail?: string;
  selected: boolean;
  onPress(): void;
  disabled?: boolean;
}

/** One option of several. The screen keeps which option is selected. */
export function Choice({ label, detail, selected, onPress, disabled = false }: ChoiceProps) {
  const palette = useTheme();
  return (
    <Pressable
      role="radio"
      aria-checked={selected}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [
        layout.row,
        styles.option,
        { backgroundColor: palette.surface, borderColor: selected ? palette.primary : palette.border },
        { opacity: disabled ? 0.45 : pressed ? 0.8 : 1 },
      ]}
    >
      <View style={[styles.ring, { borderColor: selected ? palette.primary : palette.textMuted }]}>
        {selected && <View style={[styles.dot, { backgroundColor: palette.primary }]} />}
      </View>
      <View style={layout.grow}>
        <AdaptedText weight={selected ? "600" : "400"}>{label}</AdaptedText>
        {detail !== undefined && (
          <AdaptedText tone="muted" size="sm">
            {detail}
          </AdaptedText>
        )}
      </View>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  option: {
    minHeight: minTouchTarget,
    gap: 12,
    borderWidth: 1,
    borderRadius: radius.md,
    paddingHorizontal: spacing.md,
    paddingVertical: spacing.sm,
  },
  ring: {
    width: 22,
    height: 22,
    borderRadius: 11,
    borderWidth: 2,
    alignItems: "center",
    justifyContent: "center",
  },
  dot: { width: 10, height: 10, borderRadius: 5 },
});
