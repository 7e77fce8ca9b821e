/*
 * Describes in Zod the requests and answers about media files, with the TypeScript types inferred
 * from the schemas. An upload takes two steps: names and sizes are exchanged for tickets, then the
 * keys of those tickets come back in a registration, which answers with media ids and any items
 * found. `MediaFileSchema` is the shape shared by an item's media and the rows of the library.
 * Word lists and limits come from the media vocabulary, so a change there changes what is accepted
 * here.
 */
import * as z from "zod";
import {
  afterFields,
  codeText,
  count,
  hasAnyField,
  itemNames,
  queryNumber,
  trimmedText,
  uuid,
} from "../../fields.ts";
import {
  MEDIA_ASSIGN_BASES,
  MEDIA_KINDS,
  MEDIA_LIMITS,
  MEDIA_SOURCES,
  MEDIA_STATUSES,
  SALLA_MATCH_STATUSES,
  SALLA_MEDIA_ROLES,
} from "./media-vocabulary.ts";

const kind = z.enum(MEDIA_KINDS);
const fileName = trimmedText(1, 255);
/**
 * The lower bound of 0 lets an empty title through, while a file name needs at least one
 * character.
 */
const title = trimmedText(0, 200);
/**
 * Upload and registration share these bounds of 1 to 50 files, so a batch that got its tickets
 * together can also be registered together.
 */
const filesOf = <File extends z.ZodType>(file: File) =>
  z.array(file).min(1).max(MEDIA_LIMITS.maxFilesPerRequest);

/**
 * Unknown values must be sent as null, since a nullable field may not be left out. `role` adds
 * "upload" for files that have no place in the online store.
 */
export const MediaFileSchema = z.object({
  id: uuid,
  kind,
  status: z.enum(MEDIA_STATUSES),
  source: z.enum(MEDIA_SOURCES),
  role: z.enum([...SALLA_MEDIA_ROLES, "upload"]),
  title: z.string().nullable(),
  fileName: z.string().nullable(),
  contentType: z.string().nullable(),
  bytes: z.int().nullable(),
  width: z.int().nullable(),
  height: z.int().nullable(),
  /** Whether a person chose the kind; otherwise the file tells it. */
  kindChosen: z.boolean(),
  hidden: z.boolean(),
  /** What the file stands for, such as a video's page. */
  linkUrl: z.string().nullable(),
  thumbUrl: z.string().nullable(),
  displayUrl: z.string().nullable(),
  largeUrl: z.string().nullable(),
  downloadUrl: z.string().nullable(),
  /** Why processing failed. */
  error: z.string().nullable(),
});
export type MediaFile = z.infer<typeof MediaFileSchema>;

export const ItemMediaSchema = z.object({
  itemCode: z.string(),
  files: z.array(MediaFileSchema),
  pending: count,
  /** The online store's listings of the item. */
  salla: z.array(
    z.object({
      sallaId: z.string(),
      name: z.string(),
      nameEn: z.string().nullish(),
      matchStatus: z.enum(SALLA_MATCH_STATUSES),
    }),
  ),
});
export type ItemMedia = z.infer<typeof ItemMediaSchema>;

/** `hidden` asks for hidden files too. */
export const ItemMediaQuerySchema = z.object({
  hidden: z
    .enum(["0", "1"])
    .optional()
    .transform((value) => value === "1"),
});
/**
 * This is the type after the transform: `hidden` is a boolean here, and false where the query
 * leaves it out.
 */
export type ItemMediaQuery = z.infer<typeof ItemMediaQuerySchema>;

/**
 * A null title counts as a change, but `{}` is refused. `kind` and `hidden` can be changed, not
 * set to null.
 */
export const MediaPatchSchema = z
  .object({
    kind: kind.optional(),
    hidden: z.boolean().optional(),
    /** Null takes the title away. */
    title: title.nullish(),
  })
  .refine(hasAnyField, { message: "Nothing to change", ...afterFields });
export type MediaPatch = z.infer<typeof MediaPatchSchema>;

