/*
 * Checks with a fixed clock how long the crash prompt waits before it reads the crashes again, and
 * which of several crashes it shows. Both functions work on plain rows and the given time, so no
 * app has to run.
 */
import { crashPromptPoll, shownCrash } from "./crash";

const NOW = 1_000_000;
/**
 * The default deadline equals NOW and so counts as run out. A row with just `pending: 1` has a
 * wait of 0 - 1,000,000, is due at once and gives 2,000 ms.
 */
const crash = (changes: object) => ({
  answer: null,
  deadline: NOW,
  pending: 0 as const,
  retry: 0,
  ...changes,
});

// The retry in 45,000 ms is capped by the idle delay of 30,000.
test.each([
  ["no crash", [], { delay: 30_000, flush: true }],
  ["a window that runs", [crash({ deadline: NOW + 12_400 })], { delay: 1_000, flush: false }],
  ["its last moment", [crash({ deadline: NOW + 400 })], { delay: 400, flush: false }],
  ["time up", [crash({ pending: 1 })], { delay: 2_000, flush: true }],
  ["a retry soon", [crash({ answer: "ok", pending: 1, retry: NOW + 7_000 })], { delay: 7_000, flush: false }],
  [
    "a retry later",
    [crash({ answer: "ok", pending: 1, retry: NOW + 45_000 })],
    { delay: 30_000, flush: false },
  ],
  ["all known", [crash({ answer: "ok" })], { delay: 30_000, flush: false }],
])("the prompt looks again after %s", (_name, crashes, poll) => {
  expect(crashPromptPoll(crashes, NOW)).toEqual(poll);
});

test("a crash without an answer is asked about before the one that the driver picked", () => {
  const [open, other, answered] = [
    { id: "open", answer: null },
    { id: "other", answer: null },
    { id: "answered", answer: "ok" as const },
  ];
  expect(shownCrash([open, other, answered], "other")).toBe(other);
  expect(shownCrash([open, answered], "answered")).toBe(open);
  // With all answered, the picked crash wins over the first.
  expect(shownCrash([{ id: "newer", answer: "ok" as const }, answered], "answered")).toBe(answered);
  expect(shownCrash([], "answered")).toBeNull();
});
