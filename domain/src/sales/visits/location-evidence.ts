import * as z from "zod";
import { parseShortAddress } from "../../delivery/short-address.ts";
import { POD_PHOTO_MAX_BYTES } from "../../delivery/vocabulary.ts";
import { afterFields, offsetDateTime, reportBroken, trimmedText, utcDateTime, uuid } from "../../fields.ts";
import { normalizeSaudiMobile } from "../../foundation/text.ts";
import { isSaudiLocation } from "./border.ts";
import { FieldMobileSchema } from "./field-mobile.ts";

/** The message of a rule that has no words of its own. */
const message = "Invalid input";

const MINUTE_MS = 60_000;
const DAY_MS = 24 * 60 * MINUTE_MS;

// eslint-disable-next-line no-restricted-syntax -- the wall clock is only the default, read at each parse
function isWithin(at: string, pastMs: number, futureMs: number, now: Date = new Date()): boolean {
  const age = now.getTime() - Date.parse(at);
  return age >= -futureMs && age <= pastMs;
}

/** A position in the box around Saudi Arabia, taken not too long ago. */
const evidenceCoordinates = (pastMs: number, futureMs: number) => ({
  lat: z.number().min(16).max(32.5),
  lng: z.number().min(34.5).max(55.7),
  capturedAt: offsetDateTime.refine((at) => isWithin(at, pastMs, futureMs), message),
});

/** A position from the customer, whose phone may have a wrong clock. */
export const locationEvidenceCoordinates = evidenceCoordinates(DAY_MS, DAY_MS);
/** A position from a representative, whose phone may have been offline for days. */
export const salesmanEvidenceCoordinates = evidenceCoordinates(14 * DAY_MS, 5 * MINUTE_MS);

export const LocationInvitationSchema = z.strictObject({ siteId: uuid.optional() });
export type LocationInvitation = z.infer<typeof LocationInvitationSchema>;

export const LocationInvitationResultSchema = z.object({ url: z.url(), expiresAt: utcDateTime });
export type LocationInvitationResult = z.infer<typeof LocationInvitationResultSchema>;

export const LocationShareResultSchema = z.object({ ok: z.literal(true) });

/** A short address, kept as typed. */
const shortAddress = (max: number) =>
  z
    .string()
    .max(max)
    .refine((text) => parseShortAddress(text) !== null);

/** What the device of an invited customer sends. */
export const LocationResponseSchema = z.strictObject({
  source: z.literal("device"),
  ...locationEvidenceCoordinates,
  accuracyM: z.number().min(0).max(200),
  shortAddress: shortAddress(32),
  receiverMobile: FieldMobileSchema,
});
export type LocationResponse = z.infer<typeof LocationResponseSchema>;

const photoBytes = z.int().min(3).max(POD_PHOTO_MAX_BYTES);

export const LocationPhotoSchema = z.object({ captureId: uuid, photoBytes });
export type LocationPhoto = z.infer<typeof LocationPhotoSchema>;

const pin = z.discriminatedUnion("source", [
  z.strictObject({
    source: z.enum(["device", "gps"]),
    ...salesmanEvidenceCoordinates,
    accuracyM: z.number().min(0).max(30),
  }),
  z.strictObject({ source: z.literal("map"), ...salesmanEvidenceCoordinates }),
  z.strictObject({
    source: z.literal("shared"),
    ...salesmanEvidenceCoordinates,
    /** The text the position was read from. */
    originalText: z.string().min(1).max(4096),
  }),
]);

const capture = z.object({
  captureId: uuid,
  photoBytes: photoBytes.optional(),
  label: trimmedText(1, 160),
  pin,
  shortAddress: shortAddress(24).nullable(),
  receiverName: trimmedText(1, 120),
  receiverMobile: z
    .string()
    .max(32)
    .refine((text) => /^\+9665\d{8}$/.test(normalizeSaudiMobile(text) ?? ""))
    .nullable(),
  /** A response of the customer on which the capture rests. */
  sharedResponseId: z
    .string()
    .regex(/^[0-9a-f]{64}$/)
    .optional(),
  accessNotes: trimmedText(0, 1000),
  curbNotes: trimmedText(0, 1000),
});
export type LocationCapture = z.infer<typeof capture>;

/** A representative's evidence of where one site is. */
export const LocationCaptureSchema = capture.superRefine(
  reportBroken<LocationCapture>([
    {
      field: "photoBytes",
      message,
      broken: (site) => "accuracyM" in site.pin && site.photoBytes === undefined,
    },
    { field: "pin", message, broken: (site) => !("accuracyM" in site.pin) && !isSaudiLocation(site.pin) },
    {
      field: "receiverMobile",
      message,
      broken: (site) => (site.receiverMobile === null) !== (site.sharedResponseId !== undefined),
    },
  ]),
  afterFields,
);
