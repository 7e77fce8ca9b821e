import { type PhotoStage, PHOTO_STAGES, POD_PHOTO_MAX_BYTES } from "@tarvo/domain/delivery/vocabulary";
import { z } from "zod";

/** Longest side of a stored photo, in pixels. */
export const PHOTO_MAX_SIDE = 1600;
/** JPEG qualities, tried in this order until the file is small enough. */
export const PHOTO_QUALITIES = [0.6, 0.4, 0.25] as const;
/** Most photos that go with a failed stop. */
export const FAIL_PHOTOS_MAX = 2;

/** A photo taken and stored on this phone. */
export interface Shot {
  clientId: string;
  uri: string;
  bytes: number;
  capturedAt: string | null;
}

/** A photo on its way to the server, with the place where its step was saved. */
export interface QueuedPhoto extends Shot {
  tripId: string;
  stopId: string;
  stage: PhotoStage;
  lat: number | null;
  lng: number | null;
  accuracyM: number | null;
}

const optionalNumber = z.number().nullable().default(null);
const QueuedPhotoSchema = z.object({
  clientId: z.string(),
  tripId: z.string(),
  stopId: z.string(),
  stage: z.enum(PHOTO_STAGES),
  uri: z.string(),
  bytes: z.number(),
  capturedAt: z.string().nullable().default(null),
  lat: optionalNumber,
  lng: optionalNumber,
  accuracyM: optionalNumber,
});

export function readQueuedPhoto(value: unknown): QueuedPhoto | null {
  return QueuedPhotoSchema.safeParse(value).data ?? null;
}

/** The side to shrink a picture to, the other one following; null when it fits. */
export function resizeTarget(
  width: number,
  height: number,
  limit = PHOTO_MAX_SIDE,
): { width: number } | { height: number } | null {
  if (Math.max(width, height) <= limit) return null;
  return width >= height ? { width: limit } : { height: limit };
}

export function photoWithinLimit(bytes: number): boolean {
  return bytes > 0 && bytes <= POD_PHOTO_MAX_BYTES;
}

export function photoFileName(clientId: string): string {
  return `${clientId}.jpg`;
}

/** The file's name when it can be one of ours. Only names are trusted: the folder may move between updates. */
export function photoName(uri: string): string | null {
  const path = uri.replace(/[?#].*$/s, "");
  const name = path.slice(path.lastIndexOf("/") + 1);
  return /^[A-Za-z0-9][A-Za-z0-9._-]*$/.test(name) ? name : null;
}
