import { useLayoutEffect, useSyncExternalStore } from "react";

/**
 * While the driver is being asked whether he had an accident, nothing may cover the question: whoever asks
 * holds the priority, and sheets and panels close.
 */
const holders = new Set<object>();
const listeners = new Set<() => void>();

export function useCrashCountdownPriority(active: boolean): void {
  // Before drawing, so that no sheet is seen above the question for even a moment.
  useLayoutEffect(() => {
    if (!active) return;
    const holder = {};
    holders.add(holder);
    notify();
    return () => {
      holders.delete(holder);
      notify();
    };
  }, [active]);
}

export function useCrashCountdownActive(): boolean {
  return useSyncExternalStore(subscribe, isActive, isActive);
}

function isActive(): boolean {
  return holders.size > 0;
}

function subscribe(listener: () => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

function notify(): void {
  for (const listener of [...listeners]) listener();
}
