import { clip } from "./clip.ts";
import { memoized } from "./memo.ts";
import { canMoveBy } from "./transitions.ts";

test.each([
  ["كوع", 2, "كو"],
  ["a😀b", 2, "a"],
  ["a😀b", 3, "a😀"],
  ["a😀", 9, "a😀"],
  ["", 3, ""],
])("%j is clipped to %d units as %j", (text, length, clipped) => {
  expect(clip(text, length)).toBe(clipped);
});

test("a memo asks once, also for nothing, and forgets everything when it is full", () => {
  const read = jest.fn((text: string) => (text === "" ? undefined : text.length));
  const length = memoized(read, 2);
  expect([length("ab"), length(""), length("ab"), length("")]).toEqual([2, undefined, 2, undefined]);
  expect(read).toHaveBeenCalledTimes(2);
  length("abc");
  length("ab");
  expect(read).toHaveBeenCalledTimes(4);
});

test("only listed moves are allowed", () => {
  const canMove = canMoveBy<string>({ new: ["planned"], planned: ["new"], done: [] });
  expect([canMove("new", "planned"), canMove("new", "done"), canMove("done", "new")]).toEqual([
    true,
    false,
    false,
  ]);
  expect(canMove("constructor", "new")).toBe(false);
});
