import { type Chain, createChain } from "./chain";
import { type Clock } from "./clock";
import { createSingleFlight } from "./single-flight";
import { checkChains } from "./testing/watch-chains";
import { TimeLimitError, withTimeLimit } from "./time-limit";

const tick = () => new Promise((resolve) => setImmediate(resolve));

test("a failed step rejects its own caller and the chain goes on in order", async () => {
  const chain = createChain();
  const seen: string[] = [];
  const slow = chain(async () => {
    await tick();
    seen.push("slow");
    throw new Error("no");
  });
  const next = chain(() => seen.push("next"));
  await expect(slow).rejects.toThrow("no");
  await next;
  expect(seen).toEqual(["slow", "next"]);
});

describe("a step of a chain", () => {
  const nothing = () => undefined;

  test.each<[string, (chain: Chain, other: Chain) => Promise<unknown>]>([
    ["for a later one", (chain) => chain(nothing)],
    ["for a later one that may fail", (chain) => chain(nothing).catch(nothing)],
    ["for another chain that waits for a later one", (chain, other) => other(() => chain(nothing))],
  ])("fails its test if it waits %s", async (_whom, wait) => {
    const chain = createChain();
    chain(() => wait(chain, createChain())).catch(nothing);
    await tick();
    await expect(checkChains()).rejects.toThrow("its own chain");
  });

  test("may ask for a later one while it waits for something else", async () => {
    const chain = createChain();
    void chain(() => {
      chain(nothing).catch(nothing);
      return new Promise(nothing);
    });
    await tick();
    await checkChains();
  });
});

test("a single flight is shared while it runs and started anew after a failure", async () => {
  let runs = 0;
  const load = createSingleFlight(async (day: string) => {
    runs += 1;
    await tick();
    if (runs === 1) throw new Error(day);
    return runs;
  });
  const both = [load("mon"), load("mon")];
  await expect(both[0]).rejects.toThrow("mon");
  await expect(both[1]).rejects.toThrow("mon");
  await expect(load("mon")).resolves.toBe(2);
});

describe("a time limit", () => {
  const timers: (() => void)[] = [];
  const clock: Clock = {
    now: () => 0,
    after: (_ms, action) => {
      timers.push(action);
      return () => void timers.splice(timers.indexOf(action), 1);
    },
  };

  test("ends work that does not listen and aborts work that does", async () => {
    let signal: AbortSignal | undefined;
    const result = withTimeLimit(clock, 10, (given) => {
      signal = given;
      return new Promise(() => undefined);
    });
    await tick();
    timers[0]?.();
    await expect(result).rejects.toThrow(TimeLimitError);
    expect(signal?.aborted).toBe(true);
    expect(timers).toHaveLength(0);
  });

  test("follows the caller's abort, also one that came before, and leaves no timer", async () => {
    const caller = new AbortController();
    const result = withTimeLimit(clock, 10, () => new Promise(() => undefined), { caller: caller.signal });
    caller.abort(new Error("left"));
    await expect(result).rejects.toThrow("left");
    await expect(withTimeLimit(clock, 10, async () => 1, { caller: caller.signal })).rejects.toThrow("left");
    await expect(withTimeLimit(clock, 10, async () => 1)).resolves.toBe(1);
    expect(timers).toHaveLength(0);
  });
});
