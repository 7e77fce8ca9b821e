import * as z from "zod";
import { codeText, count, offsetDateTime, queryNumber, trimmedText, uuid } from "../../fields.ts";
import { SignedMoneySchema } from "./amounts.ts";
import { lineNumber, lineQuantity, refund } from "./field-forms.ts";
import { CheckoutPersonSchema } from "./shared-records.ts";
import { APPROVAL_CHANNELS, APPROVAL_KINDS, APPROVAL_STATES, DOCUMENT_SYSTEMS } from "./vocabulary.ts";

/** What an approval is about. */
export const ApprovalSubjectSchema = z.object({
  orderId: uuid.nullable(),
  orderNumber: z.string().nullable(),
  lineNo: lineNumber.nullable(),
  itemCode: z.string().nullable(),
  shiftId: uuid.nullable(),
  returnId: uuid.nullable(),
  customerNo: z.string().nullable(),
  invoiceNumber: z.string().nullable(),
});
export type ApprovalSubject = z.infer<typeof ApprovalSubjectSchema>;

export const ApprovalSchema = z.object({
  id: uuid,
  clientId: uuid,
  kind: z.enum(APPROVAL_KINDS),
  state: z.enum(APPROVAL_STATES),
  locationCode: z.string(),
  subject: ApprovalSubjectSchema,
  amount: SignedMoneySchema.nullable(),
  limit: SignedMoneySchema.nullable(),
  detail: z.string(),
  askedBy: CheckoutPersonSchema,
  askedAt: offsetDateTime,
  answeredBy: CheckoutPersonSchema.nullable(),
  answeredAt: offsetDateTime.nullable(),
  answerReason: z.string().nullable(),
  answeredVia: z.enum(APPROVAL_CHANNELS).nullable(),
  /** When the request that needed this approval was carried out. */
  usedAt: offsetDateTime.nullable(),
});
export type Approval = z.infer<typeof ApprovalSchema>;

/** The return that a manager is asked to allow. */
export const ApprovalReturnSchema = z.strictObject({
  system: z.enum(DOCUMENT_SYSTEMS),
  invoiceNumber: trimmedText(1, 64),
  lines: z.array(lineQuantity).min(1).max(100),
  refunds: z.array(refund).min(1).max(3),
});
export type ApprovalReturn = z.infer<typeof ApprovalReturnSchema>;

export const ApprovalAskSchema = z.strictObject({
  clientId: uuid,
  kind: z.enum(APPROVAL_KINDS),
  locationCode: codeText,
  orderId: uuid.nullish(),
  lineNo: lineNumber.nullish(),
  itemCode: codeText.nullish(),
  shiftId: uuid.nullish(),
  customerNo: codeText.nullish(),
  amount: SignedMoneySchema.nullish(),
  returnOf: ApprovalReturnSchema.nullish(),
  detail: trimmedText(1, 500),
});
export type ApprovalAsk = z.infer<typeof ApprovalAskSchema>;

/** An answer given in the app. */
export const ApprovalAnswerSchema = z.strictObject({
  decision: z.enum(["approved", "refused"]),
  reason: trimmedText(1, 500),
});
export type ApprovalAnswer = z.infer<typeof ApprovalAnswerSchema>;

/** An answer given at the counter, where the cashier is signed in: the manager's PIN stands for a sign-in. */
export const CounterApprovalAnswerSchema = ApprovalAnswerSchema.extend({
  managerUserId: uuid,
  pin: z.string().regex(/^\d{4,8}$/),
});
export type CounterApprovalAnswer = z.infer<typeof CounterApprovalAnswerSchema>;

export const APPROVALS_DATABASES = ["main", "sandbox"] as const;
export type ApprovalsDatabase = (typeof APPROVALS_DATABASES)[number];

export const ApprovalAnswerQuerySchema = z.object({ database: z.enum(APPROVALS_DATABASES).default("main") });
export type ApprovalAnswerQuery = z.infer<typeof ApprovalAnswerQuerySchema>;

/** Marks where a page ended, for clients to hand back when they ask for the next one: a digit, a number and a UUID. */
const cursor = z
  .string()
  .regex(/^[01]:-?\d{1,15}(?:\.\d{1,6})?:[\da-f]{8}-[\da-f]{4}-[\da-f]{4}-[\da-f]{4}-[\da-f]{12}$/);

export const ApprovalsQuerySchema = ApprovalAnswerQuerySchema.extend({
  after: cursor.optional(),
  order: z.enum(["newest", "queue"]).default("newest"),
  state: z.enum(APPROVAL_STATES).optional(),
  kind: z.enum(APPROVAL_KINDS).optional(),
  location: codeText.optional(),
  limit: queryNumber(z.int().min(1).max(100)).default(50),
  offset: queryNumber(count).default(0),
});
export type ApprovalsQuery = z.infer<typeof ApprovalsQuerySchema>;

export const ApprovalsSchema = z.object({
  approvals: z.array(ApprovalSchema).max(100),
  /** What the next query sends as `after`. */
  nextCursor: cursor.nullish(),
  total: count,
  limit: z.int(),
  offset: z.int(),
});
export type Approvals = z.infer<typeof ApprovalsSchema>;
