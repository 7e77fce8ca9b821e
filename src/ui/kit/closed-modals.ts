import { useLayoutEffect, useSyncExternalStore } from "react";
import { createState } from "../../async/state";

const { getState, subscribe, change } = createState({ count: 0 });

/** Counts what stood over a page or in its footer for a while: a tap right after that isn't meant for the page. */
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
