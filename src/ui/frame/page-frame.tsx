import { type ReactNode } from "react";
import { KeyboardAvoidingView, StyleSheet } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { useTheme } from "../theme/theme";
import { WholeScreen, type WholeScreenProps } from "../theme/whole-screen";

interface PageFrameProps extends Pick<WholeScreenProps, "barColors"> {
  /** The phone's bars of which the page itself keeps clear. */
  edges: readonly ("top" | "bottom")[];
  /** Whether the page is a sheet that begins below the phone's upper bar. */
  onSheet?: boolean;
  children: ReactNode;
}

/** The frame of a whole page. It ends above the keyboard, which on Android would otherwise cover what is typed. */
export function PageFrame({ edges, barColors, onSheet = false, children }: PageFrameProps) {
  const palette = useTheme();
  const { top, bottom } = useSafeAreaInsets();
  const kept = onSheet ? edges.filter((edge) => edge !== "top") : edges;
  return (
    <WholeScreen
      role="main"
      edges={kept}
      barColors={barColors}
      style={{ backgroundColor: palette.background }}
    >
      <KeyboardAvoidingView
        behavior="padding"
        // Tells the frame where a sheet begins on the screen once the keyboard has lifted it, since the frame can't
        // know.
        keyboardVerticalOffset={onSheet ? top + bottom : 0}
        style={styles.fill}
      >
        {children}
      </KeyboardAvoidingView>
    </WholeScreen>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
