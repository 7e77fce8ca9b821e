import { useDeferredValue } from "react";

/** The first rows of a long list at once, and all as soon as these are on show. */
export function useRowsInTurn<Row>(rows: readonly Row[], first: number): readonly Row[] {
  const all = useDeferredValue(true, false);
  return all ? rows : rows.slice(0, first);
}
