import { Pressable, StyleSheet, View } from "react-native";
import { layout, T, TOUCH } from "../../../ui/kit";
import { useTheme } from "../../../ui/theme";
import { radius, spacing } from "../../../ui/tokens";

interface TabListProps {
  tabs: readonly { key: string; label: string; note?: string | false }[];
  selected: string | undefined;
  onSelect(key: string): void;
  /** One above the other, where there is no room for a row. */
  stacked?: boolean;
}

export function TabList({ tabs, selected, onSelect, stacked = false }: TabListProps) {
  const palette = useTheme();
  return (
    <View role="tablist" style={stacked ? layout.stack : layout.wrap}>
      {tabs.map(({ key, label, note }) => {
        const isSelected = key === selected;
        const look = isSelected
          ? { backgroundColor: palette.headerSurface, borderColor: palette.primary }
          : { backgroundColor: palette.surface, borderColor: palette.border };
        return (
          <Pressable
            key={key}
            role="tab"
            aria-selected={isSelected}
            aria-label={note ? `${label} · ${note}` : label}
            onPress={() => onSelect(key)}
            style={({ pressed }) => [styles.tab, !stacked && styles.inRow, look, pressed && styles.pressed]}
          >
            <T
              tone={isSelected ? "primary" : "plain"}
              weight={isSelected ? "700" : "600"}
              style={styles.text}
            >
              {label}
            </T>
            {note && (
              <T size="xs" tone="primary" weight="600" style={styles.text}>
                {note}
              </T>
            )}
          </Pressable>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  tab: {
    minHeight: TOUCH,
    alignItems: "center",
    justifyContent: "center",
    borderWidth: 2,
    borderRadius: radius.md,
    padding: spacing.xs,
  },
  inRow: { flexGrow: 1, flexBasis: 96, minWidth: 96 },
  pressed: { opacity: 0.8 },
  text: { textAlign: "center" },
});
