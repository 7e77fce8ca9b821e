/*
 * Describes a representative's visits of one day and the changes that can be made to them. A
 * change is first matched to its shape by `action`; an edit must then also pass a check across its
 * fields, which accepts a note alone or a whole follow-up with or without a note. The changed
 * entry has a schema of its own.
 */
import * as z from "zod";
import { afterFields, calendarDate, count, trimmedText, uuid } from "../../fields.ts";
import { followUpDateDisagrees, nextStepDisagrees } from "./visit-answers.ts";
import { VISIT_NEXT_STEPS, VISIT_OUTCOMES } from "./visit-vocabulary.ts";

/**
 * `includeWithdrawn` stays a text after parsing. Compare it with "true", since the text "false" is
 * truthy as well.
 */
export const MyVisitsQuerySchema = z.object({
  date: calendarDate.optional(),
  includeWithdrawn: z.enum(["true", "false"]).optional(),
});
export type MyVisitsQuery = z.infer<typeof MyVisitsQuerySchema>;

/** A representative's own visits of one day. */
export const MyVisitsSchema = z.object({
  date: calendarDate,
  visits: z
    .array(
      z.object({
        id: uuid,
        revision: count.optional(),
        withdrawn: z.boolean().optional(),
        nextActionCode: z.enum(VISIT_NEXT_STEPS).nullish(),
        clientId: z.string().nullable(),
        source: z.string(),
        customerNo: z.string().nullable(),
        customerName: z.string().nullable(),
        customerNameEn: z.string().nullish(),
        time: z.string().nullable(),
        outcome: z.string().nullable(),
        outcomeCode: z.enum(VISIT_OUTCOMES).nullish(),
        deal: z.boolean().nullable(),
        quotationNo: z.string().nullable(),
        notes: z.string().nullable(),
        nextAction: z.string().nullable(),
        nextActionDate: calendarDate.nullable(),
      }),
    )
    .max(200),
});
export type MyVisits = z.infer<typeof MyVisitsSchema>;

/**
 * Spread into all three actions, so an edit, a withdrawal and a restoration each have to carry
 * both fields.
 */
const change = { operationId: uuid, expectedRevision: count };

/**
 * Each part is optional here because `isCompleteEdit` judges the combination. For
 * `nextActionDate`, null is a value that was sent, while undefined means the field was left out.
 */
const editedVisit = z.strictObject({
  ...change,
  action: z.literal("edit"),
  notes: trimmedText(0, 500).optional(),
  nextAction: trimmedText(1, 200).optional(),
  nextActionCode: z.enum(VISIT_NEXT_STEPS).optional(),
  nextActionDate: calendarDate.nullable().optional(),
});

/** A representative's correction of an own visit. */
export const VisitEntryChangeSchema = z
  .discriminatedUnion("action", [
    editedVisit,
    z.strictObject({ ...change, action: z.literal("withdraw") }),
    z.strictObject({ ...change, action: z.literal("restore") }),
  ])
  .refine((entry) => entry.action !== "edit" || isCompleteEdit(entry), {
    message: "Provide a note or a complete follow-up with a matching date.",
    ...afterFields,
  });
export type VisitEntryChange = z.infer<typeof VisitEntryChangeSchema>;

/**
 * Tells whether an edit changes something and leaves no follow-up half given. It runs for edits
 * alone, as the refinement lets the other actions pass before calling it.
 */
function isCompleteEdit(edit: z.infer<typeof editedVisit>): boolean {
  const { notes, nextAction, nextActionCode, nextActionDate } = edit;
  if (nextAction === undefined || nextActionCode === undefined || nextActionDate === undefined) {
    // Reached when at least one part is missing, so any part found here makes the follow-up
    // incomplete. With the note "Later" and a null date, `hasFollowUp` is true and the edit is
    // refused despite its note.
    const hasFollowUp = [nextAction, nextActionCode, nextActionDate].some((part) => part !== undefined);
    return !hasFollowUp && notes !== undefined;
  }
  const followUp = { nextAction, nextActionCode, nextActionDate };
  // All three parts are present here, but they must also agree: "none" with the code "none" and a
  // null date passes, while the same with a day fails.
  return !nextStepDisagrees(followUp) && !followUpDateDisagrees(followUp);
}

/**
 * The note and the follow-up fields must be present, if only as null. The outcome, its code, the
 * deal and the quotation number may be left out.
 */
export const ChangedVisitEntrySchema = z.object({
  id: uuid,
  revision: count,
  withdrawn: z.boolean(),
  outcome: z.string().nullish(),
  outcomeCode: z.enum(VISIT_OUTCOMES).nullish(),
  deal: z.boolean().nullish(),
  quotationNo: z.string().nullish(),
  notes: z.string().nullable(),
  nextAction: z.string().nullable(),
  nextActionCode: z.enum(VISIT_NEXT_STEPS).nullable(),
  nextActionDate: calendarDate.nullable(),
});
export type ChangedVisitEntry = z.infer<typeof ChangedVisitEntrySchema>;
