import { createWarmupController, type WarmupProbeAnswer } from "./warm-up-controller.ts";
import { type WarmupState } from "./warm-up.ts";

/** A controller whose probes are answered by hand and whose time passes by hand. */
function begin() {
  const probes: { answer: (answer: WarmupProbeAnswer) => Promise<void>; fail: () => Promise<void> }[] = [];
  const controller = createWarmupController({
    probe: () =>
      new Promise((resolve, reject) => {
        probes.push({
          answer: async (answer) => {
            resolve(answer);
            await jest.advanceTimersByTimeAsync(0);
          },
          fail: async () => {
            reject(new Error("offline"));
            await jest.advanceTimersByTimeAsync(0);
          },
        });
      }),
  });
  const phases: WarmupState["phase"][] = [];
  controller.subscribe(({ phase }) => phases.push(phase));
  return { controller, probes, phases };
}

const waking = (retryAfterSeconds: number) => ({ status: "waking", retryAfterSeconds }) as const;

beforeEach(() => jest.useFakeTimers({ now: 1_000_000 }));
afterEach(() => jest.useRealTimers());

test("a check asks once and tells each change", async () => {
  const { controller, probes, phases } = begin();
  controller.start();
  controller.start();
  await probes[0]!.answer({ status: "ready" });
  expect(phases).toEqual(["checking", "ready"]);
  expect(probes).toHaveLength(1);
  expect(jest.getTimerCount()).toBe(0);
});

test.each([
  [30, 10_000],
  [5, 5_000],
  [0.2, 1_000],
  [NaN, 1_000],
])("a server that asks for %p s is asked again after %i ms", async (seconds, delay) => {
  const { controller, probes, phases } = begin();
  controller.start();
  await probes[0]!.answer(waking(seconds));
  expect(phases).toEqual(["checking", "waking"]);
  await jest.advanceTimersByTimeAsync(delay - 1);
  expect(probes).toHaveLength(1);
  await jest.advanceTimersByTimeAsync(1);
  expect(probes).toHaveLength(2);
});

test("after a minute the wait is slow and nothing runs until the user retries", async () => {
  const { controller, probes, phases } = begin();
  controller.reportWaking(1);
  await jest.advanceTimersByTimeAsync(59_999);
  expect(controller.getState().phase).toBe("waking");
  await jest.advanceTimersByTimeAsync(1);
  expect(phases).toEqual(["waking", "slow"]);
  await probes[0]!.answer(waking(1));
  expect(jest.getTimerCount()).toBe(0);
  controller.retry();
  expect(phases.at(-1)).toBe("checking");
  expect(probes).toHaveLength(2);
});

test("a failed probe ends a check, but a wait goes on", async () => {
  const { controller, probes } = begin();
  controller.start();
  await probes[0]!.fail();
  expect(controller.getState().phase).toBe("idle");
  controller.reportWaking(1);
  await jest.advanceTimersByTimeAsync(1_000);
  await probes[1]!.fail();
  await jest.advanceTimersByTimeAsync(2_999);
  expect(probes).toHaveLength(2);
  await jest.advanceTimersByTimeAsync(1);
  expect(probes).toHaveLength(3);
});

test("an answer from before the last check is dropped, and the new check asks as soon as it is in", async () => {
  const { controller, probes } = begin();
  controller.start();
  controller.reportOk();
  controller.start();
  expect(probes).toHaveLength(1);
  await probes[0]!.answer(waking(5));
  expect(controller.getState().phase).toBe("checking");
  expect(probes).toHaveLength(2);
});

test("a probe that is out when a request reports the waking database still counts", async () => {
  const { controller, probes } = begin();
  controller.start();
  controller.reportWaking(5);
  await probes[0]!.answer({ status: "ready" });
  expect(controller.getState().phase).toBe("ready");
});

test("a listener that fails does not stop the wait", async () => {
  const { controller, probes } = begin();
  const stop = controller.subscribe(() => {
    throw new Error("screen is gone");
  });
  expect(() => controller.reportWaking(1)).toThrow("screen is gone");
  stop();
  await jest.advanceTimersByTimeAsync(1_000);
  expect(probes).toHaveLength(1);
});

test("nothing happens after the end", async () => {
  const { controller, probes, phases } = begin();
  controller.start();
  controller.dispose();
  await probes[0]!.answer({ status: "ready" });
  controller.start();
  controller.reportWaking(1);
  expect([phases, probes.length, jest.getTimerCount()]).toEqual([["checking"], 1, 0]);

  const waiting = begin();
  waiting.controller.reportWaking(1);
  waiting.controller.dispose();
  expect(jest.getTimerCount()).toBe(0);
});
