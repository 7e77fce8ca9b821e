import { createState } from "../async/state";

export type SavesInFlight = ReturnType<typeof createSavesInFlight>;

/** The stops whose closing is being saved, also by a page that has gone since. */
export function createSavesInFlight() {
  const { getState, subscribe, change } = createState<Record<string, boolean>>({});
  return {
    subscribe,
    has: (key: string) => getState()[key] === true,
    add: (key: string) => change({ [key]: true }),
    remove: (key: string) => change({ [key]: false }),
  };
}
