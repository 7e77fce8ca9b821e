import { type ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { spacing } from "../theme/tokens";

/** Messages between a page and its footer, in sight however far the page is scrolled. */
export function Banner({ children }: { children: ReactNode }) {
  return children ? <View style={styles.banner}>{children}</View> : null;
}

const styles = StyleSheet.create({
  banner: { paddingHorizontal: spacing.md, paddingVertical: spacing.xs },
});
