/** Callers with the same key share the run that is under way; a later call starts a new one. */
export function createSingleFlight<Key, Result>(run: (key: Key) => Promise<Result>) {
  const running = new Map<Key, Promise<Result>>();
  return (key: Key): Promise<Result> => {
    const shared = running.get(key);
    if (shared) return shared;
    const started = run(key).finally(() => {
      if (running.get(key) === started) running.delete(key);
    });
    running.set(key, started);
    return started;
  };
}
