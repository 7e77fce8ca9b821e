import { createState } from "../async/state";
import { saudiToday } from "../i18n/saudi-time";
import { type DriverSnapshot } from "./types";

export type SnapshotStore = ReturnType<typeof createSnapshotStore>;

/** Keeps the latest snapshot and tells the screens of each new one. */
export function createSnapshotStore(now: number) {
  const { getState, subscribe, change } = createState<DriverSnapshot>({
    ready: false,
    storageOk: true,
    damaged: false,
    readOrders: {},
    today: saudiToday(now),
    days: {},
    refreshing: false,
    loadError: null,
    forbidden: false,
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
  });
  return {
    get: getState,
    subscribe,
    /** Whether it shows what is stored. Before that nothing is sent, and the driver can do nothing. */
    isOpen: () => getState().ready && getState().storageOk,
    set: change,
  };
}

/** The former list when it holds the same rows, so that screens need not lay out their trips again. */
export function keepSame<Item>(former: readonly Item[], next: readonly Item[]): readonly Item[] {
  const same = former.length === next.length && next.every((item, index) => item === former[index]);
  return same ? former : next;
}
