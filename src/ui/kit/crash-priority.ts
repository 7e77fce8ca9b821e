import { useLayoutEffect, useSyncExternalStore } from "react";
import { createState } from "../../async/state";

/**
 * While the driver is being asked whether he had an accident, nothing may cover the question. So the question holds the
 * priority, and sheets and panels close.
 */
const { getState, subscribe, change } = createState({ holders: 0 });

export function useCrashCountdownPriority(active: boolean): void {
  // A layout effect runs before drawing, so that no sheet is seen above the question for even a moment.
  useLayoutEffect(() => {
    if (!active) return;
    addHolders(1);
    return () => addHolders(-1);
  }, [active]);
}

export function useCrashCountdownActive(): boolean {
  return useSyncExternalStore(subscribe, isActive, isActive);
}

function isActive(): boolean {
  return getState().holders > 0;
}

function addHolders(count: number): void {
  change({ holders: getState().holders + count });
}
