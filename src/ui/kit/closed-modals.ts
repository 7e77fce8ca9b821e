import { useLayoutEffect, useSyncExternalStore } from "react";
import { createState } from "../../async/state";

const { getState, subscribe, change } = createState({ count: 0 });

/**
 * How many sheets, questions and countdowns have closed so far, since a tap right after one has closed isn't meant for
 * the page behind it.
 */
export function useClosedModals(): number {
  return useSyncExternalStore(subscribe, closedModals, closedModals);
}

export function useCountedModal(open: boolean): void {
  useLayoutEffect(() => {
    if (!open) return;
    return () => change({ count: closedModals() + 1 });
  }, [open]);
}

function closedModals(): number {
  return getState().count;
}
