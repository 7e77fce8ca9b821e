import { StyleSheet } from "react-native";
import { spacing } from "../theme/tokens";

const row = { flexDirection: "row", alignItems: "center", gap: spacing.sm } as const;

export const layout = StyleSheet.create({
  row,
  wrap: { ...row, flexWrap: "wrap" },
  /** Takes the space that is left and may become narrower than its content. */
  grow: { flex: 1, minWidth: 0 },
  /**
   * The rest of a row that wraps, or a row of its own where the words would not fit beside the others. It must not
   * shrink, or on a phone it begins with no width at all, and the row never wraps.
   */
  rest: { flexGrow: 1, maxWidth: "100%" },
  stack: { gap: spacing.sm },
  /** An equal share of the row. */
  half: { flex: 1 },
});
