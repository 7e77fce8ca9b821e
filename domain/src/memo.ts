/**
 * Remembers what a pure function made of a text, for texts that come again and again. A full memory is emptied
 * whole, which costs less than keeping count of who was asked for last. Callers share the results: read only.
 */
export function memoized<Result>(
  read: (text: string) => Result,
  capacity = 50_000,
): (text: string) => Result {
  const known = new Map<string, Result>();
  return (text) => {
    if (known.has(text)) return known.get(text)!;
    const result = read(text);
    if (known.size >= capacity) known.clear();
    known.set(text, result);
    return result;
  };
}
