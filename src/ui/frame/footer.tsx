import { type ReactNode, useRef } from "react";
import { ScrollView, StyleSheet } from "react-native";
import { sheetShadow } from "../theme/shadow";
import { useTheme } from "../theme/theme";
import { spacing } from "../theme/tokens";

interface FooterProps {
  /** Out of sight, and as it was when it comes back. */
  hidden?: boolean;
  children: ReactNode;
}

/** What stands below a page that scrolls. With large letters it may be higher than what the header leaves. */
export function Footer({ hidden = false, children }: FooterProps) {
  const palette = useTheme();
  const scroller = useRef<ScrollView>(null);
  // What joins it stands at its top, some of it only for seconds.
  const showTop = () => scroller.current?.scrollTo({ y: 0, animated: false });
  return (
    <ScrollView
      ref={scroller}
      onContentSizeChange={showTop}
      keyboardShouldPersistTaps="handled"
      // Tells that there are more answers below.
      persistentScrollbar
      style={[
        styles.footer,
        sheetShadow,
        { backgroundColor: palette.surface, borderTopColor: palette.border },
        hidden && styles.hidden,
      ]}
      contentContainerStyle={styles.content}
    >
      {children}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  footer: { flexGrow: 0, borderTopWidth: StyleSheet.hairlineWidth },
  hidden: { display: "none" },
  content: { padding: spacing.md, gap: spacing.sm },
});
