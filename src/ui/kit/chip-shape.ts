import { StyleSheet } from "react-native";

/** A chip is as wide as its content, whether it stands in a row or in a column: its line sees to that. */
export const chipShape = StyleSheet.create({
  line: { flexDirection: "row", flexShrink: 1, maxWidth: "100%" },
  content: { flexDirection: "row", alignItems: "center", flexShrink: 1, gap: 6, paddingHorizontal: 10 },
});
