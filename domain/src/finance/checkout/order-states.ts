import { memberOf } from "../../member-of.ts";
import { canMoveBy, type Transitions } from "../../transitions.ts";

export const ORDER_STATES = ["draft", "held", "invoicing", "invoiced", "cancelled"] as const;
export type OrderState = (typeof ORDER_STATES)[number];

/**
 * The states that may follow each state. An order on its way to the tax engine can't be cancelled, since its invoice
 * may exist already.
 */
export const ORDER_TRANSITIONS: Transitions<OrderState> = {
  draft: ["held", "invoicing", "cancelled"],
  held: ["draft", "invoicing", "cancelled"],
  invoicing: ["invoiced", "held"],
  invoiced: [],
  cancelled: [],
};

export const canTransition = canMoveBy(ORDER_TRANSITIONS);

export function assertTransition(from: OrderState, to: OrderState): void {
  if (!canTransition(from, to)) throw new Error(`An order cannot go from ${from} to ${to}`);
}

export const orderEditable = memberOf(["draft", "held"]);
