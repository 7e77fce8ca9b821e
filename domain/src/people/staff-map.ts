import * as z from "zod";
import { afterFields, calendarDate, codeText, offsetDateTime, uuid } from "../fields.ts";
import { EMPLOYEE_ROLE_VALUES } from "./employees.ts";
import { workText } from "./private-details.ts";

/** "selvan" and "cedar" are branches, the others departments. */
export const STAFF_MAP_TEAMS = [
  "lead",
  "tech",
  "admin",
  "finance",
  "purch",
  "selvan",
  "cedar",
  "elec",
  "stores",
  "delivery",
  "other",
] as const;
export const STAFF_MAP_LINK_KINDS = ["reports", "goes", "comes"] as const;
export const STAFF_MAP_DAYS = 7;

const text = (min: number, max: number) =>
  workText(min, max, "Remove contact numbers, identifiers and credentials from the staff map.");
const areaKey = z.string().regex(/^[a-z][a-z0-9_-]{1,31}$/);
const linkKind = z.enum(STAFF_MAP_LINK_KINDS);

export const StaffMapPersonSchema = z.strictObject({
  staffCode: codeText,
  name: text(1, 80),
  nameAr: text(0, 120),
  title: text(0, 200),
  /** The title in the person's own words. */
  titleOwn: text(0, 240),
  team: z.enum(STAFF_MAP_TEAMS),
  ring: z.enum(["core", "hub", "outer"]),
  status: z.enum(["confirmed", "unconfirmed", "pending"]),
  listed: z.boolean(),
  score: z.int().min(0).max(100),
  summary: text(0, 1200),
  broad: text(0, 120),
  areas: z.array(z.strictObject({ key: areaKey, extra: z.boolean() })).max(40),
  tasks: z.array(z.strictObject({ text: text(1, 240), extra: z.boolean() })).max(40),
});
export type StaffMapPerson = z.infer<typeof StaffMapPersonSchema>;

export const StaffMapAreaSchema = z.strictObject({
  key: areaKey,
  en: text(1, 80),
  ar: text(1, 80),
  thin: z.boolean(),
});
export type StaffMapArea = z.infer<typeof StaffMapAreaSchema>;

export const StaffMapLinkSchema = z.strictObject({
  from: codeText,
  to: codeText,
  kinds: z.array(linkKind).min(1).max(STAFF_MAP_LINK_KINDS.length),
});
export type StaffMapLink = z.infer<typeof StaffMapLinkSchema>;

const interviewed = z.int().min(0).max(2000);

const snapshot = z.strictObject({
  generatedAt: offsetDateTime,
  sourceRef: z.string().regex(/^[0-9a-f]{64}$/),
  interviews: z.strictObject({ confirmed: interviewed, inRun: interviewed }),
  people: z.array(StaffMapPersonSchema).min(1).max(400),
  links: z.array(StaffMapLinkSchema).max(4000),
  areas: z.array(StaffMapAreaSchema).max(60),
});
export type StaffMapSnapshot = z.infer<typeof snapshot>;

/** Who does what, and who works with whom, as one whole. */
export const StaffMapSnapshotSchema = snapshot.superRefine((map, context) => {
  for (const [field, message] of breaches(map)) {
    context.addIssue({ code: "custom", path: [field], message });
  }
}, afterFields);

function* breaches({ people, links, areas }: StaffMapSnapshot): Generator<[string, string]> {
  const codes = new Set<string>();
  for (const { staffCode } of people) {
    if (codes.has(staffCode)) yield ["people", `${staffCode} appears twice.`];
    codes.add(staffCode);
  }
  const keys = new Set(areas.map(({ key }) => key));
  if (keys.size < areas.length) yield ["areas", "An area appears twice."];
  for (const { from, to } of links) {
    if (from === to || !codes.has(from) || !codes.has(to)) {
      yield ["links", "A link must join two people on the map."];
    }
  }
  for (const person of people) {
    for (const { key } of person.areas) {
      if (!keys.has(key)) yield ["people", `${key} is not one of the map's areas.`];
    }
  }
}

export const StaffMapStateSchema = z.object({
  map: z
    .object({
      id: uuid,
      publishedAt: offsetDateTime,
      expiresAt: offsetDateTime,
      dismissed: z.boolean(),
      snapshot: StaffMapSnapshotSchema,
    })
    .nullable(),
});
export type StaffMapState = z.infer<typeof StaffMapStateSchema>;

export const StaffMapParamsSchema = z.object({ id: uuid });

export const STAFF_MAP_EDITABLE_FIELDS = ["title", "titleOwn", "team", "ring", "areas", "listed"] as const;

/** Adds one kind to a link, or takes it away. */
export const StaffMapLinkChangeSchema = z.strictObject({
  type: z.literal("link"),
  from: codeText,
  to: codeText,
  kind: linkKind,
  add: z.boolean(),
});
export type StaffMapLinkChange = z.infer<typeof StaffMapLinkChangeSchema>;

export const StaffMapCorrectionSchema = z.discriminatedUnion("type", [
  StaffMapPersonSchema.pick({
    staffCode: true,
    title: true,
    titleOwn: true,
    team: true,
    ring: true,
    areas: true,
    listed: true,
  }).extend({ type: z.literal("person") }),
  StaffMapLinkChangeSchema,
]);
export type StaffMapCorrection = z.infer<typeof StaffMapCorrectionSchema>;

/** `currentId` is the version that the client takes for the current one. */
export const StaffMapRestoreSchema = z.strictObject({ currentId: uuid.nullable() });
export type StaffMapRestore = z.infer<typeof StaffMapRestoreSchema>;

export const StaffMapChangeSchema = z.discriminatedUnion("type", [
  z.object({
    type: z.literal("person"),
    staffCode: z.string(),
    fields: z.array(z.enum(STAFF_MAP_EDITABLE_FIELDS)),
  }),
  StaffMapLinkChangeSchema,
  z.object({ type: z.literal("restore"), versionId: uuid }),
]);
export type StaffMapChange = z.infer<typeof StaffMapChangeSchema>;

export const StaffMapPageStateSchema = StaffMapStateSchema.extend({
  /** People on the map who have left the firm. */
  left: z.array(z.object({ staffCode: codeText, leftAt: calendarDate.nullable() })),
  /** Employees who aren't on the map. */
  missing: z.array(
    z.object({
      staffCode: codeText,
      name: z.string(),
      nameEn: z.string().nullish(),
      role: z.enum(EMPLOYEE_ROLE_VALUES),
      locationAr: z.string().nullable(),
      locationEn: z.string().nullable(),
    }),
  ),
  history: z.array(
    z.object({
      id: uuid,
      kind: z.enum(["uploaded", "built_in", "corrected", "restored"]),
      publishedAt: offsetDateTime,
      publishedBy: z.string(),
      publishedByEn: z.string().nullish(),
      change: StaffMapChangeSchema.nullable(),
    }),
  ),
});
export type StaffMapPageState = z.infer<typeof StaffMapPageStateSchema>;
