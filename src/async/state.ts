/** A record that is replaced, never changed in place, and whose every change the listeners hear of at once. */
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
      state = { ...state, ...changes };
      for (const listener of [...listeners]) listener();
    },
  };
}
