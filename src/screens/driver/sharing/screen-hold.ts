import { fallBackTo } from "../../../async/ignore";
import { type Tracking } from "../../../tracking/create";

/** Keeps the phone's screen on until the last one who wants it is gone: two screens may show the same offer. */
export function createScreenHold({ keepScreenOn }: Pick<Tracking["native"], "keepScreenOn">) {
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
