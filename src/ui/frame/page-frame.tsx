import { type ReactNode, useContext } from "react";
import { KeyboardAvoidingView, StyleSheet } from "react-native";
import { type Edge, SafeAreaInsetsContext, SafeAreaView } from "react-native-safe-area-context";
import { DirectedView } from "../theme/directed-view";
import { useTheme } from "../theme/theme";

interface PageFrameProps {
  /** Where the page itself keeps clear of the phone's bars. */
  edges: readonly Edge[];
  /** It is a sheet that begins below the phone's upper bar. */
  onSheet?: boolean;
  children: ReactNode;
}

/** What a whole page stands in. It ends above the keyboard, which on Android would cover what is typed. */
export function PageFrame({ edges, onSheet = false, children }: PageFrameProps) {
  const palette = useTheme();
  const insets = useContext(SafeAreaInsetsContext);
  // The keyboard lifts a sheet up to the bar, while the frame takes the sheet's top for that of the screen.
  const offset = onSheet ? insets?.top : 0;
  const kept = onSheet ? edges.filter((edge) => edge !== "top") : edges;
  return (
    <KeyboardAvoidingView behavior="padding" keyboardVerticalOffset={offset} style={styles.fill}>
      <SafeAreaView edges={kept} style={[styles.fill, { backgroundColor: palette.background }]}>
        <DirectedView role="main" style={styles.fill}>
          {children}
        </DirectedView>
      </SafeAreaView>
    </KeyboardAvoidingView>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
