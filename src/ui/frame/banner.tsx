import { type ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { spacing } from "../theme/tokens";

/** Stands between a page and its footer, in sight wherever the page is. */
export function Banner({ children }: { children: ReactNode }) {
  return children ? <View style={styles.banner}>{children}</View> : null;
}

const styles = StyleSheet.create({
  banner: { paddingHorizontal: spacing.md, paddingVertical: spacing.xs },
});
