import { type Clock } from "./clock";

/** Runs `action` again and again, `ms` apart, until the returned function is called. */
export function every(clock: Clock, ms: number, action: () => void): () => void {
  const again = () => {
    cancel = clock.after(ms, again);
    action();
  };
  let cancel = clock.after(ms, again);
  return () => cancel();
}
