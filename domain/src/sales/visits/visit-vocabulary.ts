/** How a visit ended. */
export const VISIT_OUTCOMES = [
  "order",
  "quote",
  "products",
  "supplier_qr",
  "catalog_email",
  "catalog_whatsapp",
  "other_section",
  "payment",
  "absent",
  "not_interested",
] as const;
export type VisitOutcome = (typeof VISIT_OUTCOMES)[number];

/** "none" means no follow-up. */
export const VISIT_NEXT_STEPS = ["call", "visit", "quote", "samples", "none"] as const;
export type VisitNextStep = (typeof VISIT_NEXT_STEPS)[number];

export const UNHAPPY_REASONS = [
  "price",
  "late_delivery",
  "unavailable",
  "quality",
  "service",
  "other",
] as const;
export type UnhappyReason = (typeof UNHAPPY_REASONS)[number];

export const SHOP_SELLS = ["plumbing", "electrical", "both", "other"] as const;
export type ShopSells = (typeof SHOP_SELLS)[number];

export const PROSPECT_TYPES = ["shop", "company", "project", "contractor"] as const;
export type ProspectType = (typeof PROSPECT_TYPES)[number];

export const SHOP_CONTACT_ROLES = [
  "owner",
  "manager",
  "purchasing",
  "engineer",
  "accountant",
  "worker",
] as const;
export type ShopContactRole = (typeof SHOP_CONTACT_ROLES)[number];

/** Review states of a captured shop; "linked" is joined to a customer number. */
export const SHOP_STATES = ["new", "linked", "kept"] as const;
export type ShopState = (typeof SHOP_STATES)[number];

export const SHOP_NO_PIN_REASONS = ["permission_denied", "unavailable", "poor_accuracy", "skipped"] as const;
export type ShopNoPinReason = (typeof SHOP_NO_PIN_REASONS)[number];

/** The facts about a shop that a visit asks for. */
export const SHOP_QUESTIONS = ["sells", "branches", "rating"] as const;
export type ShopQuestion = (typeof SHOP_QUESTIONS)[number];

export const SHOP_BRANCHES_MAX = 5;
export const SHOP_RATING_MAX = 5;

/** A position further than this from a pin counts as far from it. */
export const FAR_FROM_PIN_M = 300;
/** The worst accuracy with which a pin may be set on a shop or a customer. */
export const SHOP_PIN_MAX_ACCURACY_M = 30;
export const SHOP_NEARBY_M = 30;
export const SHOP_NEARBY_MAX = 3;
export const SHOP_CHECKS_PER_DAY = 100;
export const SHOP_PHOTO_UPLOADS_PER_DAY = 60;

/** The outcome code of a saved visit; only visits recorded in the app carry a reliable one. */
export function savedVisitOutcomeCode(source: string, code: string | null | undefined): VisitOutcome | null {
  if (source !== "app") return null;
  return VISIT_OUTCOMES.find((outcome) => outcome === code) ?? null;
}

/** Whether a text could be a document's number: one word of letters, digits and . _ / - */
export const looksLikeANumber = (text: string) => /^[\p{L}\p{N}._/-]{1,40}$/u.test(text);

export function shopNumber(sequence: number): string {
  if (!Number.isSafeInteger(sequence) || sequence < 1) {
    throw new Error(`Not a shop sequence value: ${String(sequence)}`);
  }
  return `P-${String(sequence).padStart(4, "0")}`;
}

export const isShopNumber = (text: string) => /^P-\d{4,}$/.test(text);

/** The questions about a shop that are still open. */
export const blankShopQuestions = (known?: Partial<Record<ShopQuestion, unknown>> | null): ShopQuestion[] =>
  SHOP_QUESTIONS.filter((question) => (known?.[question] ?? null) === null);
