import { complaints } from "../testing/complaints.ts";
import { FeedbackPageSchema, feedbackPagePath } from "./feedback.ts";

test.each([
  ["/", "", "/"],
  ["/catalog/", "", "/catalog"],
  ["/catalog", "code=5", "/catalog"],
  ["//catalog", "", null],
  ["/catalog/../x", "", null],
  ["/catalog.old", "", null],
  ["/catalog\n", "", null],
  ["/sign-in", "", null],
  ["/sign-in/callback", "", null],
  ["/sign-inx", "", "/sign-inx"],
  ["/constructor", "code=5", "/constructor"],
  ["/customers/detail", "no=A%20B&x=1", "/customers/detail?no=A+B"],
  ["/customers/detail", "?no=%D8%B3&no=2", "/customers/detail?no=%D8%B3"],
  ["/customers/detail", "no=", "/customers/detail"],
  ["/customers/detail", "no=a%0Ab", "/customers/detail"],
  ["/customers/detail", `no=${"1".repeat(129)}`, "/customers/detail"],
])("feedback on %j with the query %j belongs to %j", (path, query, page) => {
  expect(feedbackPagePath(path, query)).toBe(page);
});

test("a stored page is written in the one canonical way", () => {
  const complaint = [": Use a canonical internal page path"];
  expect(complaints(FeedbackPageSchema, "/customers/detail?no=A+B")).toEqual([]);
  for (const page of ["/customers/detail?no=A%20B", "/catalog/", "/catalog?", "https://example.com"]) {
    expect(complaints(FeedbackPageSchema, page)).toEqual(complaint);
  }
});
