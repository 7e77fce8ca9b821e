/*
 * Feeds good and bad input to the schemas for a typed-in violation, its update, payment,
 * instalment plan and notice. Parsed values are compared where defaults matter; elsewhere the list
 * from `complaints` shows how many rules an input breaks.
 */
import { complaints } from "../../testing/complaints.ts";
import {
  TrafficViolationCreateSchema,
  TrafficViolationPaymentSchema,
  TrafficViolationUpdateSchema,
  ViolationInstalmentPlanSchema,
  ViolationNoticeInputSchema,
} from "./violation-records.ts";

const id = "5f0e5a52-7a0c-4c55-9d5f-0d2f6a3c1b10";
const violation = {
  violationNo: " 123456789 ",
  occurredAt: "2026-03-07T09:05:00+03:00",
  plate: "ا ب ح 1234",
  amount: "150",
};

test("a violation typed in by hand takes its defaults", () => {
  expect(TrafficViolationCreateSchema.parse(violation)).toEqual({
    ...violation,
    violationNo: "123456789",
    description: null,
    city: null,
    objectionBy: null,
    payBy: null,
  });
});

// Each value just misses a limit: 5 and 16 digits where 6 to 15 are allowed, three decimals, nine
// digits before the point, a sign, and a plate of one letter once trimmed.
test.each([
  ["violationNo", "12345"],
  ["violationNo", "1234567890123456"],
  ["occurredAt", undefined],
  ["amount", "150.505"],
  ["amount", "123456789"],
  ["amount", "-5"],
  ["plate", " ا "],
])("a violation with the %s %s is refused", (field, value) => {
  const [complaint, ...others] = complaints(TrafficViolationCreateSchema, { ...violation, [field]: value });
  expect(complaint).toMatch(`${field}: `);
  expect(others).toEqual([]);
});

test("only a payment makes a violation paid, and it needs a reference", () => {
  const payment = { violationIds: [id], paidOn: "2026-03-09", reference: " 123 " };
  expect(complaints(TrafficViolationUpdateSchema, {})).toEqual([]);
  expect(complaints(TrafficViolationUpdateSchema, { status: "paid" })).toHaveLength(1);
  expect(complaints(TrafficViolationPaymentSchema, payment)).toEqual([]);
  // Length counts after trimming: " 12 " has four characters but only two remain, and three are
  // needed.
  expect(complaints(TrafficViolationPaymentSchema, { ...payment, reference: " 12 " })).toHaveLength(1);
  expect(complaints(TrafficViolationPaymentSchema, { ...payment, violationIds: [] })).toHaveLength(1);
});

test("instalments run over two years at most", () => {
  expect(complaints(ViolationInstalmentPlanSchema, { months: 24, startMonth: "2026-12" })).toEqual([]);
  // Both fields fail on their own, 25 by the limit of 24 and "2026-13" by its month, hence two
  // complaints.
  expect(complaints(ViolationInstalmentPlanSchema, { months: 25, startMonth: "2026-13" })).toHaveLength(2);
});

test("a notice is filed unless only a preview is asked for", () => {
  const notice = { text: " رقم المخالفة: 123456 ", receivedOn: "2026-03-09" };
  expect(ViolationNoticeInputSchema.parse(notice).preview).toBe(false);
  // Eleven characters as typed, but nine after trimming, one short of the minimum.
  expect(complaints(ViolationNoticeInputSchema, { ...notice, text: " 123456789 " })).toHaveLength(1);
});
