import * as z from "zod";

/** What a user may also allow, in the order of the choices on screen. */
export const policyPurposes = ["workflowMetrics", "pilotFeedback"] as const;
export type PolicyPurpose = (typeof policyPurposes)[number];

const version = z.string().min(1).max(100);
const language = z.enum(["ar", "en"]);

export const TermsReceiptInput = z.strictObject({ version, language, accepted: z.literal(true) });

export const PolicyChoiceInput = z.strictObject({
  version,
  language,
  purpose: z.enum(policyPurposes),
  allowed: z.boolean(),
});

/** The server's record of one user, the answer to every policy request. */
export const PolicyStatus = z.object({
  /** The terms that the record is about. */
  version: z.string().nullable(),
  acceptedAt: z.string().nullable(),
  workflowMetrics: z.boolean(),
  pilotFeedback: z.boolean(),
});
export type PolicyStatus = z.infer<typeof PolicyStatus>;
