import { Children, type ReactNode, useRef } from "react";
import { ScrollView, StyleSheet, View, type ViewProps } from "react-native";
import { spacing } from "../theme/tokens";

interface PageAndBannerProps extends Pick<ViewProps, "style"> {
  /** Messages that are in sight however far the page is scrolled. */
  banner?: ReactNode;
  /** The page, which takes the room that is left. */
  children: ReactNode;
}

/** A page with messages below it. They scroll before they take more than half of the room for both. */
export function PageAndBanner({ banner, style, children }: PageAndBannerProps) {
  const messages = Children.toArray(banner);
  const scroller = useRef<ScrollView>(null);
  // The most urgent messages are on top, and new ones may come there.
  const showTop = () => scroller.current?.scrollTo({ y: 0, animated: false });
  return (
    <View style={style}>
      <View style={styles.both}>
        <View style={styles.page}>{children}</View>
        {messages.length > 0 && (
          <ScrollView
            ref={scroller}
            onContentSizeChange={showTop}
            keyboardShouldPersistTaps="handled"
            persistentScrollbar
            style={styles.banner}
            contentContainerStyle={styles.messages}
          >
            {messages}
          </ScrollView>
        )}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  /** As high as the view around it, by whose height Android reckons the page's half. */
  both: { flex: 1 },
  page: { flex: 1, minHeight: "50%" },
  banner: { flexGrow: 0 },
  messages: { gap: spacing.xs, paddingHorizontal: spacing.md, paddingVertical: spacing.xs },
});
