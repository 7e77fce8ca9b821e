/*
 * Checks the data for following up large quotes, from the list of due quotes to the log of what
 * was done about them. The office view extends the reminder list, so both carry the same rows.
 * Logging uses one list of actions and a table that ties each action to the one extra field it
 * needs. The types are inferred from the schemas, so a change to a schema changes the type with
 * it.
 */
import * as z from "zod";
import {
  afterFields,
  calendarDate,
  count,
  looseMonth,
  trimmedText,
  utcDateTime,
  uuid,
} from "../../fields.ts";

/**
 * The log input, the history and the keys of `COMPANION_OF` build on this list. A new action
 * therefore fails to compile until it has a companion field there.
 */
export const BIG_QUOTE_ACTIONS = ["called", "visited", "revised_price", "lost", "won"] as const;
export type BigQuoteAction = (typeof BIG_QUOTE_ACTIONS)[number];

/** Made in the platform, or imported from the ERP. */
export const BigQuoteSourceSchema = z.enum(["tarvo", "onyx"]);
export type BigQuoteSource = z.infer<typeof BigQuoteSourceSchema>;

/**
 * An id is unique only within its source, so a key for a row needs `source` and `id` together. The
 * owner fields are nullable, while `nextFollowUp` must be a date.
 */
export const BigQuoteRowSchema = z.object({
  source: BigQuoteSourceSchema,
  /** Unique within its source. */
  id: uuid,
  number: z.string(),
  customerName: z.string().nullable(),
  customerNameEn: z.string().nullable(),
  branchCode: z.string().nullable(),
  quoteDate: calendarDate,
  amount: z.number(),
  ownerId: uuid.nullable(),
  ownerName: z.string().nullable(),
  ownerNameEn: z.string().nullable(),
  nextFollowUp: calendarDate,
  overdue: z.boolean(),
  /** Whether the viewer may log an action on the quote. */
  canLog: z.boolean(),
});
export type BigQuoteRow = z.infer<typeof BigQuoteRowSchema>;

export const BigQuoteRemindersSchema = z.object({ rows: z.array(BigQuoteRowSchema) });
export type BigQuoteReminders = z.infer<typeof BigQuoteRemindersSchema>;

export const BigQuoteOfficeSchema = BigQuoteRemindersSchema.extend({
  /** The amount from which a quote counts as big. */
  threshold: z.number(),
  totalValue: z.number(),
  assignees: z.array(
    z.object({
      id: uuid,
      name: z.string(),
      nameEn: z.string().nullable(),
      role: z.enum(["salesman", "branch_manager"]),
      branchCode: z.string().nullable(),
    }),
  ),
  months: z.array(z.object({ month: looseMonth, total: count, won: count })),
});
export type BigQuoteOffice = z.infer<typeof BigQuoteOfficeSchema>;

/**
 * Runs from 0 to just under a million million in steps of 0.01: 1500.25 passes, 1500.255 doesn't.
 */
export const BigQuoteThresholdSchema = z.object({
  threshold: z.number().min(0).max(999_999_999_999.99).multipleOf(0.01),
});
export type BigQuoteThreshold = z.infer<typeof BigQuoteThresholdSchema>;

export const BigQuoteAssignmentSchema = z.object({ ownerId: uuid, nextFollowUp: calendarDate });
export type BigQuoteAssignment = z.infer<typeof BigQuoteAssignmentSchema>;

const COMPANIONS = ["reason", "invoiceNumber", "nextFollowUp"] as const;

/** The one field that each action brings along; the others must stay away. */
const COMPANION_OF: Record<BigQuoteAction, (typeof COMPANIONS)[number]> = {
  called: "nextFollowUp",
  visited: "nextFollowUp",
  revised_price: "nextFollowUp",
  lost: "reason",
  won: "invoiceNumber",
};

/** One follow-up as logged. */
export const BigQuoteLogInputSchema = z
  .object({
    clientId: uuid,
    action: z.enum(BIG_QUOTE_ACTIONS),
    nextFollowUp: calendarDate.optional(),
    reason: trimmedText(1, 300).optional(),
    invoiceNumber: trimmedText(1, 64).optional(),
  })
  .superRefine((entry, context) => {
    // Goes through every companion without stopping at the first problem, so one entry can get
    // several issues.
    for (const field of COMPANIONS) {
      const required = COMPANION_OF[entry.action] === field;
      // The field is fine when being required and being present agree. For "lost" with a
      // `nextFollowUp` but no `reason`, `reason` gives true against false and is missing,
      // `nextFollowUp` gives false against true and is out of place, and `invoiceNumber` gives
      // false twice and passes.
      if (required === (entry[field] !== undefined)) continue;
      const message = required ? "Required for this action" : "Does not apply to this action";
      context.addIssue({ code: "custom", path: [field], message });
    }
  }, afterFields);
export type BigQuoteLogInput = z.infer<typeof BigQuoteLogInputSchema>;

/**
 * `invoiceNumber` may be absent but not null, whereas `reason` and `nextFollowUp` must be present
 * and may be null.
 */
export const BigQuoteHistorySchema = z.object({
  entries: z.array(
    z.object({
      action: z.enum(BIG_QUOTE_ACTIONS),
      at: utcDateTime,
      invoiceNumber: z.string().optional(),
      reason: z.string().nullable(),
      nextFollowUp: calendarDate.nullable(),
    }),
  ),
});
export type BigQuoteHistory = z.infer<typeof BigQuoteHistorySchema>;
