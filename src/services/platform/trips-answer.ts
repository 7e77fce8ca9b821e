import { DriverTripsSchema, LOADING_GATES } from "@tarvo/domain/delivery/trips";
import {
  CONTACT_ROLES,
  EVIDENCE_ITEMS,
  EVIDENCE_STATES,
  STOP_STATUSES,
  VEHICLE_CLASSES,
} from "@tarvo/domain/delivery/vocabulary";
import { z } from "zod";

const Contact = z.looseObject({ role: z.enum(CONTACT_ROLES).catch("other") });
const proof = z.enum(EVIDENCE_STATES).catch("missing");

/** What the phone can do without, and the known word that stands for an unknown one. */
const Dispensable = z.looseObject({
  trips: z.array(
    z.looseObject({
      // An unknown gate keeps the truck from leaving, since the office must still act.
      loadingGate: z.enum(LOADING_GATES).nullish().catch("awaiting_loader"),
      // Nothing on the phone reads the times of loading.
      loadingTiming: z.undefined().catch(undefined),
      vehicleClass: z.enum(VEHICLE_CLASSES).nullable().catch(null),
      stops: z.array(
        z.looseObject({
          receiver: Contact.nullable(),
          contacts: z.array(Contact),
          evidence: z.looseObject({
            items: z.object(Object.fromEntries(EVIDENCE_ITEMS.map((item) => [item, proof]))),
          }),
          replannedFrom: z.looseObject({ status: z.enum(STOP_STATUSES).catch("skipped") }).nullable(),
        }),
      ),
    }),
  ),
});

/** Trips that each have their stops, or say themselves that there are none. */
const Complete = z.object({
  trips: z.array(
    z.union([
      z.object({ stops: z.array(z.unknown()) }),
      z.object({ counts: z.object({ stops: z.literal(0) }) }),
    ]),
  ),
});

/**
 * A day's trips, as the server sends them and the phone saves them. The platform may know words that came after this
 * build, and one of them must not cost the driver the day. But tracking would end for want of a trip or a stop. So
 * the day is refused where one is in an unknown state, and where null stands for the trips or for stops whose count
 * isn't 0.
 */
export const TripsAnswerSchema = z.preprocess((answer, context) => {
  // As "custom" issues, since `parseAnswer` would take null for an empty list where the code says that a list belongs.
  for (const { path } of Complete.safeParse(answer).error?.issues ?? []) {
    context.addIssue({ code: "custom", path, message: "Trips or stops are missing" });
  }
  return Dispensable.safeParse(answer).data ?? answer;
}, DriverTripsSchema);
