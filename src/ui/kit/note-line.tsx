import { Platform, Pressable, StyleSheet, View } from "react-native";
import { written } from "../../i18n/written";
import { useI18n } from "../theme/i18n";
import { inlineSlop, inlineTarget, spacing } from "../theme/tokens";
import { useExplanation } from "./explanation";
import { TextAsWritten } from "./text";

interface NoteLineProps {
  label: string;
  text: string;
  title: string;
  body: string;
}

/** A note in one line, cut where the space ends, with a button that shows all of it. */
export function NoteLine({ label, text, title, body }: NoteLineProps) {
  const { t, isRTL } = useI18n();
  const { sheet, show } = useExplanation(title, body, { selectable: true });
  const shown = written(text);
  // Written in the text's own direction, so that it is cut at its end also where the screen reads the other way.
  const direction = {
    writingDirection: shown.startsWith("\u200f") ? "rtl" : "ltr",
    // Phones take "left" for the side where the screen's lines begin, browsers for the left side.
    textAlign: isRTL && Platform.OS === "web" ? "right" : "left",
  } as const;
  return (
    <View style={styles.note}>
      <TextAsWritten style={styles.label}>{label}:</TextAsWritten>
      <View style={styles.start}>
        <TextAsWritten numberOfLines={1} style={[styles.text, direction]}>
          {shown}
        </TextAsWritten>
        <Pressable
          role="button"
          aria-label={t("common.more", { title })}
          hitSlop={inlineSlop}
          onPress={show}
          style={({ pressed }) => [styles.more, pressed && styles.pressed]}
        >
          <TextAsWritten tone="primary" weight="600">
            {t("common.moreShort")}
          </TextAsWritten>
        </Pressable>
      </View>
      {sheet}
    </View>
  );
}

const styles = StyleSheet.create({
  note: { flexDirection: "row", flexWrap: "wrap", alignItems: "center", columnGap: spacing.sm },
  label: { flexShrink: 1 },
  /** With large letters the note gets a line of its own below its label. */
  start: { flexGrow: 1, flexBasis: 130, flexDirection: "row", alignItems: "center", gap: spacing.sm },
  text: { flex: 1, minWidth: 0 },
  more: {
    minWidth: inlineTarget,
    minHeight: inlineTarget,
    alignItems: "center",
    justifyContent: "center",
  },
  pressed: { opacity: 0.6 },
});
