import { DatabaseWakingErrorSchema, warmupReducer, type WarmupEvent, type WarmupState } from "./warm-up.ts";

const states: Record<WarmupState["phase"], WarmupState> = {
  idle: { phase: "idle", since: null, nextProbeAt: null },
  checking: { phase: "checking", since: 1_000, nextProbeAt: null },
  waking: { phase: "waking", since: 1_000, nextProbeAt: 2_000 },
  slow: { phase: "slow", since: 1_000, nextProbeAt: null },
  ready: { phase: "ready", since: null, nextProbeAt: null },
};

/** Phases after the event from idle, checking, waking, slow and ready; "same" is the very same record. */
test.each<[WarmupEvent["type"], string]>([
  ["start", "checking same same checking checking"],
  ["retry", "same same same checking same"],
  ["reset", "idle idle idle idle idle"],
  ["request-ok", "same ready ready ready same"],
  ["request-waking", "waking waking same same waking"],
  ["probe-ready", "same ready ready ready same"],
  ["probe-waking", "same waking waking same same"],
  ["probe-failed", "same idle waking same same"],
  ["tick", "same same same same same"],
])("%s leads to %s", (type, expected) => {
  const event = { type, at: 5_000, retryAfterSeconds: 5 } as WarmupEvent;
  const after = Object.values(states).map((state) => {
    const next = warmupReducer(state, event);
    return next === state ? "same" : next.phase;
  });
  expect(after.join(" ")).toBe(expected);
});

test("a wait is slow from a minute after its first answer", () => {
  const answer = (at: number) =>
    warmupReducer(states.waking, { type: "probe-waking", at, retryAfterSeconds: 5 });
  expect(answer(60_999)).toEqual({ phase: "waking", since: 1_000, nextProbeAt: 65_999 });
  expect(answer(61_000)).toEqual({ phase: "slow", since: 1_000, nextProbeAt: null });
});

test("the waking answer must say when to come back", () => {
  const body = (details?: unknown) => ({ error: { code: "database_waking", message: "Starting", details } });
  const passes = (details?: unknown) => DatabaseWakingErrorSchema.safeParse(body(details)).success;
  expect(passes({ retryAfterSeconds: 5 })).toBe(true);
  expect([undefined, {}, { retryAfterSeconds: 0 }, { retryAfterSeconds: 1.5 }].some(passes)).toBe(false);
});
