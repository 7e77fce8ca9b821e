import * as z from "zod";
import { uuid } from "../fields.ts";
import { PHOTO_STAGES } from "./vocabulary.ts";

const text = z.string().nullable();
const reading = {
  lat: z.number().nullable(),
  lng: z.number().nullable(),
  accuracyM: z.number().nullable(),
};

/** Everything recorded as proof for one stop, as it was stored. */
export const StopEvidenceSchema = z.object({
  stopId: uuid,
  pod: z
    .object({
      receivedBy: text,
      receiverRole: text,
      noSignatureReason: text,
      noPhotoReason: text,
      notes: text,
      signatureStrokes: z.array(z.array(z.array(z.int()))).nullable(),
      partial: z.boolean(),
      ...reading,
      capturedAt: z.string(),
    })
    .nullable(),
  events: z
    .array(
      z.object({
        type: z.string(),
        /** The phone's time of the step, and the server's time of its receipt. */
        occurredAt: z.string(),
        receivedAt: z.string(),
        ...reading,
        applied: z.boolean(),
        reason: text,
        clockSkew: z.boolean(),
        distanceM: z.number().nullable(),
      }),
    )
    .max(100),
  photos: z
    .array(
      z.object({
        clientId: uuid,
        stage: z.enum(PHOTO_STAGES),
        capturedAt: text,
        confirmed: z.boolean(),
        url: text,
      }),
    )
    .max(30),
});
export type StopEvidence = z.infer<typeof StopEvidenceSchema>;
