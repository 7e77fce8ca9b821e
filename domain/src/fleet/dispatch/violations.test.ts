/*
 * Checks a violation's urgency and next deadline against a fixed day, 10 March 2026. Each case
 * lays its changes over an open violation without dates, and both functions get the same object,
 * since one can be due soon without any deadline.
 */
import { isSpeeding, nextViolationDeadline, violationUrgency } from "./violations.ts";

const open = { status: "open", objectionBy: null, objectionClosedOn: null, payBy: null } as const;

// Five days from 10 March reach 15 March, so a deadline on the 15th is due soon and one on the
// 16th is still open.
test.each([
  ["settled", null, { status: "paid", payBy: "2026-03-09" }],
  ["overdue", "2026-03-09", { status: "objected", payBy: "2026-03-09" }],
  ["waiting", "2026-03-20", { status: "objected", payBy: "2026-03-20" }],
  ["due_soon", "2026-03-15", { objectionBy: "2026-03-15", payBy: "2026-04-15" }],
  ["open", "2026-03-16", { objectionBy: "2026-03-16" }],
  ["open", "2026-03-20", { objectionBy: "2026-03-12", objectionClosedOn: "2026-03-08", payBy: "2026-03-20" }],
  ["due_soon", null, { objectionClosedOn: "2026-03-08" }],
  ["due_soon", null, { objectionBy: "2026-03-09" }],
  ["open", null, {}],
] as const)("on 10 March it is %s with the deadline %s: %j", (urgency, deadline, change) => {
  const violation = { ...open, ...change };
  expect(violationUrgency(violation, "2026-03-10")).toBe(urgency);
  expect(nextViolationDeadline(violation, "2026-03-10")).toBe(deadline);
});

test("speeding is known in both languages", () => {
  // Null and undefined are read as an empty description.
  const descriptions = ["تجاوز السرعة", "Speeding", "قطع الإشارة", "", null, undefined];
  expect(descriptions.map(isSpeeding)).toEqual([true, true, false, false, false, false]);
});
