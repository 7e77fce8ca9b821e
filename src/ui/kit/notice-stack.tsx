/*
 * Shows a list of notices as coloured boxes and folds some of them behind a "more" button.
 * `NoticeStack` keeps one flag, `expanded`, and lets `foldNotices` split the list by it on each
 * render. Every notice shown becomes a `StackedNoticeBox`, which takes its mark and background
 * from `looks` and hands its label to `Spoken`.
 */
import { type ReactNode, useState } from "react";
import { Pressable, StyleSheet, View } from "react-native";
import { Glyph } from "../theme/glyph";
import { useT } from "../theme/i18n";
import { marks } from "../theme/marks";
import { useTheme } from "../theme/theme";
import { minTouchTarget, type Palette, radius, spacing } from "../theme/tokens";
import { foldNotices } from "./fold-notices";
import { InfoButton } from "./info-button";
import { layout } from "./layout";
import { Spoken } from "./spoken";
import { TextAsWritten } from "./text";

type NoticeTone = "danger" | "warning" | "info" | "success";

export interface StackedNotice {
  /**
   * Must be unique within a stack, since React tells the boxes apart by it.
   */
  key: string;
  tone: NoticeTone;
  label: string;
  /** With a title and a body, the notice has an information button that explains it. */
  title?: string;
  body?: string;
  /**
   * Drawn as given, after the information button. It stands outside `Spoken`, so it is not part of
   * the announced message.
   */
  action?: ReactNode;
}

/**
 * The fill is a palette key and not a colour, so the box looks it up in the current theme when it
 * renders. As a `Record` over the tones, it fails to compile if a new tone has no look.
 */
const looks: Record<NoticeTone, { mark: ReactNode; fill: keyof Palette }> = {
  danger: { mark: marks.exclamation, fill: "dangerSurface" },
  warning: { mark: marks.warning, fill: "warningSurface" },
  info: { mark: marks.info, fill: "subtle" },
  success: { mark: marks.check, fill: "successSurface" },
};

/**
 * Messages on coloured backgrounds, in the order in which to read them, each perhaps with an explanation. Of many
 * messages, some are folded away at first.
 */
export function NoticeStack({ notices }: { notices: readonly StackedNotice[] }) {
  const t = useT();
  // Goes from false to true and not back: the "more" button is the one place that sets it, and it
  // offers no folding. Notices that arrive later are therefore split as expanded too, until the
  // stack is unmounted.
  const [expanded, setExpanded] = useState(false);
  const { shown, folded } = foldNotices(notices, expanded);
  // Stands after the hooks, which React needs in the same order on every render, also when the
  // list goes from empty to filled. Returning null leaves no empty view to take up a gap in the
  // parent.
  if (notices.length === 0) return null;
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
          <TextAsWritten tone="primary" weight="600" style={styles.label}>
            {t("driver.notices.more", { count: folded })}
          </TextAsWritten>
        </Pressable>
      )}
    </View>
  );
}

/**
 * The message starts from a width of 100 and grows. What no longer fits beside it wraps below,
 * where `flex-end` moves it to the end of the row.
 */
function StackedNoticeBox({ notice }: { notice: StackedNotice }) {
  const palette = useTheme();
  const { mark, fill } = looks[notice.tone];
  return (
    <View style={[layout.wrap, styles.notice, { backgroundColor: palette[fill] }]}>
      <Glyph size={20} color={palette.text} strokeWidth={2.5}>
        {mark}
      </Glyph>
      <Spoken urgent={notice.tone === "danger"} style={[layout.rest, styles.message]}>
        <TextAsWritten weight="600" style={styles.label}>
          {notice.label}
        </TextAsWritten>
      </Spoken>
      {notice.title && notice.body && <InfoButton title={notice.title} body={notice.body} />}
      {notice.action}
    </View>
  );
}

/**
 * `notice` comes after `layout.wrap` in the style list, so its `rowGap` of 0 takes away the
 * vertical part of that gap. A wrapped link then stands close under its message.
 */
const styles = StyleSheet.create({
  stack: { gap: spacing.sm },
  /** A link stands beside the message, or below it where the two don't fit beside each other. */
  notice: {
    minHeight: 52,
    alignContent: "center",
    justifyContent: "flex-end",
    rowGap: 0,
    borderRadius: radius.sm,
    paddingHorizontal: 12,
  },
  message: { flexBasis: 100 },
  label: { paddingVertical: spacing.xs },
  tappable: { minHeight: minTouchTarget, justifyContent: "center" },
  pressed: { opacity: 0.6 },
});
