import { type InvoiceKind } from "../checkout/buyers.ts";

export const TAX_DOCUMENT_TYPES = ["invoice", "credit_note"] as const;
export type TaxDocumentType = (typeof TAX_DOCUMENT_TYPES)[number];

/** The states in which an engine has given a document its legal number and counter. */
export const NUMBERED_FISCAL_STATES = ["accepted", "warned", "signed", "rejected"] as const;

/**
 * All states of a document. To those of an engine the platform adds "asking", while it waits for the engine, and
 * "failed", when no number came.
 */
export const FISCAL_STATES = ["asking", ...NUMBERED_FISCAL_STATES, "failed"] as const;
export type FiscalState = (typeof FISCAL_STATES)[number];

/** The kinds of tax engine. The documents of a practice engine are no tax invoices. */
export const TAX_ENGINE_KINDS = ["practice", "odoo"] as const;
export type TaxEngineKind = (typeof TAX_ENGINE_KINDS)[number];

export const ENGINE_DATABASES = ["practice", "rehearsal", "books"] as const;
export type EngineDatabase = (typeof ENGINE_DATABASES)[number];

/** Which of the tax authority's systems an engine reports to. */
export const ZATCA_MODES = ["sandbox", "simulation", "production"] as const;
export type ZatcaMode = (typeof ZATCA_MODES)[number];

/** The ways to pay a document. What is charged to the customer's account is no payment, so it isn't among them. */
export const ENGINE_MONEY_METHODS = ["cash", "card", "transfer", "held"] as const;
export type EngineMoneyMethod = (typeof ENGINE_MONEY_METHODS)[number];

export const TAX_ENGINE_ERROR_CODES = [
  "unreachable",
  "unauthorized",
  "invalid",
  "ref_conflict",
  "not_found",
  "journal_not_ready",
  "not_built",
] as const;
export type TaxEngineErrorCode = (typeof TAX_ENGINE_ERROR_CODES)[number];

/**
 * Whether the goods of a document may leave: once the tax authority has accepted the document or, on a simplified
 * invoice, as soon as it is signed.
 */
export function mayHandOver(kind: InvoiceKind, state: FiscalState): boolean {
  return state === "accepted" || state === "warned" || (state === "signed" && kind === "simplified");
}

/** How long one issue call to an engine may take. */
export const TAX_ENGINE_ISSUE_TIMEOUT_MS = 20_000;
/** How long a document that an engine doesn't know yet may still be on its way there. */
export const TAX_ENGINE_NOT_FOUND_FINAL_MS = 150_000;
export const TAX_ENGINE_FOLLOW_UP_EVENT = { kind: "tax-engine-follow-up" } as const;
/** The metric of how old the oldest simplified invoice is that isn't reported yet. */
export const TAX_REPORTING_AGE_METRIC = {
  namespace: "Tarvo/Checkout",
  name: "OldestUnreportedSimplifiedMinutes",
  warningMinutes: 720,
} as const;

/** What practice documents carry in place of a tax authority's code, and how their numbers begin. */
export const PRACTICE_QR_TEXT = "تجربة، ليست فاتورة ضريبية";
export const PRACTICE_NUMBER_PREFIX = "PRACTICE-";
/** The reference of a buyer without an account. */
export const WALK_IN_REF = "WALK-IN";
