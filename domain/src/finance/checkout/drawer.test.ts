/*
 * These tests cover the cash a drawer should hold, the moves an order may make between states, and
 * the refusals that an approval can lift.
 */
import { type CashMovementKind, cashDifference, expectedCash } from "./drawer.ts";
import { assertTransition, canTransition, ORDER_STATES, orderEditable } from "./order-states.ts";
import { CHECKOUT_REFUSAL_CODES, needsApprovalCode } from "./refusals.ts";

const moved = (kind: CashMovementKind, amount: string) => ({ kind, amount });

test("the drawer should hold its float and what came in, less what went out", () => {
  // 100.00 + 50 - 20 - 30 + 0.50 gives 100.50. The movement of kind float adds to the opening
  // float.
  const day = [moved("sale", "50"), moved("refund", "20"), moved("drop", "30"), moved("float", "0.5")];
  expect(expectedCash("100.00", day)).toBe("100.50");
  expect(expectedCash("0", [])).toBe("0.00");
  // 10 - 10.10 + 0 gives -0.10: the drawer may fall below zero and a movement of zero is accepted,
  // but a negative amount throws.
  expect(expectedCash("10", [moved("pay_out", "10.10"), moved("pay_in", "0")])).toBe("-0.10");
  expect(() => expectedCash("10", [moved("pay_out", "-5")])).toThrow(
    "A cash movement amount is positive; its kind gives the sign",
  );
  expect([cashDifference("95.50", "100"), cashDifference("5", "-5")]).toEqual(["-4.50", "10.00"]);
});

test("an order on its way to the tax engine is neither edited nor cancelled", () => {
  // Filtering the full list of states also catches a transition that was added by mistake.
  expect(ORDER_STATES.filter((to) => canTransition("invoicing", to))).toEqual(["held", "invoiced"]);
  expect(ORDER_STATES.filter(orderEditable)).toEqual(["draft", "held"]);
  expect(canTransition("draft", "invoiced")).toBe(false);
  expect(() => assertTransition("invoiced", "draft")).toThrow("An order cannot go from invoiced to draft");
});

test("four refusals can be lifted by an approval", () => {
  expect(CHECKOUT_REFUSAL_CODES.filter(needsApprovalCode)).toEqual([
    "under_floor_needs_approval",
    "credit_needs_approval",
    "return_needs_approval",
    "pay_out_needs_approval",
  ]);
});
