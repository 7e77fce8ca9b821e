import * as z from "zod";
import { latitude, longitude, offsetDateTime, uuid } from "../fields.ts";
import { PHOTO_STAGES, POD_PHOTO_MAX_BYTES } from "./vocabulary.ts";

export const PhotoUploadRequestSchema = z.strictObject({
  clientId: uuid,
  stopId: uuid,
  stage: z.enum(PHOTO_STAGES),
  bytes: z.int().min(1).max(POD_PHOTO_MAX_BYTES),
  capturedAt: offsetDateTime.nullable().default(null),
  lat: latitude.nullable().default(null),
  lng: longitude.nullable().default(null),
  accuracyM: z.number().nonnegative().nullable().default(null),
});
export type PhotoUploadRequest = z.infer<typeof PhotoUploadRequestSchema>;

/** Where to put the photo, unless the server has confirmed it already. */
export const PhotoUploadSchema = z.object({
  clientId: uuid,
  key: z.string(),
  url: z.string(),
  contentType: z.literal("image/jpeg"),
  expiresInSeconds: z.int(),
  confirmed: z.boolean(),
});
export type PhotoUpload = z.infer<typeof PhotoUploadSchema>;

export const PhotoClientParamsSchema = z.object({ clientId: uuid });
export type PhotoClientParams = z.infer<typeof PhotoClientParamsSchema>;

export const PhotoConfirmSchema = z.object({
  clientId: uuid,
  stopId: uuid,
  stage: z.enum(PHOTO_STAGES),
  bytes: z.int(),
  confirmedAt: z.string(),
});
export type PhotoConfirm = z.infer<typeof PhotoConfirmSchema>;
