/*
 * Provides the shared text style, the bottom sheet, and the small elements that open one.
 * `InfoButton`, `StatusChip` and `NoteLine` each call `useExplanation`, which holds the open state
 * and returns the sheet along with a function to show it; the caller must render that sheet
 * somewhere in its own output. `BottomSheet` draws inside `BottomModal` and closes itself while a
 * crash countdown is active. Texts go through `DetailText`, which sets colour, size and direction
 * from the theme and the locale.
 */
import { type ReactNode, useEffect, useEffectEvent, useState } from "react";
import {
  Platform,
  Pressable,
  ScrollView,
  StyleSheet,
  type TextProps,
  useWindowDimensions,
  View,
} from "react-native";
import { AppText } from "../theme/fonts";
import { useI18n, useT } from "../theme/i18n";
import { sheetShadow } from "../theme/shadow";
import { useTheme } from "../theme/theme";
import { fontSize, minTouchTarget, radius, spacing } from "../theme/tokens";
import { BottomModal } from "./bottom-modal";
import { useCrashCountdownActive } from "./crash-priority";
import { pill } from "./pill";

/** Text of sheets and notices. */
export function DetailText({ style, ...props }: TextProps) {
  const palette = useTheme();
  const { isRTL } = useI18n();
  // Comes first in the style list, so that a caller's style wins: a `color` passed in replaces
  // `palette.text`, and a `writingDirection` replaces that of the screen.
  const base = {
    color: palette.text,
    fontSize: fontSize.md,
    writingDirection: isRTL ? "rtl" : "ltr",
  } as const;
  return <AppText {...props} style={[base, style]} />;
}

/** Keeps a list of short texts calm, but cuts nothing for those who need larger letters. */
export function useTwoLines(): number | undefined {
  // At a font scale of 1 or less the limit is two lines. At 1.3, say, it is undefined, which
  // `numberOfLines` takes as no limit.
  return useWindowDimensions().fontScale > 1 ? undefined : 2;
}

interface BottomSheetProps {
  visible: boolean;
  title: string;
  /** Each line is a paragraph. */
  body?: string;
  /**
   * Must make the owner set `visible` to false, as the sheet holds no open state of its own. It is
   * called by the Close button, by a crash countdown and through `BottomModal`.
   */
  onClose(): void;
  fullHeight?: boolean;
  children?: ReactNode;
  /** Stands in place of the Close button. */
  footer?: ReactNode;
  /** Stands above the footer. */
  actions?: ReactNode;
}

/**
 * Splits `body` at line breaks and drops blank lines, so "a\n\nb" gives two paragraphs. Text and
 * buttons scroll separately. In a low sheet the text shrinks and the foot keeps its full height;
 * in a full one the text fills the space and keeps at least 35% of the height, while the foot may
 * shrink.
 */
export function BottomSheet({
  visible,
  title,
  body = "",
  onClose,
  fullHeight = false,
  children,
  footer,
  actions,
}: BottomSheetProps) {
  const palette = useTheme();
  const countdown = useCrashCountdownActive();
  // Calls the latest `onClose` without making it a dependency. Callers pass a new function on each
  // render, which would otherwise run the effect again every time.
  const giveWay = useEffectEvent(onClose);
  useEffect(() => {
    // Also runs when the sheet first appears, so one opened during a countdown is closed at once,
    // not just one that was open when the countdown began.
    if (visible && countdown) giveWay();
  }, [visible, countdown]);

  return (
    <BottomModal visible={visible} title={title} onClose={onClose} dim={0.5}>
      <View
        accessibilityViewIsModal
        style={[
          styles.sheet,
          sheetShadow,
          { backgroundColor: palette.surface },
          fullHeight ? styles.full : styles.low,
        ]}
      >
        <DetailText role="heading" style={styles.title}>
          {title}
        </DetailText>
        <ScrollView
          style={fullHeight ? styles.filling : styles.shrinking}
          contentContainerStyle={styles.content}
          keyboardShouldPersistTaps="handled"
        >
          {body
            .split("\n")
            .filter((line) => line.trim() !== "")
            .map((line, index) => (
              <DetailText key={index} style={styles.paragraph}>
                {line}
              </DetailText>
            ))}
          {children}
        </ScrollView>
        <ScrollView
          style={fullHeight ? styles.foot : styles.wholeFoot}
          contentContainerStyle={styles.content}
        >
          {actions}
          {footer ?? <CloseButton onPress={onClose} />}
        </ScrollView>
      </View>
    </BottomModal>
  );
}

