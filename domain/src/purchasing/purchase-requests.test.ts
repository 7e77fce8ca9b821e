/*
 * Covers the edges of what a purchase request accepts, and the small rules on quantities still to
 * come, expected days and lateness. Schema cases read the complaints as "path: message", where an
 * empty path means the object as a whole.
 */
import { complaints } from "../testing/complaints.ts";
import {
  expectedDate,
  isLate,
  onOrderQty,
  PURCHASE_REQUEST_STATUSES,
  PurchaseRequestLineInputSchema,
  PurchaseRequestListQuerySchema,
  PurchaseRequestReceiveSchema,
  PurchaseRequestUpdateSchema,
} from "./purchase-requests.ts";

test.each([
  [0.1 + 0.2, []],
  [999_999.999, []],
  [1.0005, ["quantity: At most 3 decimals"]],
  [0, ["quantity: Too small: expected number to be >0"]],
])("a line of %d is answered with %j", (quantity, answer) => {
  const line = { itemCode: "1001", nameAr: "كوع", nameEn: null, quantity, unitPrice: null };
  expect(complaints(PurchaseRequestLineInputSchema, line)).toEqual(answer);
});

test("an update needs something to change; taking the supplier off is a change", () => {
  expect(complaints(PurchaseRequestUpdateSchema, { supplier: null })).toEqual([]);
  // `savedAt` can be given only on creation. The update schema drops it as an unknown key, so an
  // empty object is left.
  expect(complaints(PurchaseRequestUpdateSchema, { savedAt: "2026-03-01T08:00Z" })).toEqual([
    ": Nothing to update",
  ]);
});

test("what arrives may be nothing of a line", () => {
  const received = { lines: [{ itemCode: "1001", receivedQty: 0 }] };
  expect(PurchaseRequestReceiveSchema.parse(received)).toEqual({ ...received, complete: false });
});

test("nothing is still to come of a line whose parts have arrived", () => {
  // 0.3 + 0.6 falls just short of 0.9 in floating point; without rounding, a tiny rest would stay
  // on order.
  expect(onOrderQty(0.9, 0.3 + 0.6)).toBe(0);
  expect(onOrderQty(5, 6)).toBe(0);
});

test("a page holds 100 requests unless asked, 500 at most", () => {
  expect(PurchaseRequestListQuerySchema.parse({})).toEqual({ limit: 100, offset: 0 });
  expect(PurchaseRequestListQuerySchema.parse({ limit: "500" }).limit).toBe(500);
  expect(["0", "501"].some((limit) => PurchaseRequestListQuerySchema.safeParse({ limit }).success)).toBe(
    false,
  );
});

test("goods are expected on a UTC day", () => {
  expect(expectedDate(new Date("2026-03-01T22:00:00Z"), 7)).toBe("2026-03-08");
});

test("only a sent request is late, and not before its day is over", () => {
  // Gives the statuses that count as late on 8 March for an expected day.
  const late = (expected: string | null) =>
    PURCHASE_REQUEST_STATUSES.filter((status) => isLate(status, expected, "2026-03-08"));
  expect([late("2026-03-07"), late("2026-03-08"), late(null)]).toEqual([["sent"], [], []]);
});
