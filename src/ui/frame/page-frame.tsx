import { type ReactNode } from "react";
import { KeyboardAvoidingView, StyleSheet } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { useTheme } from "../theme/theme";
import { WholeScreen } from "../theme/whole-screen";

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
  const { top } = useSafeAreaInsets();
  const kept = onSheet ? edges.filter((edge) => edge !== "top") : edges;
  return (
    // The keyboard lifts a sheet up to the bar, while the frame takes the sheet's top for that of the screen.
    <KeyboardAvoidingView behavior="padding" keyboardVerticalOffset={onSheet ? top : 0} style={styles.fill}>
      <WholeScreen role="main" edges={kept} style={{ backgroundColor: palette.background }}>
        {children}
      </WholeScreen>
    </KeyboardAvoidingView>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
