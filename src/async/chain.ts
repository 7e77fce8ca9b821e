export type Chain = <Result>(step: () => Result | Promise<Result>) => Promise<Result>;

/**
 * Runs steps one after another. A failed step rejects its own caller only; the next one still runs. A step that waits
 * for a later one never ends, so tests fail in which one does (`testing/watch-chains.ts`).
 */
export function createChain(): Chain {
  let last: Promise<unknown> = Promise.resolve();
  return (step) => {
    const result = last.then(step);
    last = result.catch(() => undefined);
    return result;
  };
}
