/*
 * Draws tabs from plain data, for days as well as for trips, and keeps no selection of its own. A
 * press only reports the tab's key; the mark moves once the caller passes another `selected`.
 */
import { Pressable, StyleSheet, View } from "react-native";
import { AdaptedText, layout } from "../../../ui/kit";
import { useTheme } from "../../../ui/theme/theme";
import { minTouchTarget, radius, spacing } from "../../../ui/theme/tokens";

interface TabListProps {
  tabs: readonly { key: string; label: string; note?: string | false }[];
  /**
   * Undefined matches no key, so no tab is marked.
   */
  selected: string | undefined;
  onSelect(key: string): void;
  /**
   * The name picks two styles: `layout[arrangement]` for the list and `arrangements[arrangement]`
   * for each tab. A new arrangement needs an entry in both.
   */
  arrangement?: keyof typeof arrangements;
}

export function TabList({ tabs, selected, onSelect, arrangement = "wrap" }: TabListProps) {
  const palette = useTheme();
  return (
    <View role="tablist" style={layout[arrangement]}>
      {tabs.map(({ key, label, note }) => {
        const isSelected = key === selected;
        // The two looks differ only in colours. The border is 2 wide in both, so the frame doesn't
        // get thicker when a tab is chosen.
        const look = isSelected
          ? { backgroundColor: palette.headerSurface, borderColor: palette.primary }
          : { backgroundColor: palette.surface, borderColor: palette.border };
        // The spoken label puts the note after the tab's name; `today.test.tsx` finds a tab by how
        // its label begins.
        return (
          <Pressable
            key={key}
            role="tab"
            aria-selected={isSelected}
            aria-label={note ? `${label} · ${note}` : label}
            onPress={() => onSelect(key)}
            style={({ pressed }) => [styles.tab, arrangements[arrangement], look, pressed && styles.pressed]}
          >
            <AdaptedText
              tone={isSelected ? "primary" : "plain"}
              weight={isSelected ? "700" : "600"}
              style={styles.text}
            >
              {label}
            </AdaptedText>
            {note && (
              <AdaptedText size="xs" tone="primary" weight="600" style={styles.text}>
                {note}
              </AdaptedText>
            )}
          </Pressable>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  tab: {
    minHeight: minTouchTarget,
    alignItems: "center",
    justifyContent: "center",
    borderWidth: 2,
    borderRadius: radius.md,
    padding: spacing.xs,
  },
  pressed: { opacity: 0.8 },
  text: { textAlign: "center" },
});

/** How much of the list's width a tab takes. */
const arrangements = StyleSheet.create({
  /** A long word gets more of the row than a short one. */
  row: { flexGrow: 1, flexShrink: 1, minWidth: 80 },
  wrap: { flexGrow: 1, flexBasis: 96, minWidth: 96 },
  stack: {},
});
