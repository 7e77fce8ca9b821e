import { AsyncLocalStorage } from "node:async_hooks";
import { setImmediate as nextTurn } from "node:timers/promises";
import { type Chain, type createChain } from "../chain";

/** How long a step may take to end once nothing keeps it waiting, in turns of the event loop. */
const TURNS = 100;

interface Step {
  chain: Chain;
  isOver: boolean;
  /** The step in whose course this one was asked for, until this one is over. */
  askedBy: Step | undefined;
}

/** The step whose course the code is in. */
const current = new AsyncLocalStorage<Step>();
/** Steps that were asked for in the course of an earlier one of their chain, which must end before they begin. */
const later = new Set<{ earlier: Step; fail: (error: Error) => void; error: Error }>();

function watch(chain: Chain): Chain {
  return (work) => {
    const step: Step = { chain, isOver: false, askedBy: current.getStore() };
    const result = chain(() => current.run(step, work));
    const end = () => void Object.assign(step, { isOver: true, askedBy: undefined });
    result.then(end, end);

    let earlier = step.askedBy;
    while (earlier && (earlier.isOver || earlier.chain !== chain)) earlier = earlier.askedBy;
    if (!earlier) return result;
    const error = new Error("A step waits for a later one of its own chain");
    return new Promise((resolve, reject) => {
      later.add({ earlier, fail: reject, error });
      result.then(resolve, reject);
    });
  };
}

/**
 * Fails if a step waits for a later one of its own chain, since neither would ever end. To find out, the later one
 * fails: only a step that has waited for it ends then.
 */
export async function checkChains(): Promise<void> {
  const asked = [...later];
  later.clear();
  for (const { earlier, fail, error } of asked) {
    if (earlier.isOver) continue;
    fail(error);
    for (let turn = 0; turn < TURNS; turn += 1) await nextTurn();
    if (earlier.isOver) throw error;
  }
}

jest.doMock("../chain", () => {
  const actual = jest.requireActual<{ createChain: typeof createChain }>("../chain");
  return { createChain: () => watch(actual.createChain()) };
});
afterEach(checkChains);
