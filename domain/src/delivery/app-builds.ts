import * as z from "zod";
import { utcDateTime } from "../fields.ts";

export const DriverAppBuildIdentity = z.strictObject({
  profile: z.literal("preview"),
  versionCode: z.int().positive(),
  commit: z.string().regex(/^[0-9a-f]{40}$/),
});
export type DriverAppBuildIdentity = z.infer<typeof DriverAppBuildIdentity>;

export const DriverAppBuild = DriverAppBuildIdentity.extend({
  versionName: z.string().min(1).max(128),
  commitSummary: z.string(),
  builtAt: utcDateTime,
  latest: z.boolean(),
});
export type DriverAppBuild = z.infer<typeof DriverAppBuild>;

export const DriverAppBuildList = z.object({ builds: z.array(DriverAppBuild) });
export type DriverAppBuildList = z.infer<typeof DriverAppBuildList>;

export const DriverAppDownload = z.object({
  url: z.url(),
  expiresAt: utcDateTime,
  expiryKnown: z.boolean(),
});
export type DriverAppDownload = z.infer<typeof DriverAppDownload>;
