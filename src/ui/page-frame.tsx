import { type ReactNode } from "react";
import { KeyboardAvoidingView, StyleSheet } from "react-native";
import { type Edge, SafeAreaView } from "react-native-safe-area-context";
import { DirectedView } from "./directed-view";
import { useTheme } from "./theme";

interface PageFrameProps {
  /** Where the page itself keeps clear of the phone's bars. */
  edges: readonly Edge[];
  children: ReactNode;
}

/** What a whole page stands in. It ends above the keyboard, which on Android would cover what is typed. */
export function PageFrame({ edges, children }: PageFrameProps) {
  const palette = useTheme();
  return (
    <KeyboardAvoidingView behavior="padding" style={styles.fill}>
      <SafeAreaView edges={edges} style={[styles.fill, { backgroundColor: palette.background }]}>
        <DirectedView role="main" style={styles.fill}>
          {children}
        </DirectedView>
      </SafeAreaView>
    </KeyboardAvoidingView>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
