/*
 * Checks how the message lists of two pages are merged into one.
 */
import { type WorkMessage } from "@tarvo/domain/people/work-tasks";
import { mergeMessages } from "./task-rules";

test("messages of two pages appear once, in their order", () => {
  const message = (id: string, createdAt: string, text = "") => ({ id, createdAt, text }) as WorkMessage;
  const merged = mergeMessages(
    [message("b", "2"), message("a", "2", "old")],
    [message("a", "2", "new"), message("c", "1")],
  );
  // a and b share a time, so their ids decide.
  expect(merged.map(({ id, text }) => id + text)).toEqual(["c", "anew", "b"]);
});
