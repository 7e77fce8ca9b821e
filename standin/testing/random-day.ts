import { faults } from "../misbehaviour";

/** Something that may come about at any moment of a played day; the weightier, the more often. */
export type Happening = readonly [weight: number, name: string, happen: () => unknown];

export function choose(happenings: readonly Happening[], random: () => number): Happening {
  let left = random() * happenings.reduce((sum, [weight]) => sum + weight, 0);
  return happenings.find(([weight]) => (left -= weight) < 0)!;
}

/** What every request may meet. */
export const troubles = [
  faults.failing(),
  faults.failing(502),
  faults.cutOff,
  faults.unreachable,
  faults.silent,
  faults.slow(20_000),
  faults.signedOut,
  faults.busy(40),
  faults.waking(7),
  faults.blocked,
];

/** Lets work go on by a few steps, so that what comes next meets it half way. */
export async function microtasks(count: number): Promise<void> {
  for (let left = count; left > 0; left -= 1) await Promise.resolve();
}

export async function turns(count: number): Promise<void> {
  for (let left = count; left > 0; left -= 1) await new Promise((resolve) => setImmediate(resolve));
}

/** Plays so many days, or what DAYS and FIRST_DAY ask for. A day that fails is told with its number and story. */
export async function playDays(
  count: number,
  playDay: (seed: number, story: string[]) => Promise<void>,
): Promise<void> {
  const first = Number(process.env.FIRST_DAY ?? 1);
  for (let seed = first; seed < first + Number(process.env.DAYS ?? count); seed += 1) {
    const story: string[] = [];
    try {
      await playDay(seed, story);
    } catch (error) {
      const reason = error instanceof Error ? error.stack : String(error);
      throw new Error(`Day ${seed}: ${reason}\n${story.join("\n")}`);
    }
  }
}
