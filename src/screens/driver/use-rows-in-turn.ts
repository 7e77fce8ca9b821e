import { useDeferredValue } from "react";

/** Returns the first rows of a long list at once, and all rows as soon as the first are drawn. */
export function useRowsInTurn<Row>(rows: readonly Row[], first: number): readonly Row[] {
  const all = useDeferredValue(true, false);
  return all ? rows : rows.slice(0, first);
}
