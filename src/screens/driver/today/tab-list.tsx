import { Pressable, StyleSheet, View } from "react-native";
import { layout, T, TOUCH } from "../../../ui/kit";
import { useTheme } from "../../../ui/theme/theme";
import { radius, spacing } from "../../../ui/theme/tokens";

interface TabListProps {
  tabs: readonly { key: string; label: string; note?: string | false }[];
  selected: string | undefined;
  onSelect(key: string): void;
  arrangement?: keyof typeof arrangements;
}

export function TabList({ tabs, selected, onSelect, arrangement = "wrap" }: TabListProps) {
  const palette = useTheme();
  return (
    <View role="tablist" style={layout[arrangement]}>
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
            style={({ pressed }) => [styles.tab, arrangements[arrangement], look, pressed && styles.pressed]}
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
  pressed: { opacity: 0.8 },
  text: { textAlign: "center" },
});

/** What a tab takes of the list. */
const arrangements = StyleSheet.create({
  /** A long word gets more of the row than a short one. */
  row: { flexGrow: 1, flexShrink: 1, minWidth: 80 },
  wrap: { flexGrow: 1, flexBasis: 96, minWidth: 96 },
  stack: {},
});
