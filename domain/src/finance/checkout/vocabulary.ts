import { type Role } from "../../foundation/roles.ts";

/** How the goods of an order line leave the counter. */
export const ORDER_FULFILMENTS = ["now", "wait", "later", "deliver"] as const;
export type OrderFulfilment = (typeof ORDER_FULFILMENTS)[number];

/** The three tenders, what is charged to the customer's account, and money that is held. */
export const PAYMENT_METHODS = ["cash", "card", "transfer", "account", "held"] as const;
export type PaymentMethod = (typeof PAYMENT_METHODS)[number];

export const TENDER_METHODS = ["cash", "card", "transfer"] as const;
export type TenderMethod = (typeof TENDER_METHODS)[number];

export const PAYMENT_KINDS = ["sale", "on_account", "held", "refund"] as const;
export type PaymentKind = (typeof PAYMENT_KINDS)[number];

/** Who issued a sales document: the platform or the ERP. */
export const DOCUMENT_SYSTEMS = ["tarvo", "onyx"] as const;
export type DocumentSystem = (typeof DOCUMENT_SYSTEMS)[number];

export const SHIFT_STATES = ["open", "closed"] as const;
export type ShiftState = (typeof SHIFT_STATES)[number];

export const APPROVAL_KINDS = [
  "under_floor",
  "return",
  "credit",
  "stock",
  "cash_difference",
  "pay_out",
] as const;
export type ApprovalKind = (typeof APPROVAL_KINDS)[number];

export const APPROVAL_STATES = ["pending", "approved", "refused", "cancelled"] as const;
export type ApprovalState = (typeof APPROVAL_STATES)[number];

/** Where an approval was answered: in the app, or at the counter with the manager's PIN. */
export const APPROVAL_CHANNELS = ["app", "counter"] as const;
export type ApprovalChannel = (typeof APPROVAL_CHANNELS)[number];

export const APPROVER_ROLES: readonly Role[] = ["branch_manager", "owner"];

/** What is left to do where a document or payment of one system must be entered or matched in the other. */
export const CROSSING_KINDS = [
  "onyx_credit_note_needed",
  "onyx_receipt_needed",
  "tarvo_payment_at_onyx",
  "transfer_mismatch",
  "onyx_doc_at_switched_location",
  "branch_journal_to_post",
] as const;
export type CrossingKind = (typeof CROSSING_KINDS)[number];

export const CROSSING_STATES = ["open", "entered", "matched", "cancelled"] as const;
export type CrossingState = (typeof CROSSING_STATES)[number];

/** Where returned goods go. */
export const RETURN_RESTOCK = ["shelf", "hold"] as const;
export type ReturnRestock = (typeof RETURN_RESTOCK)[number];
