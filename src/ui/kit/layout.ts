import { StyleSheet } from "react-native";
import { spacing } from "../theme/tokens";

const row = { flexDirection: "row", alignItems: "center", gap: spacing.sm } as const;

export const layout = StyleSheet.create({
  row,
  wrap: { ...row, flexWrap: "wrap" },
  /** Takes the space that is left and may become narrower than its content. */
  grow: { flex: 1, minWidth: 0 },
  /** The rest of a row that wraps, or a row of its own where the words would not fit beside the others. */
  rest: { flexGrow: 1, flexShrink: 1 },
  stack: { gap: spacing.sm },
  /** An equal share of the row. */
  half: { flex: 1 },
});
