import { type Clock } from "../../async/clock";

/**
 * The timers of one process. In the background Android lets them stand still, and those that are overdue run once the
 * app is back.
 */
export function createProcessTimers(world: Clock, isAwake: () => boolean) {
  const cancels = new Set<() => void>();
  const overdue = new Set<() => void>();
  let isOver = false;

  const after = (ms: number, action: () => void) => {
    if (isOver) return () => {};
    const run = () => {
      if (!isAwake()) return void overdue.add(run);
      cancel();
      action();
    };
    const stop = world.after(ms, run);
    const cancel = () => {
      stop();
      overdue.delete(run);
      cancels.delete(cancel);
    };
    cancels.add(cancel);
    return cancel;
  };

  return {
    clock: { now: world.now, after } satisfies Clock,
    /** To be called when the process may run again. */
    catchUp: () => {
      for (const run of [...overdue]) if (overdue.has(run)) run();
    },
    end: () => {
      isOver = true;
      for (const cancel of [...cancels]) cancel();
    },
  };
}
