import { saudiToday } from "../i18n/display";
import { type DriverSnapshot } from "./types";

export type SnapshotStore = ReturnType<typeof createSnapshotStore>;

/** Keeps the latest snapshot and tells the screens of each new one. */
export function createSnapshotStore(now: number) {
  const listeners = new Set<() => void>();
  let current: DriverSnapshot = {
    ready: false,
    storageOk: true,
    today: saudiToday(now),
    days: {},
    refreshing: false,
    loadError: null,
    forbidden: false,
    authRequired: false,
    online: true,
    syncing: false,
    syncFailed: false,
    pending: [],
    rejected: [],
    unreadable: 0,
    others: 0,
    lastSyncAt: null,
    clock: now,
    clockWrong: false,
  };
  return {
    get: (): DriverSnapshot => current,
    set(changes: Partial<DriverSnapshot>): void {
      const fields = Object.keys(changes) as (keyof DriverSnapshot)[];
      if (fields.every((field) => changes[field] === current[field])) return;
      current = { ...current, ...changes };
      for (const listener of [...listeners]) listener();
    },
    subscribe(listener: () => void): () => void {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
  };
}

/** The former list when it holds the same rows, so that screens need not lay out their trips again. */
export function keepSame<Item>(former: readonly Item[], next: readonly Item[]): readonly Item[] {
  const same = former.length === next.length && next.every((item, index) => item === former[index]);
  return same ? former : next;
}
