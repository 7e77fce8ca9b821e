import { type DriverRuntime } from "./runtime";

/** Settles once the runtime shows what the phone has stored, or that this can't be read. */
export function whenRead({
  getSnapshot,
  subscribe,
}: Pick<DriverRuntime, "getSnapshot" | "subscribe">): Promise<void> {
  return new Promise((resolve) => {
    const look = () => {
      if (!getSnapshot().ready) return;
      stop();
      resolve();
    };
    const stop = subscribe(look);
    look();
  });
}
