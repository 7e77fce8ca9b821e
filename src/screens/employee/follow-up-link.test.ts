import { followUpLink } from "./follow-up-link";

test("a follow-up leads to the sales workspace, where there is one", () => {
  const quote = { source: "onyx", id: "7" } as const;
  expect(followUpLink("https://sales.test/rep", quote)).toBe("https://sales.test/rep?followUp=big-onyx-7");
  expect(followUpLink(null, quote)).toBeNull();
});
