import * as z from "zod";
import { count, trimmedText, utcDateTime, uuid } from "../fields.ts";

const scalar = z.union([z.string(), z.number(), z.boolean(), z.null()]);
const columnName = z.string().min(1).max(64);

/** The data that a tool of the assistant read. */
export const AssistantEvidenceSchema = z.object({
  input: z.record(z.string(), scalar),
  source: z.string(),
  period: z.string().nullable(),
  dataAsOf: z.string().nullable(),
  dataThrough: z.string().nullish(),
  lastImportedAt: z.string().nullish(),
  rowCount: count,
  /** How many rows matched before the list was cut. */
  totalMatches: count.optional(),
  truncated: z.boolean(),
  columns: z.array(z.string()),
  rows: z.array(z.record(z.string(), scalar)).max(50),
  /** The locations that the data is limited to. */
  locations: z.array(z.string()).nullable(),
  companyWideComparisons: z.boolean(),
});
export type AssistantEvidence = z.infer<typeof AssistantEvidenceSchema>;

/** A chart of one step's evidence: `x` and `y` name its columns. */
export const AssistantChartSchema = z.object({
  stepRef: z.string().min(1).max(128),
  type: z.enum(["bar", "line", "donut"]),
  x: columnName,
  y: z.array(columnName).min(1).max(6),
  title: trimmedText(1, 160),
});
export type AssistantChart = z.infer<typeof AssistantChartSchema>;

/** A message or task to an employee, which the user confirms before `expiresAt`. */
export const AssistantActionSchema = z.object({
  id: uuid,
  kind: z.enum(["message", "task"]),
  employeeId: uuid,
  employeeName: z.string(),
  employeeNameEn: z.string().optional(),
  employeeCode: z.string(),
  branchCode: z.string().nullable(),
  title: z.string(),
  text: z.string(),
  steps: z.array(z.string()),
  /** Empty for no deadline. */
  dueAt: z.string(),
  expiresAt: utcDateTime,
});
export type AssistantAction = z.infer<typeof AssistantActionSchema>;
