/*
 * Describes who carries which duty when goods are received, by location and level.
 * ReceivingDutiesSchema holds the whole picture that is shown, with the people and places to
 * choose from; ReceivingDutiesPutSchema changes one duty at one location. As a put replaces what
 * was there, it has to name everyone who should keep the duty, and it takes a level once at most,
 * since two entries for it would contradict each other.
 */
import * as z from "zod";
import { afterFields, codeText, uuid } from "../../fields.ts";
import { RECEIVING_DUTIES, SUPPLIER_DELIVERY_RULES } from "./delivery-rules.ts";
import { employeeReference, locationReference } from "./references.ts";

const { maxLevel, maxPeoplePerLevel } = SUPPLIER_DELIVERY_RULES;

export const ReceivingDutySchema = z.enum(RECEIVING_DUTIES);

/**
 * Levels start at 0, so there are maxLevel + 1 of them, which is also the most entries a put may
 * have.
 */
const level = z.int().min(0).max(maxLevel);

export const ReceivingDutyAssignmentSchema = z.strictObject({
  duty: ReceivingDutySchema,
  /** Null for a duty that belongs to no location in particular. */
  locationCode: z.string().nullable(),
  level,
  employee: employeeReference,
});
export type ReceivingDutyAssignment = z.infer<typeof ReceivingDutyAssignmentSchema>;

/**
 * The employees to choose from carry a code and a role; those inside assignments do not.
 */
export const ReceivingDutiesSchema = z.strictObject({
  locations: z.array(locationReference),
  employees: z.array(employeeReference.extend({ code: z.string(), role: z.string() })),
  assignments: z.array(ReceivingDutyAssignmentSchema),
  canEdit: z.boolean(),
});
export type ReceivingDuties = z.infer<typeof ReceivingDutiesSchema>;

/** Replaces everyone who had the duty at the location. */
export const ReceivingDutiesPutSchema = z.strictObject({
  duty: ReceivingDutySchema,
  locationCode: codeText.nullable(),
  levels: z
    .array(z.strictObject({ level, employeeIds: z.array(uuid).max(maxPeoplePerLevel) }))
    .max(maxLevel + 1)
    .refine((levels) => new Set(levels.map((entry) => entry.level)).size === levels.length, {
      message: "One entry per level",
      ...afterFields,
    }),
});
export type ReceivingDutiesPut = z.infer<typeof ReceivingDutiesPutSchema>;
