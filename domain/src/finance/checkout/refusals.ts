/** The codes with which the counter refuses a request. */
export const SHIFT_NOT_OPEN = "shift_not_open";
export const SHIFT_ALREADY_OPEN = "shift_already_open";
export const SHIFT_HAS_OPEN_DOCUMENTS = "shift_has_open_documents";
/** The buyer lacks fields that the document needs. */
export const BUYER_INCOMPLETE = "buyer_incomplete";
/** The order no longer comes to the total that the request expects. */
export const TOTAL_CHANGED = "total_changed";
export const PAYMENTS_MISMATCH = "payments_mismatch";
export const UNDER_FLOOR = "under_floor_needs_approval";
export const CREDIT_NEEDS_APPROVAL = "credit_needs_approval";
export const RETURN_NEEDS_APPROVAL = "return_needs_approval";
export const PAY_OUT_NEEDS_APPROVAL = "pay_out_needs_approval";
export const DRAWER_SHORT = "drawer_short";
export const CLIENT_ID_REUSED = "client_id_reused";
export const ENGINE_UNREACHABLE = "engine_unreachable";
export const INVOICE_NOT_HANDED_OVER = "invoice_not_handed_over";
export const STOCK_BELOW_ZERO = "stock_below_zero";
export const NOT_RETURNABLE = "not_returnable";
export const REFUND_METHOD = "refund_method";
/** The allocations come to more than the payment. */
export const OVER_ALLOCATED = "over_allocated";
/** An allocation is more than what is still open on its document. */
export const OVER_RESIDUAL = "over_residual";
export const TARVO_INVOICE = "tarvo_invoice";
export const NOT_TARVO_INVOICE = "not_tarvo_invoice";
export const CUSTOMER_EXISTS = "customer_exists";
/** The buyer's stored details stay as they are. */
export const BUYER_DETAILS_KEPT = "buyer_details_kept";
export const APPROVAL_ANSWERED = "approval_answered";
export const COUNTER_PIN_UNAVAILABLE = "counter_pin_unavailable";
export const MOBILE_SEARCH_LIMIT = "mobile_search_limit";

export const CHECKOUT_REFUSAL_CODES = [
  SHIFT_NOT_OPEN,
  SHIFT_ALREADY_OPEN,
  SHIFT_HAS_OPEN_DOCUMENTS,
  BUYER_INCOMPLETE,
  TOTAL_CHANGED,
  PAYMENTS_MISMATCH,
  UNDER_FLOOR,
  CREDIT_NEEDS_APPROVAL,
  RETURN_NEEDS_APPROVAL,
  PAY_OUT_NEEDS_APPROVAL,
  DRAWER_SHORT,
  CLIENT_ID_REUSED,
  ENGINE_UNREACHABLE,
  INVOICE_NOT_HANDED_OVER,
  STOCK_BELOW_ZERO,
  NOT_RETURNABLE,
  REFUND_METHOD,
  OVER_ALLOCATED,
  OVER_RESIDUAL,
  TARVO_INVOICE,
  NOT_TARVO_INVOICE,
  CUSTOMER_EXISTS,
  BUYER_DETAILS_KEPT,
  APPROVAL_ANSWERED,
  COUNTER_PIN_UNAVAILABLE,
  MOBILE_SEARCH_LIMIT,
] as const;
export type CheckoutRefusalCode = (typeof CHECKOUT_REFUSAL_CODES)[number];

/** The codes with which a location's switch from the ERP to the platform is refused. */
export const SWITCH_NEEDS_PRODUCTION_ENGINE = "switch_needs_production_engine";
export const SWITCH_IN_FORCE = "switch_in_force";
export const LOCATION_BUSY = "location_busy";

export const SWITCH_REFUSAL_CODES = [SWITCH_NEEDS_PRODUCTION_ENGINE, SWITCH_IN_FORCE, LOCATION_BUSY] as const;
export type SwitchRefusalCode = (typeof SWITCH_REFUSAL_CODES)[number];

/** The order is in no state that allows the request. */
export const ORDER_STATE_CONFLICT = "order_state";

/** Whether the same request would pass with a manager's approval. */
export const needsApprovalCode = (code: string): boolean => code.endsWith("_needs_approval");
