/*
 * Checks how a series of monthly quantities is sorted into a demand class, with cases at the cuts
 * between classes. Each series is laid out to finish at a fixed last month, so a position in the
 * list decides its month.
 */
import { monthsEnding } from "../../foundation/months.ts";
import { classifyDemand } from "./classify.ts";

const END = "2026-06";

/** The latest months, oldest first. */
const series = (...sold: number[]) =>
  monthsEnding(END, sold.length).map((month, position) => ({ month, qty: sold[position]! }));
const times = (count: number, ...sold: number[]) => Array.from({ length: count }, () => sold).flat();

// The spread is the variance over the squared mean: 1 and 19 give 81 / 100 = 0.81, while 3 and 17
// give 49 / 100 = 0.49, which already counts as varying.
test.each([
  ["nothing sold", times(24, 0), { class: "none", span: 0, adi: null, cv2: null }],
  ["one sale", [0, 0, 5, 0, 0], { class: "sparse", span: 3, adi: 3, cv2: null, sellingMonths: 1 }],
  ["the same each month", times(12, 10), { class: "smooth", span: 12, adi: 1, cv2: 0, meanSize: 10 }],
  ["much and little in turn", times(6, 1, 19), { class: "erratic", adi: 1, cv2: 0.81 }],
  ["every other month", times(6, 10, 0), { class: "intermittent", span: 12, adi: 2, cv2: 0 }],
  ["now and then, much and little", times(4, 1, 0, 19, 0), { class: "lumpy", adi: 2, cv2: 0.81 }],
  ["sizes at the cut", times(6, 3, 17), { class: "erratic", cv2: 0.49 }],
])("%s", (_, sold, expected) => {
  expect(classifyDemand(series(...sold), END)).toMatchObject(expected);
});

test("25 months of 33 are just far enough apart", () => {
  const sold = series(...times(25, 10), ...times(8, 0));
  expect(classifyDemand(sold, END, 33)).toMatchObject({ class: "intermittent", adi: 1.32 });
  // One month less at the end makes 32 / 25 = 1.28 instead of 33 / 25 = 1.32, which falls below
  // the cut.
  expect(classifyDemand(sold, "2026-05", 32).class).toBe("smooth");
});

test("a month left out is no month without a sale", () => {
  const sold = series(10, 10, 0, 10, 0, 10);
  expect(classifyDemand(sold, END).adi).toBe(1.5);
  // The two excluded months are the ones with zero, so 6 / 4 = 1.5 becomes 4 / 4 = 1.
  expect(classifyDemand(sold, END, 24, new Set(["2026-03", "2026-05"])).adi).toBe(1);
});
