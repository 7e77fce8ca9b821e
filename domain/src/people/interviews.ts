import * as z from "zod";
import { afterFields, codeText, count, offsetDateTime, uuid } from "../fields.ts";
import { workText } from "./private-details.ts";

export const INTERVIEW_FIELDS = [
  "job_title",
  "role",
  "role_scope",
  "secondary_role",
  "work_duties_handoff",
  "expected_output",
  "direct_supervisor",
  "daily_coordinator",
  "example_role",
  "secondary_coverage",
  "oversight_domain",
  "primary_track_duties",
  "primary_track_workflow",
  "secondary_track_duties",
  "secondary_track_workflow",
  "direct_reports",
  "recent_handoff",
] as const;

export const EmployeeInterviewFactSchema = z
  .strictObject({
    field: z.enum(INTERVIEW_FIELDS),
    status: z.enum(["answered", "skipped", "unknown", "na", "needs_review"]),
    text: workText(1, 500, "Remove personal identifiers from the work summary.").nullable(),
  })
  .refine(({ status, text }) => (status === "answered") === (text !== null), {
    ...afterFields,
    message: "Only answered work facts carry text.",
  });
export type EmployeeInterviewFact = z.infer<typeof EmployeeInterviewFactSchema>;

const profile = {
  employeeId: uuid,
  staffCode: codeText,
  confirmedAt: offsetDateTime,
  sourceRef: z.string().regex(/^[0-9a-f]{64}$/),
  facts: z
    .array(EmployeeInterviewFactSchema)
    .min(1)
    .max(INTERVIEW_FIELDS.length)
    .refine((facts) => new Set(facts.map(({ field }) => field)).size === facts.length, {
      ...afterFields,
      message: "A work question can appear only once.",
    }),
};

/** What an employee has confirmed about their own work. */
export const EmployeeInterviewProfileSchema = z.strictObject(profile);
export type EmployeeInterviewProfile = z.infer<typeof EmployeeInterviewProfileSchema>;

/** The version the writer last saw. */
const expectedVersion = count;

export const EmployeeInterviewWriteSchema = z.strictObject({ ...profile, expectedVersion });
export type EmployeeInterviewWrite = z.infer<typeof EmployeeInterviewWriteSchema>;

export const EmployeeInterviewWithdrawalSchema = z.strictObject({ employeeId: uuid, expectedVersion });
export type EmployeeInterviewWithdrawal = z.infer<typeof EmployeeInterviewWithdrawalSchema>;

export const EmployeeInterviewStateSchema = z.object({
  employee: z.object({ id: uuid, code: z.string(), name: z.string(), nameEn: z.string().nullish() }),
  version: count,
  profile: EmployeeInterviewProfileSchema.nullable(),
});
export type EmployeeInterviewState = z.infer<typeof EmployeeInterviewStateSchema>;
