import {
  createContext,
  type ReactNode,
  type RefObject,
  useContext,
  useEffect,
  useEffectEvent,
  useRef,
} from "react";
import { Pressable, ScrollView, StyleSheet, View, type ViewProps } from "react-native";
import { useT } from "../theme/i18n";
import { sheetShadow } from "../theme/shadow";
import { useTheme } from "../theme/theme";
import { minTouchTarget, radius, spacing } from "../theme/tokens";
import { BottomModal } from "./bottom-modal";
import { useCrashCountdownActive } from "./crash-priority";
import { TextAsWritten } from "./text";

export interface BottomSheetProps {
  visible: boolean;
  title: string;
  /** Each line is a paragraph. */
  body?: string;
  /** Whether the body's lines can be copied. */
  selectable?: boolean;
  onClose(): void;
  fullHeight?: boolean;
  children?: ReactNode;
  /** Shown in place of the Close button. */
  footer?: ReactNode;
  /** Buttons above the footer. */
  actions?: ReactNode;
}

const Start = createContext<RefObject<View | null> | null>(null);

/** The part of a sheet's content at which the sheet opens. */
export function SheetStart(props: ViewProps) {
  return <View {...props} ref={useContext(Start)} />;
}

export function BottomSheet({
  visible,
  title,
  body = "",
  selectable,
  onClose,
  fullHeight = false,
  children,
  footer,
  actions,
}: BottomSheetProps) {
  const palette = useTheme();
  const countdown = useCrashCountdownActive();
  const text = useRef<ScrollView>(null);
  const start = useRef<View>(null);
  const showStart = () => start.current?.measure((_x, y) => text.current?.scrollTo({ y, animated: false }));
  const giveWay = useEffectEvent(onClose);
  useEffect(() => {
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
        <TextAsWritten heading size="lg" weight="700">
          {title}
        </TextAsWritten>
        <ScrollView
          ref={text}
          onContentSizeChange={showStart}
          // Once the reader scrolls, the sheet doesn't go back to its start any more.
          onScrollBeginDrag={() => (start.current = null)}
          persistentScrollbar
          style={fullHeight ? styles.filling : styles.shrinking}
          contentContainerStyle={styles.content}
          keyboardShouldPersistTaps="handled"
        >
          {body
            .split("\n")
            .filter((line) => line.trim() !== "")
            .map((line, index) => (
              <TextAsWritten key={index} selectable={selectable}>
                {line}
              </TextAsWritten>
            ))}
          <Start value={start}>{children}</Start>
        </ScrollView>
        <ScrollView
          style={fullHeight ? styles.foot : styles.wholeFoot}
          contentContainerStyle={styles.content}
          keyboardShouldPersistTaps="handled"
        >
          {actions}
          {footer ?? <CloseButton onPress={onClose} />}
        </ScrollView>
      </View>
    </BottomModal>
  );
}

function CloseButton({ onPress }: { onPress(): void }) {
  const palette = useTheme();
  const t = useT();
  return (
    <Pressable
      role="button"
      onPress={onPress}
      style={({ pressed }) => [styles.close, pressed && { backgroundColor: palette.subtle }]}
    >
      <TextAsWritten tone="primary" weight="700" style={styles.closeText}>
        {t("common.close")}
      </TextAsWritten>
    </Pressable>
  );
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
  shrinking: { flexGrow: 0, flexShrink: 1 },
  /** The text keeps a part of the sheet, even above many buttons in large letters. */
  filling: { flex: 1, minHeight: "35%" },
  foot: { flexGrow: 0 },
  wholeFoot: { flexGrow: 0, flexShrink: 0 },
  content: { gap: 12 },
  close: {
    minHeight: minTouchTarget,
    alignItems: "center",
    justifyContent: "center",
    borderRadius: radius.md,
  },
  closeText: { textAlign: "center" },
});
