import { type ReactNode, useRef } from "react";
import { ScrollView, StyleSheet } from "react-native";
import { sheetShadow } from "../theme/shadow";
import { useTheme } from "../theme/theme";
import { spacing } from "../theme/tokens";

interface FooterProps {
  /** Whether the footer is out of sight; it comes back as it was. */
  hidden?: boolean;
  children: ReactNode;
}

/**
 * The part of a screen below the page that scrolls. The footer scrolls, too, since with large letters it may be higher
 * than the room that the header leaves.
 */
export function Footer({ hidden = false, children }: FooterProps) {
  const palette = useTheme();
  const scroller = useRef<ScrollView>(null);
  // Shows the footer's top whenever its content changes, since new parts appear there, some only for seconds.
  const showTop = () => scroller.current?.scrollTo({ y: 0, animated: false });
  return (
    <ScrollView
      ref={scroller}
      onContentSizeChange={showTop}
      keyboardShouldPersistTaps="handled"
      // The scroll bar stays in sight, to tell that there are more answers below.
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
