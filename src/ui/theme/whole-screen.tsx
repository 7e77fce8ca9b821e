import { type ColorValue, StyleSheet, View } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { DirectedView, type DirectedViewProps } from "./directed-view";

export interface WholeScreenProps extends DirectedViewProps {
  /** The phone's bars of which the view keeps clear. */
  edges?: readonly ("top" | "bottom")[];
  /** The colours behind the phone's bars, for content beside a bar that has another colour than the page. */
  barColors?: { top?: ColorValue; bottom?: ColorValue };
}

const BOTH = ["top", "bottom"] as const;

/**
 * Fills the screen between the phone's bars from its first frame on. `SafeAreaView` learns the bars' heights late, so
 * its content would begin behind them and jump.
 */
export function WholeScreen({ edges = BOTH, barColors, style, children, ...props }: WholeScreenProps) {
  const insets = useSafeAreaInsets();
  const top = edges.includes("top") ? insets.top : 0;
  const bottom = edges.includes("bottom") ? insets.bottom : 0;
  return (
    <DirectedView {...props} style={[{ flex: 1 }, style, { paddingTop: top, paddingBottom: bottom }]}>
      {children}
      <View style={[styles.strip, { top: 0, height: top, backgroundColor: barColors?.top }]} />
      <View style={[styles.strip, { bottom: 0, height: bottom, backgroundColor: barColors?.bottom }]} />
    </DirectedView>
  );
}

const styles = StyleSheet.create({ strip: { position: "absolute", left: 0, right: 0 } });