/**
 * The default foot of a sheet. `BottomSheet` uses it when `footer` is null or undefined; any other
 * value takes its place, and must then bring its own way to close.
 */
function CloseButton({ onPress }: { onPress(): void }) {
  const palette = useTheme();
  const t = useT();
  return (
    <Pressable
      role="button"
      onPress={onPress}
      style={({ pressed }) => [styles.close, pressed && { backgroundColor: palette.subtle }]}
    >
      <DetailText style={[styles.closeText, { color: palette.primary }]}>{t("common.close")}</DetailText>
    </Pressable>
  );
}

/** An explanation one tap away: the sheet, and what opens it. */
function useExplanation(title = "", body = "", actions?: ReactNode) {
  const [open, setOpen] = useState(false);
  const close = () => setOpen(false);
  // False while closed, so the sheet is mounted on opening and unmounted on closing, and nothing
  // inside it keeps state from one opening to the next.
  const sheet = open && <BottomSheet visible title={title} body={body} actions={actions} onClose={close} />;
  return { sheet, show: () => setOpen(true) };
}

interface InfoButtonProps {
  title: string;
  body: string;
  /** Shown in the sheet, above its Close button. */
  footer?: ReactNode;
}

/**
 * The `footer` goes to the sheet as `actions`, which is why it stands above the Close button and
 * does not replace it. The drawn "i" is hidden from screen readers and does not grow with the font
 * scale, as its ring has a fixed size of 22; the touch area around it is at least 44 each way.
 */
export function InfoButton({ title, body, footer }: InfoButtonProps) {
  const palette = useTheme();
  const t = useT();
  const { sheet, show } = useExplanation(title, body, footer);
  return (
    <>
      <Pressable
        role="button"
        aria-label={t("common.more", { title })}
        onPress={show}
        style={({ pressed }) => [styles.info, pressed && styles.pressed]}
      >
        <View aria-hidden style={[styles.ring, { borderColor: palette.primary }]}>
          <AppText allowFontScaling={false} style={[styles.letter, { color: palette.primary }]}>
            i
          </AppText>
        </View>
      </Pressable>
      {sheet}
    </>
  );
}

interface StatusChipProps {
  label: string;
  /** A short text such as "✓", or an element. */
  icon: ReactNode;
  title?: string;
  body?: string;
}

/**
 * A small label with an icon. With both a title and a body it becomes a button that opens the
 * explanation; lacking either, it is plain text with the same look.
 */
export function StatusChip({ label, icon, title, body }: StatusChipProps) {
  const palette = useTheme();
  const t = useT();
  const { sheet, show } = useExplanation(title, body);
  const twoLines = useTwoLines();
  const look = [pill.content, styles.chip, { backgroundColor: palette.subtle }];
  const content = (
    <>
      {typeof icon === "string" ? (
        <DetailText aria-hidden style={styles.chipLabel}>
          {icon}
        </DetailText>
      ) : (
        icon
      )}
      <DetailText numberOfLines={twoLines} style={styles.chipLabel}>
        {label}
      </DetailText>
    </>
  );
  // Must come after the hooks above, since a chip may gain or lose its explanation between renders
  // and React needs the same hooks each time.
  if (!title || !body) {
    return (
      <View style={pill.line}>
        <View style={look}>{content}</View>
      </View>
    );
  }
  // A label on the button replaces the text inside it for screen readers, so it has to repeat the
  // chip's own label before saying that there is more.
  return (
    <View style={pill.line}>
      <Pressable
        role="button"
        aria-label={`${label}. ${t("common.more", { title })}`}
        onPress={show}
        style={({ pressed }) => [look, styles.chipButton, pressed && styles.pressed]}
      >
        {content}
      </Pressable>
      {sheet}
    </View>
  );
}

