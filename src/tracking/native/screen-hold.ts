import { fallBackTo } from "../../async/ignore";

/** Keeps the phone's screen on until every holder has let go, since two screens may show the same offer. */
export function createScreenHold(keepScreenOn: (on: boolean) => Promise<boolean>) {
  const holders = new Set<object>();

  /** True once the phone has done it. */
  return async (holder: object, on: boolean): Promise<boolean> => {
    if (on) holders.add(holder);
    else holders.delete(holder);
    const done = await keepScreenOn(holders.size > 0).catch(fallBackTo(false));
    if (!done) holders.delete(holder);
    return done;
  };
}
