import { useState } from "react";
import { Pressable, StyleSheet, type TextProps, View } from "react-native";
import { type AppLocale, isRtl } from "../../i18n/locales";
import { Glyph } from "../theme/glyph";
import { marks } from "../theme/marks";
import { useTheme } from "../theme/theme";
import { minTouchTarget, spacing } from "../theme/tokens";
import { Opened } from "./steady-scroll";
import { TextAsWritten } from "./text";

interface TitledSectionsProps {
  summary?: string;
  sections: readonly { title: string; body: string }[];
  /** Whether all sections are open; otherwise the reader opens one at a time. */
  expanded?: boolean;
  /** The language of the texts, if it isn't that of the screen. */
  language?: AppLocale;
}

/** A longer text in parts, each under its title. */
export function TitledSections({ summary, sections, expanded = false, language }: TitledSectionsProps) {
  const palette = useTheme();
  const [open, setOpen] = useState<string | null>(null);
  const inLanguage: TextProps = language
    ? { accessibilityLanguage: language, style: { writingDirection: isRtl(language) ? "rtl" : "ltr" } }
    : {};
  const paragraph = (text: string) => <TextAsWritten {...inLanguage}>{text}</TextAsWritten>;
  return (
    <View style={styles.stack}>
      {summary !== undefined && paragraph(summary)}
      {sections.map(({ title, body }) => {
        const heading = (
          <TextAsWritten {...inLanguage} heading={expanded} weight="700">
            {title}
          </TextAsWritten>
        );
        return (
          <View key={title}>
            {expanded ? (
              heading
            ) : (
              <Pressable
                role="button"
                aria-expanded={open === title}
                onPress={() => setOpen(open === title ? null : title)}
                style={({ pressed }) => [styles.row, pressed && styles.pressed]}
              >
                <View style={styles.grow}>{heading}</View>
                <Glyph size={20} color={palette.textMuted}>
                  {open === title ? marks.up : marks.down}
                </Glyph>
              </Pressable>
            )}
            {expanded && paragraph(body)}
            {open === title && <Opened>{paragraph(body)}</Opened>}
          </View>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  stack: { gap: spacing.sm },
  row: { minHeight: minTouchTarget, flexDirection: "row", alignItems: "center", gap: spacing.sm },
  grow: { flex: 1, minWidth: 0 },
  pressed: { opacity: 0.6 },
});