interface NoteLineProps {
  label: string;
  text: string;
  title: string;
  body: string;
}

/** One line, cut where the space ends, with the whole of it one tap away. */
export function NoteLine({ label, text, title, body }: NoteLineProps) {
  const palette = useTheme();
  const { t, isRTL } = useI18n();
  const { sheet, show } = useExplanation(title, body);
  // In its own direction a text is cut at its end, also where the screen reads the other way.
  const direction = {
    writingDirection: startsRtl(text) ? "rtl" : "ltr",
    // Phones take "left" for the side where the screen's lines begin, browsers for the left.
    textAlign: isRTL && Platform.OS === "web" ? "right" : "left",
  } as const;
  // The text and its button form one group that starts from a width of 130. If less than that is
  // left beside the label, the group wraps to the next line as a whole, and the button stays next
  // to the cut text.
  return (
    <View style={styles.note}>
      <DetailText style={styles.noteLabel}>{label}:</DetailText>
      <View style={styles.noteStart}>
        <DetailText numberOfLines={1} style={[styles.noteText, direction]}>
          {text}
        </DetailText>
        <Pressable
          role="button"
          aria-label={t("common.more", { title })}
          onPress={show}
          style={({ pressed }) => [styles.info, pressed && styles.pressed]}
        >
          <DetailText style={[styles.more, { color: palette.primary }]}>{t("common.moreShort")}</DetailText>
        </Pressable>
      </View>
      {sheet}
    </View>
  );
}

/**
 * Skips what is not a letter and then looks for a character from U+0590 to U+08FF, a range that
 * holds Hebrew and Arabic. "12 שלום" is true, while "A שלום" is false because the Latin letter
 * comes first. An empty text gives false and is laid out left to right.
 */
function startsRtl(text: string): boolean {
  return /^\P{L}*[\u0590-\u08ff]/u.test(text);
}

const styles = StyleSheet.create({
  sheet: {
    gap: 12,
    borderTopLeftRadius: radius.lg,
    borderTopRightRadius: radius.lg,
    paddingHorizontal: spacing.md,
    paddingTop: spacing.lg,
    paddingBottom: spacing.sm,
  },
  low: { maxHeight: "60%" },
  full: { height: "100%" },
  title: { fontSize: fontSize.lg, fontWeight: "700" },
  shrinking: { flexGrow: 0, flexShrink: 1 },
  /** Many buttons in large letters leave the text a part of the sheet. */
  filling: { flex: 1, minHeight: "35%" },
  foot: { flexGrow: 0 },
  wholeFoot: { flexGrow: 0, flexShrink: 0 },
  content: { gap: 12 },
  paragraph: { lineHeight: 24 },
  close: {
    minHeight: minTouchTarget,
    alignItems: "center",
    justifyContent: "center",
    borderRadius: radius.md,
  },
  closeText: { fontWeight: "700", textAlign: "center" },
  info: { minWidth: 44, minHeight: 44, alignItems: "center", justifyContent: "center" },
  ring: {
    width: 22,
    height: 22,
    alignItems: "center",
    justifyContent: "center",
    borderWidth: 1.5,
    borderRadius: 11,
  },
  letter: { fontSize: 15, lineHeight: 19, fontWeight: "700" },
  pressed: { opacity: 0.6 },
  chip: { borderRadius: radius.sm, paddingVertical: 6 },
  chipButton: { minHeight: 44 },
  chipLabel: { flexShrink: 1, fontSize: fontSize.sm, fontWeight: "600" },
  note: { flexDirection: "row", flexWrap: "wrap", alignItems: "center", columnGap: spacing.sm },
  noteLabel: { flexShrink: 1 },
  /** With large letters it gets a line of its own. */
  noteStart: { flexGrow: 1, flexBasis: 130, flexDirection: "row", alignItems: "center", gap: spacing.sm },
  noteText: { flex: 1, minWidth: 0 },
  more: { fontWeight: "600" },
});
