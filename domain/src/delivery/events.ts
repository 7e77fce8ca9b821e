import * as z from "zod";
import { afterFields, latitude, longitude, offsetDateTime, trimmedText, uuid } from "../fields.ts";
import { SignatureStrokesSchema } from "./signature.ts";
import { LoadingCheckSchema } from "./trips.ts";
import {
  CONTACT_ROLES,
  EVENT_SKIP_REASONS,
  LOAD_WAIVER_REASONS,
  NO_PHOTO_REASONS,
  NO_SIGNATURE_REASONS,
  POD_PHOTOS_PER_STOP,
  STOP_FAILURE_REASONS,
  STOP_STATUSES,
  TRIP_STATUSES,
  type TripEventType,
} from "./vocabulary.ts";

/** Worst accuracy of the reading that may replace a site's saved pin at the driver's word. */
export const PIN_CORRECTION_MAX_ACCURACY_M = 30;

const tripStep = <Type extends TripEventType>(type: Type) =>
  z.object({
    type: z.literal(type),
    clientId: uuid,
    tripId: uuid,
    occurredAt: offsetDateTime,
    lat: latitude.nullable().default(null),
    lng: longitude.nullable().default(null),
    accuracyM: z.number().min(0).max(100_000).nullable().default(null),
  });
const stopStep = <Type extends TripEventType>(type: Type) => tripStep(type).extend({ stopId: uuid });

const odometer = z.int().min(0).max(10_000_000).nullable().default(null);
const photoClientIds = z.array(uuid).max(POD_PHOTOS_PER_STOP).default([]);
const lateReason = trimmedText(1, 500).optional();
const note = trimmedText(0, 500).nullable().default(null);

/** The driver's answer at the door: the saved pin is right, or this position should replace it. */
const SiteCheckSchema = z.object({
  siteId: uuid,
  action: z.enum(["confirm", "correct"]),
  savedLat: latitude.nullable(),
  savedLng: longitude.nullable(),
});
export type SiteCheck = z.infer<typeof SiteCheckSchema>;

const TripStepSchema = z.discriminatedUnion("type", [
  tripStep("trip.load_issue").extend({ kind: z.enum(["missing", "extra"]), item: trimmedText(1, 300) }),
  stopStep("stop.loaded").extend({ photoClientIds }),
  stopStep("stop.load_waived").extend({ reason: z.enum(LOAD_WAIVER_REASONS) }),
  tripStep("trip.started").extend({ loadingCheck: LoadingCheckSchema.optional(), odometer }),
  stopStep("stop.en_route"),
  stopStep("stop.arrived").extend({ siteCheck: SiteCheckSchema.optional() }),
  stopStep("stop.delivered").extend({
    lateReason,
    receiverName: trimmedText(1, 80),
    receiverRole: z.enum(CONTACT_ROLES).nullable().default(null),
    receiverContactId: uuid.nullable().default(null),
    signature: SignatureStrokesSchema.nullable().default(null),
    noSignatureReason: z.enum(NO_SIGNATURE_REASONS).nullable().default(null),
    photoClientIds,
    noPhotoReason: z.enum(NO_PHOTO_REASONS).nullable().default(null),
    partial: z.boolean().default(false),
    notes: note,
    /** Whether to keep the receiver as a contact of the site. */
    saveReceiver: z.boolean().default(false),
  }),
  stopStep("stop.failed").extend({ lateReason, reason: z.enum(STOP_FAILURE_REASONS), note }),
  tripStep("trip.completed").extend({ odometer }),
]);

/** One step of a driver's trip. A resend carries the same client id. */
export const TripEventSchema = TripStepSchema.superRefine((event, context) => {
  for (const [path, message] of contradictions(event)) {
    context.addIssue({ code: "custom", path: [path], message });
  }
}, afterFields);
export type TripEvent = z.infer<typeof TripEventSchema>;
/** An event as its maker writes it, before defaults are filled in. */
export type TripEventInput = z.input<typeof TripEventSchema>;

function* contradictions(event: z.infer<typeof TripStepSchema>): Generator<[path: string, message: string]> {
  if ((event.lat === null) !== (event.lng === null)) yield ["lng", "Give both coordinates or neither"];
  if (event.type === "stop.arrived" && event.siteCheck) {
    const { action, savedLat, savedLng } = event.siteCheck;
    if (action === "confirm" && (savedLat === null || savedLng === null)) {
      yield ["siteCheck", "A saved pin is required for confirmation"];
    }
    if (action === "correct" && !mayCorrectPin(event)) {
      yield ["accuracyM", "A correction requires a device reading accurate to 30 metres"];
    }
  }
  if (event.type === "stop.delivered") {
    if ((event.signature !== null) === (event.noSignatureReason !== null)) {
      yield ["noSignatureReason", "Provide a signature or a reason for none"];
    }
    if (event.photoClientIds.length > 0 === (event.noPhotoReason !== null)) {
      yield ["noPhotoReason", "Provide at least one photo or a reason for none"];
    }
  }
}

/** Whether a position is good enough to replace a site's saved pin. */
export function mayCorrectPin(reading: {
  lat: number | null;
  lng: number | null;
  accuracyM: number | null;
}): boolean {
  const { lat, lng, accuracyM } = reading;
  return lat !== null && lng !== null && accuracyM !== null && accuracyM <= PIN_CORRECTION_MAX_ACCURACY_M;
}

/** The server's answer to one event. */
export const TripEventResultSchema = z.object({
  clientId: uuid,
  applied: z.boolean(),
  reason: z.enum(EVENT_SKIP_REASONS).nullable(),
  tripStatus: z.enum(TRIP_STATUSES),
  stopStatus: z.enum(STOP_STATUSES).nullable(),
  /** Whether the server found the phone's clock wrong. */
  clockSkew: z.boolean(),
});
export type TripEventResult = z.infer<typeof TripEventResultSchema>;
