import { Pressable, StyleSheet, useColorScheme, View } from "react-native";
import { TextInAppFont } from "../theme/fonts";
import { Glyph } from "../theme/glyph";
import { useT } from "../theme/i18n";
import { marks } from "../theme/marks";
import { useAppearance, useTheme } from "../theme/theme";
import {
  type AppearanceChoice,
  appearanceChoices,
  fontSize,
  minTouchTarget,
  palettes,
  radius,
  resolveTheme,
  spacing,
} from "../theme/tokens";
import { Panel } from "./panel";

/** Lets the user choose the app's colours. Each choice is drawn in its own colours. */
export function AppearancePanel({ close }: { close(): void }) {
  const t = useT();
  const { choice, select } = useAppearance();
  const pick = (next: AppearanceChoice) => {
    select(next);
    close();
  };
  return (
    <Panel title={t("appearance.title")}>
      <View role="radiogroup" aria-label={t("appearance.title")} style={styles.choices}>
        {appearanceChoices.map((option) => (
          <Swatch key={option} option={option} checked={option === choice} onPress={() => pick(option)} />
        ))}
      </View>
    </Panel>
  );
}

interface SwatchProps {
  option: AppearanceChoice;
  checked: boolean;
  onPress(): void;
}

function Swatch({ option, checked, onPress }: SwatchProps) {
  const t = useT();
  const current = useTheme();
  const own = palettes[resolveTheme(option, useColorScheme() === "dark", false)];
  const border = checked
    ? { borderWidth: 2, borderColor: current.primary }
    : { borderWidth: 1, borderColor: current.border };
  return (
    <Pressable
      role="radio"
      aria-checked={checked}
      onPress={onPress}
      style={[styles.choice, { backgroundColor: own.background }, border]}
    >
      <View style={[styles.sample, { backgroundColor: own.primary }]}>
        {checked && (
          <Glyph size={16} color={own.onPrimary} strokeWidth={3}>
            {marks.check}
          </Glyph>
        )}
      </View>
      <TextInAppFont style={[styles.label, { color: own.text }]}>{t(`appearance.${option}`)}</TextInAppFont>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  choices: { gap: spacing.sm },
  choice: {
    minHeight: minTouchTarget,
    flexDirection: "row",
    alignItems: "center",
    gap: 12,
    borderRadius: radius.md,
    paddingHorizontal: spacing.md,
    paddingVertical: spacing.sm,
  },
  sample: { width: 24, height: 24, alignItems: "center", justifyContent: "center", borderRadius: 12 },
  label: { flexShrink: 1, fontSize: fontSize.md, fontWeight: "600" },
});
