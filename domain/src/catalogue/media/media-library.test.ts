/*
 * Holds the request schemas for media and store listings to their edges: what they refuse, what
 * they fill in and how they turn query texts into values. Most checks go through `safeParse`,
 * where refused input shows as missing `data` or a false `success`.
 */
import { complaints } from "../../testing/complaints.ts";
import {
  ItemMediaQuerySchema,
  MediaCountsSchema,
  MediaLibraryQuerySchema,
  MediaPatchSchema,
  MediaUploadRequestSchema,
} from "./media-library.ts";
import { SallaMatchSchema, SallaProductQuerySchema } from "./store-listings.ts";

test("taking a title away is a change, and no field is none", () => {
  expect(complaints(MediaPatchSchema, { title: null })).toEqual([]);
  expect(complaints(MediaPatchSchema, {})).toEqual([": Nothing to change"]);
});

// 104857600 bytes are 100 × 1024 × 1024, the value of `MEDIA_LIMITS.maxUploadBytes`; both limits
// include their last value.
test.each<[string, number, number, boolean]>([
  ["50 files", 50, 1, true],
  ["51 files", 51, 1, false],
  ["the largest file", 1, 104_857_600, true],
  ["a larger file", 1, 104_857_601, false],
  ["an empty file", 1, 0, false],
])("an upload of %s", (_, files, size, accepted) => {
  const request = { files: Array.from({ length: files }, () => ({ name: "a.jpg", size })) };
  expect(MediaUploadRequestSchema.safeParse(request).success).toBe(accepted);
});

test("queries read their texts", () => {
  // "true" gives undefined rather than false, because the enum takes only "0" and "1" and a failed
  // parse has no data.
  const hidden = (value?: string) => ItemMediaQuerySchema.safeParse({ hidden: value }).data?.hidden;
  expect([hidden(), hidden("0"), hidden("1"), hidden("true")]).toEqual([false, false, true, undefined]);
  expect(ItemMediaQuerySchema.parse({})).toEqual({ hidden: false });
  expect(MediaLibraryQuerySchema.parse({ page: "2" })).toEqual({
    filter: "unassigned",
    page: 2,
    pageSize: 50,
  });
  expect(SallaProductQuerySchema.parse({ pageSize: "10" })).toEqual({
    status: "review",
    page: 1,
    pageSize: 10,
  });
});

test("counts name every kind", () => {
  const counts = { pending: 0, processing: 0, ready: 0, failed: 0, unassigned: 0, itemsWithMedia: 0 };
  const byKind = { photo: 1, drawing: 0, video: 0, document: 0 };
  // A record keyed by an enum needs all of its keys, so a kind without files must be sent as 0.
  const { document: _, ...incomplete } = byKind;
  expect(MediaCountsSchema.safeParse({ ...counts, byKind }).success).toBe(true);
  expect(MediaCountsSchema.safeParse({ ...counts, byKind: incomplete }).success).toBe(false);
});

test("a decision on a listing is one of three, the item first", () => {
  // The union takes the first member that fits and drops the other keys, so an item code wins over
  // `reject`, and `reject` over `reset`.
  const decision = (value: object) => SallaMatchSchema.safeParse(value).data;
  expect(decision({ itemCode: " 1001 ", reject: true })).toEqual({ itemCode: "1001" });
  expect(decision({ reject: true, reset: true })).toEqual({ reject: true });
  expect(decision({ reject: false })).toBeUndefined();
  expect(decision({ itemCode: "x".repeat(33) })).toBeUndefined();
});
