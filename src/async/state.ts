/**
 * A record that is replaced, never changed in place, and whose every change the listeners hear of at once. Values that
 * are there already are no change.
 */
export function createState<State extends object>(initial: State) {
  const listeners = new Set<() => void>();
  let state = initial;
  return {
    getState: (): State => state,
    subscribe: (listener: () => void) => {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
    change: (changes: Partial<State>) => {
      const fields = Object.keys(changes) as (keyof State)[];
      if (fields.every((field) => changes[field] === state[field])) return;
      state = { ...state, ...changes };
      for (const listener of [...listeners]) listener();
    },
  };
}
