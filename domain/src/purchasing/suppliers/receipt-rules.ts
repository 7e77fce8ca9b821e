export const RECEIPT_READ_STATUSES = ["pending", "queued", "read", "failed"] as const;
export type ReceiptReadStatus = (typeof RECEIPT_READ_STATUSES)[number];

/** How a paper was matched with its delivery: by what was read of it, or by a person. */
export const RECEIPT_MATCH_METHODS = ["read", "manual"] as const;
export type ReceiptMatchMethod = (typeof RECEIPT_MATCH_METHODS)[number];

export const RECEIPT_SOURCES = ["upload"] as const;
export type ReceiptSource = (typeof RECEIPT_SOURCES)[number];

export const DELIVERY_RECEIPT_VIEWS = ["all", "unmatched", "unsigned"] as const;
export type DeliveryReceiptView = (typeof DELIVERY_RECEIPT_VIEWS)[number];

export const DELIVERY_RECEIPT_RULES = {
  uploadBatch: 20,
  maxBytes: 4 * 1024 * 1024,
  dailyReads: 400,
  /** How many days before or after the receipt a delivery note may be dated. */
  matchDays: 7,
  listMax: 100,
  listDefault: 50,
  /** How many days the report of missing receipts covers when no days are asked for, and at most. */
  missingDays: 7,
  missingMaxDays: 92,
} as const;
