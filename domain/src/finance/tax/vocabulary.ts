export const TAX_DOCUMENT_TYPES = ["invoice", "credit_note"] as const;
export type TaxDocumentType = (typeof TAX_DOCUMENT_TYPES)[number];

/** The states in which an engine has given a document its legal number and counter. */
export const NUMBERED_FISCAL_STATES = ["accepted", "warned", "signed", "rejected"] as const;

/** The platform itself adds "asking", while it waits for the engine, and "failed", when no number came. */
export const FISCAL_STATES = ["asking", ...NUMBERED_FISCAL_STATES, "failed"] as const;
export type FiscalState = (typeof FISCAL_STATES)[number];

/** The documents of a practice engine are no tax invoices. */
export const TAX_ENGINE_KINDS = ["practice", "odoo"] as const;
export type TaxEngineKind = (typeof TAX_ENGINE_KINDS)[number];

export const ENGINE_DATABASES = ["practice", "rehearsal", "books"] as const;
export type EngineDatabase = (typeof ENGINE_DATABASES)[number];

/** Which of the tax authority's systems an engine reports to. */
export const ZATCA_MODES = ["sandbox", "simulation", "production"] as const;
export type ZatcaMode = (typeof ZATCA_MODES)[number];

/** What was charged to the customer's account is no payment of a document. */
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
