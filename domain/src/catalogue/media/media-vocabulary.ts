import { hostPattern, VIDEO_HOST, VIDEO_THUMBNAIL_HOSTS } from "../../foundation/settings.ts";

export const MEDIA_KINDS = ["photo", "drawing", "video", "document"] as const;
export const MEDIA_STATUSES = ["pending", "processing", "ready", "failed"] as const;
/** The online store, or a member of staff. */
export const MEDIA_SOURCES = ["salla", "upload"] as const;
/** Where the online store shows a file. */
export const SALLA_MEDIA_ROLES = ["gallery", "description"] as const;

/** A listing of the online store is a product or one of its options. */
export const SALLA_KINDS = ["product", "option"] as const;
/** How far a listing is tied to an item of the catalogue. */
export const SALLA_MATCH_STATUSES = ["unmatched", "suggested", "auto", "confirmed", "rejected"] as const;
export type SallaMatchStatus = (typeof SALLA_MATCH_STATUSES)[number];
export const SALLA_LINKED_STATUSES: readonly SallaMatchStatus[] = ["auto", "confirmed"];
/** The statuses in which no person has decided yet. */
export const SALLA_OPEN_STATUSES: readonly SallaMatchStatus[] = ["unmatched", "suggested", "auto"];
/** What a match rests on; a person's choice is "manual". */
export const SALLA_MATCH_BASES = ["sku", "barcode", "model", "name", "manual"] as const;
export type SallaMatchBasis = (typeof SALLA_MATCH_BASES)[number];

/** How an uploaded file found its item: named by the uploader, or by something in the file's name. */
export const MEDIA_ASSIGN_BASES = ["given", "item_code", "salla_id", "model"] as const;
export type MediaAssignBasis = (typeof MEDIA_ASSIGN_BASES)[number];

const MIB = 1024 * 1024;
export const MEDIA_LIMITS = {
  maxUploadBytes: 100 * MIB,
  /** The most bytes of a file that is fetched by its link. */
  maxRemoteBytes: 30 * MIB,
  maxFilesPerRequest: 50,
  maxInputPixels: 100_000_000,
  /** How often one file is tried before it counts as failed. */
  maxAttempts: 3,
  uploadTtlSeconds: 900,
} as const;

/** Pixels of the thumbnail, the display and the large image. */
export const MEDIA_WIDTHS = [320, 960, 1920] as const;

const THUMBNAIL = new RegExp(`^https?://${hostPattern(VIDEO_THUMBNAIL_HOSTS)}/vi/([\\w-]{6,20})/`);

/** The online store shows a video as the link of its thumbnail. */
export const youtubeVideoId = (link: string): string | null => THUMBNAIL.exec(link)?.[1] ?? null;

export const youtubeWatchUrl = (videoId: string): string => `https://${VIDEO_HOST}/watch?v=${videoId}`;