export const MediaUploadRequestSchema = z.object({
  files: filesOf(
    z.object({
      name: fileName,
      size: z.int().min(1).max(MEDIA_LIMITS.maxUploadBytes),
      contentType: trimmedText(0, 100).optional(),
    }),
  ),
});
export type MediaUploadRequest = z.infer<typeof MediaUploadRequestSchema>;

/** Where to put one file, and under which key to register it then. */
export const MediaUploadTicketSchema = z.object({
  key: z.string(),
  url: z.string(),
  contentType: z.string(),
  /** Seconds. */
  expiresIn: z.int(),
});
export const MediaUploadResponseSchema = z.object({ uploads: z.array(MediaUploadTicketSchema) });
export type MediaUploadResponse = z.infer<typeof MediaUploadResponseSchema>;

/** The keys come back from the client: the server must check that it gave them out to this user. */
export const MediaRegisterSchema = z.object({
  files: filesOf(
    z.object({
      key: z.string().min(1).max(300),
      name: fileName,
      itemCode: codeText.optional(),
      kind: kind.optional(),
      title: title.optional(),
    }),
  ),
});
export type MediaRegister = z.infer<typeof MediaRegisterSchema>;

/**
 * Each result repeats the key it was registered under, so a client can join results to its files
 * without relying on their order. `itemCode` is null for a file without an item.
 */
export const MediaRegisterResultSchema = z.object({
  files: z.array(
    z.object({
      key: z.string(),
      mediaId: uuid,
      itemCode: z.string().nullable(),
      assignedBy: z.enum(MEDIA_ASSIGN_BASES).nullable(),
    }),
  ),
});
export type MediaRegisterResult = z.infer<typeof MediaRegisterResultSchema>;

/**
 * The names answer two questions, whether a file has an item and how its processing stands, so one
 * file can fall under several of them.
 */
export const MEDIA_LIBRARY_FILTERS = ["unassigned", "assigned", "failed", "pending", "all"] as const;

/**
 * `{ page: "2" }` reads as page 2 of the unassigned files, 50 to a page. With both upper bounds,
 * 1000 pages of 100, no row beyond the 100,000th can be asked for.
 */
export const MediaLibraryQuerySchema = z.object({
  filter: z.enum(MEDIA_LIBRARY_FILTERS).default("unassigned"),
  q: trimmedText(0, 80).optional(),
  page: queryNumber(z.int().min(1).max(1000)).default(1),
  pageSize: queryNumber(z.int().min(1).max(100)).default(50),
});
export type MediaLibraryQuery = z.infer<typeof MediaLibraryQuerySchema>;

export const MediaLibraryRowSchema = MediaFileSchema.extend({
  createdAt: z.string(),
  items: z.array(z.object(itemNames)),
});
export type MediaLibraryRow = z.infer<typeof MediaLibraryRowSchema>;

/**
 * `byKind` must hold all four kinds, with 0 for a kind that has no files. A new entry in
 * `MEDIA_KINDS` therefore makes answers without it invalid.
 */
export const MediaCountsSchema = z.object({
  pending: z.int(),
  processing: z.int(),
  ready: z.int(),
  failed: z.int(),
  unassigned: z.int(),
  byKind: z.record(kind, z.int()),
  itemsWithMedia: z.int(),
});
export type MediaCounts = z.infer<typeof MediaCountsSchema>;

export const MediaLibrarySchema = z.object({
  counts: MediaCountsSchema,
  total: z.int(),
  page: z.int(),
  pageSize: z.int(),
  rows: z.array(MediaLibraryRowSchema),
});
export type MediaLibrary = z.infer<typeof MediaLibrarySchema>;

/**
 * The code is required here, whereas a registration may leave it out.
 */
export const MediaAssignSchema = z.object({ itemCode: codeText });
export type MediaAssign = z.infer<typeof MediaAssignSchema>;

/** The answer to asking for a processing run. */
export const MediaRunResultSchema = z.object({ queued: z.int(), started: z.boolean() });
export type MediaRunResult = z.infer<typeof MediaRunResultSchema>;
