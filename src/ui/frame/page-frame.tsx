import { type ReactNode } from "react";
import { KeyboardAvoidingView, StyleSheet } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { DirectedView } from "../theme/directed-view";
import { useTheme } from "../theme/theme";

interface PageFrameProps {
  /** Where the page itself keeps clear of the phone's bars. */
  edges: readonly ("top" | "bottom")[];
  /** It is a sheet that begins below the phone's upper bar. */
  onSheet?: boolean;
  children: ReactNode;
}

/** What a whole page stands in. It ends above the keyboard, which on Android would cover what is typed. */
export function PageFrame({ edges, onSheet = false, children }: PageFrameProps) {
  const palette = useTheme();
  // Known at once: `SafeAreaView` learns them late, and a page's first frame would lie under the phone's upper bar.
  const { top, bottom } = useSafeAreaInsets();
  const margins = {
    paddingTop: edges.includes("top") && !onSheet ? top : 0,
    paddingBottom: edges.includes("bottom") ? bottom : 0,
  };
  return (
    // The keyboard lifts a sheet up to the bar, while the frame takes the sheet's top for that of the screen.
    <KeyboardAvoidingView behavior="padding" keyboardVerticalOffset={onSheet ? top : 0} style={styles.fill}>
      <DirectedView role="main" style={[styles.fill, margins, { backgroundColor: palette.background }]}>
        {children}
      </DirectedView>
    </KeyboardAvoidingView>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
