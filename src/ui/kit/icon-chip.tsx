import { Pressable, StyleSheet, View } from "react-native";
import { Glyph } from "../theme/glyph";
import { useT } from "../theme/i18n";
import { marks } from "../theme/marks";
import { useTheme } from "../theme/theme";
import { inlineSlop, inlineTarget, radius } from "../theme/tokens";
import { chipShape } from "./chip-shape";
import { useExplanation } from "./explanation";
import { TextAsWritten } from "./text";
import { useTwoLines } from "./two-lines";

type ChipIcon = keyof typeof marks | "?" | "…" | "↔";

interface IconChipProps {
  icon: ChipIcon;
  label: string;
  /** With a title and a body, a tap on the chip opens a sheet that explains it. */
  title?: string;
  body?: string;
}

/**
 * A short fact with an icon of its own, which is coloured only if it is a warning sign. For a state in its colour there
 * is `ToneChip`.
 */
export function IconChip({ icon, label, title, body }: IconChipProps) {
  const palette = useTheme();
  const t = useT();
  const { sheet, show } = useExplanation(title, body);
  const twoLines = useTwoLines();
  const look = [chipShape.content, styles.chip, { backgroundColor: palette.subtle }];
  const content = (
    <>
      <Icon icon={icon} />
      <TextAsWritten size="sm" weight="600" numberOfLines={twoLines} style={styles.label}>
        {label}
      </TextAsWritten>
    </>
  );
  if (!title || !body) {
    return (
      <View style={chipShape.line}>
        <View style={look}>{content}</View>
      </View>
    );
  }
  return (
    <View style={chipShape.line}>
      <Pressable
        role="button"
        aria-label={`${label}. ${t("common.more", { title })}`}
        hitSlop={inlineSlop}
        onPress={show}
        style={({ pressed }) => [look, styles.button, pressed && styles.pressed]}
      >
        {content}
      </Pressable>
      {sheet}
    </View>
  );
}

function Icon({ icon }: { icon: ChipIcon }) {
  const palette = useTheme();
  if (icon === "?" || icon === "…" || icon === "↔") {
    return (
      <TextAsWritten aria-hidden size="sm" weight="600" style={styles.label}>
        {icon}
      </TextAsWritten>
    );
  }
  return (
    <Glyph size={16} color={icon === "exclamation" ? palette.danger : palette.text}>
      {marks[icon]}
    </Glyph>
  );
}

const styles = StyleSheet.create({
  chip: { borderRadius: radius.sm, paddingVertical: 6 },
  button: { minHeight: inlineTarget },
  label: { flexShrink: 1 },
  pressed: { opacity: 0.6 },
});
