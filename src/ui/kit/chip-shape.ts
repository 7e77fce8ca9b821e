import { StyleSheet } from "react-native";

/**
 * The layout of a chip. The line around its content keeps the chip as wide as that content, in a row and in a column.
 */
export const chipShape = StyleSheet.create({
  line: { flexDirection: "row", flexShrink: 1, maxWidth: "100%" },
  content: { flexDirection: "row", alignItems: "center", flexShrink: 1, gap: 6, paddingHorizontal: 10 },
});
