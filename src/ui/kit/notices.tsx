/*
 * Draws two kinds of notice text. `NoticeStack` shows short coloured notices and folds some of
 * them until the driver asks for more; a notice with a title and a body gets an `InfoButton` that
 * opens the explanation in a sheet. `NoticeSections` lays out longer texts under headings, either
 * all open or one at a time. Both take their text style from `DetailText`, and each keeps its own
 * state for what is open.
 */
import { type ReactNode, useState } from "react";
import { Pressable, StyleSheet, type TextProps, View } from "react-native";
import { type AppLocale, isRtl } from "../../i18n/locales";
import { Glyph } from "../theme/glyph";
import { useT } from "../theme/i18n";
import { marks } from "../theme/marks";
import { useTheme } from "../theme/theme";
import { type Palette, radius, spacing } from "../theme/tokens";
import { foldNotices } from "./fold-notices";
import { DetailText, InfoButton, useTwoLines } from "./sheets";

type NoticeTone = "danger" | "warning" | "info" | "success";

export interface StackedNotice {
  /**
   * Must be unique within a stack, since React tells the boxes apart by it.
   */
  key: string;
  tone: NoticeTone;
  label: string;
  /** With a body: explained behind an information button. */
  title?: string;
  /**
   * Counts only together with `title`: if either is missing, there is no information button.
   */
  body?: string;
  action?: ReactNode;
}

/**
 * The fill names a palette entry, so that the colour is looked up in the theme at render time. The
 * `Record` type makes a tone without a look a compile error.
 */
const looks: Record<NoticeTone, { mark: ReactNode; fill: keyof Palette }> = {
  danger: { mark: marks.exclamation, fill: "dangerSurface" },
  warning: { mark: marks.warning, fill: "warningSurface" },
  info: { mark: marks.info, fill: "subtle" },
  success: { mark: marks.check, fill: "successSurface" },
};

/** Notices in the order in which they should be read. */
export function NoticeStack({ notices }: { notices: readonly StackedNotice[] }) {
  const palette = useTheme();
  const t = useT();
  const [expanded, setExpanded] = useState(false);
  // Once `expanded` is true nothing here sets it back, so the button goes as soon as `folded` is 0
  // and the notices stay open while the stack is mounted.
  const { shown, folded } = foldNotices(notices, expanded);
  return (
    <View style={styles.stack}>
      {shown.map((notice) => (
        <StackedNoticeBox key={notice.key} notice={notice} />
      ))}
      {folded > 0 && (
        <Pressable
          role="button"
          aria-expanded={false}
          onPress={() => setExpanded(true)}
          style={({ pressed }) => [styles.tappable, pressed && styles.pressed]}
        >
          <DetailText style={[styles.label, { color: palette.primary }]}>
            {t("driver.notices.more", { count: folded })}
          </DetailText>
        </Pressable>
      )}
    </View>
  );
}

/**
 * The live region holds the label alone, so the information button and the action are not
 * announced with it. A danger interrupts the screen reader ("assertive"); the other tones wait
 * until it is idle. The action gets a row below the label, set in by the width of the mark.
 */
function StackedNoticeBox({ notice }: { notice: StackedNotice }) {
  const palette = useTheme();
  const { mark, fill } = looks[notice.tone];
  return (
    <View style={[styles.notice, { backgroundColor: palette[fill] }]}>
      <View style={styles.row}>
        <Glyph size={MARK} color={palette.text} strokeWidth={2.5}>
          {mark}
        </Glyph>
        <View aria-live={notice.tone === "danger" ? "assertive" : "polite"} style={styles.grow}>
          <DetailText numberOfLines={useTwoLines()} style={styles.label}>
            {notice.label}
          </DetailText>
        </View>
        {notice.title && notice.body && <InfoButton title={notice.title} body={notice.body} />}
      </View>
      {notice.action && <View style={styles.action}>{notice.action}</View>}
    </View>
  );
}

interface NoticeSectionsProps {
  summary?: string;
  /**
   * Titles must differ within one list, because a title is both the React key and the name of the
   * open section.
   */
  sections: readonly { title: string; body: string }[];
  /** All sections open; otherwise one at a time. */
  expanded?: boolean;
  /** Of the texts, where it is not that of the screen. */
  language?: AppLocale;
}

export function NoticeSections({ summary, sections, expanded = false, language }: NoticeSectionsProps) {
  const palette = useTheme();
  // The title of the open section, or null. With sections A and B, a tap on A stores "A", a tap on
  // B then stores "B" and so closes A, and a second tap on B stores null.
  const [open, setOpen] = useState<string | null>(null);
  // Tells the screen reader which voice to use and sets the writing direction by the text's
  // language. Without a language it is empty, and `DetailText` keeps the direction of the screen.
  const inLanguage: TextProps = language
    ? { accessibilityLanguage: language, style: { writingDirection: isRtl(language) ? "rtl" : "ltr" } }
    : {};
  // A `style` after the spread replaces the one inside it, so `inLanguage.style` is listed again;
  // without that the writing direction would be lost.
  const paragraph = (text: string) => (
    <DetailText {...inLanguage} style={[styles.paragraph, inLanguage.style]}>
      {text}
    </DetailText>
  );
  return (
    <View style={styles.stack}>
      {summary !== undefined && paragraph(summary)}
      {sections.map(({ title, body }) => {
        // Takes the heading role only where the section is fixed open. Otherwise it lies inside a
        // Pressable that is announced as a button with its expanded state.
        const heading = (
          <DetailText
            {...inLanguage}
            {...(expanded && { role: "heading" })}
            style={[styles.title, inLanguage.style]}
          >
            {title}
          </DetailText>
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
                <Glyph size={MARK} color={palette.textMuted}>
                  {open === title ? marks.up : marks.down}
                </Glyph>
              </Pressable>
            )}
            {(expanded || open === title) && paragraph(body)}
          </View>
        );
      })}
    </View>
  );
}

/**
 * Stands below the components that use it, which works because they read it when they render,
 * after the module has been evaluated.
 */
const MARK = 20;

const styles = StyleSheet.create({
  stack: { gap: spacing.sm },
  notice: { borderRadius: radius.sm, paddingHorizontal: 12, paddingVertical: spacing.xs },
  row: { minHeight: 44, flexDirection: "row", alignItems: "center", gap: spacing.sm },
  grow: { flex: 1, minWidth: 0 },
  /** A link's text stands under the label. */
  action: { alignItems: "flex-start", marginStart: MARK },
  label: { fontWeight: "600", paddingVertical: spacing.xs },
  title: { fontWeight: "700" },
  paragraph: { lineHeight: 24 },
  tappable: { minHeight: 44, justifyContent: "center" },
  pressed: { opacity: 0.6 },
});
