import { DriverTripsSchema, LOADING_GATES } from "@tarvo/domain/delivery/trips";
import {
  CONTACT_ROLES,
  EVIDENCE_ITEMS,
  EVIDENCE_STATES,
  STOP_STATUSES,
  VEHICLE_CLASSES,
} from "@tarvo/domain/delivery/vocabulary";
import { z } from "zod";
import { listOrNull } from "./read-answer";

const Contact = z.looseObject({ role: z.enum(CONTACT_ROLES).catch("other") });
const proof = z.enum(EVIDENCE_STATES).catch("missing");

/** A field that may be absent, and counts as absent when it is null. */
const absentOr = <Field extends z.ZodType>(field: Field) =>
  field.nullish().transform((value) => value ?? undefined);

/** What the phone can do without, and what stands for it: for an unknown word a known one, for null nothing. */
const Dispensable = z.looseObject({
  dutyEnded: absentOr(z.unknown()),
  dispatchDutyRequired: absentOr(z.unknown()),
  trips: z.array(
    z.looseObject({
      // An unknown gate keeps the truck from leaving, since the office must still act.
      loadingGate: absentOr(z.enum(LOADING_GATES)).catch("awaiting_loader"),
      loadingCheck: absentOr(z.unknown()),
      // Nothing on the phone reads the times of loading.
      loadingTiming: z.undefined().catch(undefined),
      vehicleClass: z.enum(VEHICLE_CLASSES).nullable().catch(null),
      stops: z.array(
        z.looseObject({
          receiver: Contact.nullable(),
          contacts: listOrNull(Contact),
          invoiceNumbers: listOrNull(z.unknown()),
          evidence: z.looseObject({
            items: z.object(Object.fromEntries(EVIDENCE_ITEMS.map((item) => [item, proof]))),
          }),
          replannedFrom: z.looseObject({ status: z.enum(STOP_STATUSES).catch("skipped") }).nullable(),
        }),
      ),
    }),
  ),
});

/**
 * A day's trips, as the server sends them and the phone saves them. The platform may know words that came after this
 * build, and one of them must not cost the driver the day. Only a day with a stop in an unknown state is refused, since
 * tracking would end without that stop.
 */
export const TripsAnswerSchema = z.preprocess(
  (answer) => Dispensable.safeParse(answer).data ?? answer,
  DriverTripsSchema,
);
