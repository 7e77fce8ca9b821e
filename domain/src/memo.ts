/**
 * Remembers what a pure function made of a text or a number, for those that come again and again. A full memory is
 * emptied whole, which costs less than keeping count of who was asked for last. Callers share the results: read only.
 */
export function memoized<Result, Key = string>(
  read: (key: Key) => Result,
  capacity = 50_000,
): (key: Key) => Result {
  const known = new Map<Key, Result>();
  return (key) => {
    if (known.has(key)) return known.get(key)!;
    const result = read(key);
    if (known.size >= capacity) known.clear();
    known.set(key, result);
    return result;
  };
}
