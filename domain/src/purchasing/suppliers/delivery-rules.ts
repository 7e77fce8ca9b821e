export const SUPPLIER_DELIVERY_STATUSES = [
  "awaiting_check",
  "checked",
  "short",
  "settled",
  "cancelled",
] as const;
export type SupplierDeliveryStatus = (typeof SUPPLIER_DELIVERY_STATUSES)[number];

/** Who counts deliveries, who claims what is short, and who enters the supplier's invoice in the ERP. */
export const RECEIVING_DUTIES = ["supplier_receiving", "supplier_claims", "purchase_invoice"] as const;
export type ReceivingDuty = (typeof RECEIVING_DUTIES)[number];

/** How a short line ends: the goods came after all, the supplier credited them, or the loss is accepted. */
export const SHORTFALL_RESOLUTIONS = ["arrived", "credit_note", "written_off"] as const;
export type ShortfallResolution = (typeof SHORTFALL_RESOLUTIONS)[number];

/**
 * The levels of people who answer for work on a delivery: level 0 until the work is due, then 1 to 3, the later the
 * higher.
 */
export const RECEIVING_LEVELS = [0, 1, 2, 3] as const;

export const SUPPLIER_DELIVERY_VIEWS = [
  "open",
  "late",
  "short",
  "closed",
  "all",
  "invoice-late",
  "credit-late",
] as const;
export type SupplierDeliveryView = (typeof SUPPLIER_DELIVERY_VIEWS)[number];

export const SUPPLIER_DELIVERY_RULES = {
  /** How many hours after arrival the goods must be counted. */
  checkHours: 48,
  /** How many days after the count what is short must be claimed. */
  claimDays: 7,
  /** How many days after arrival the invoice must be in the ERP. */
  invoiceDays: 3,
  /** How many days before the arrival the ERP may date the invoice, and before the credit note the return. */
  invoiceWindowBeforeDays: 3,
  creditWindowBeforeDays: 7,
  /** How many days after the arrival or credit note the ERP may date its document. */
  invoiceWindowAfterDays: 30,
  invoiceToleranceSar: 1,
  /** Late work climbs one level in this time. */
  climbStepHours: 24,
  maxLevel: 3,
  maxLines: 100,
  maxPeoplePerLevel: 6,
  listMax: 100,
  listDefault: 50,
} as const;
