import * as z from "zod";
import { count, queryNumber, uuid } from "../fields.ts";
import { ROLES } from "./roles.ts";
import { TOKEN_SURFACES } from "./workspaces.ts";

export const RoleSchema = z.enum(ROLES);

/** The signed-in user as the server knows them: the answer of GET /v1/me. */
export const MeSchema = z.object({
  /** Whether counter, finance and books pages are for the owner alone. */
  hidePosFinance: z.boolean().optional(),
  /** Whether finance managers lose their finance pages as well. */
  hideFinanceManagers: z.boolean().optional(),
  /** The counter shift that this user is closing. */
  closingShift: z.object({ id: uuid, locationCode: z.string() }).optional(),
  whatsappEnabled: z.boolean().optional(),
  canCorrectSavedSalesEntries: z.boolean().optional(),
  sub: z.string(),
  email: z.string().nullable(),
  name: z.string().nullable(),
  nameEn: z.string().nullish(),
  role: RoleSchema,
  /** Codes of the branches that the user is limited to. */
  branchScope: z.array(z.string()),
  employeeCode: z.string().nullable(),
  /** The workspace that the token is bound to. */
  surface: z.enum(TOKEN_SURFACES),
  isTest: z.boolean(),
  /** Whether the driver's duty must be tracked. Where this is absent, it must be for test accounts only. */
  dutyTracking: z.boolean().optional(),
  viewingAs: z
    .object({
      userId: uuid,
      name: z.string().nullable(),
      nameEn: z.string().nullish(),
      role: RoleSchema,
    })
    .nullable(),
});
export type Me = z.infer<typeof MeSchema>;

/**
 * Names the user being viewed as, on every request of the console. Anybody can send it, so the server checks each time
 * whether the caller may.
 */
export const VIEW_AS_HEADER = "x-tarvo-view-as";

export const ViewAsStartSchema = z.strictObject({ userId: uuid });
export type ViewAsStart = z.infer<typeof ViewAsStartSchema>;

/** The body of every failed answer. `code` is for programs, `messages` for people. */
export const ErrorSchema = z.object({
  error: z.object({
    code: z.string(),
    message: z.string(),
    messages: z.object({ ar: z.string(), en: z.string() }).optional(),
    details: z.unknown().optional(),
  }),
});
export type ErrorBody = z.infer<typeof ErrorSchema>;

export const PaginationQuerySchema = z.object({
  q: z.string().trim().max(200).optional(),
  limit: queryNumber(z.int().min(1).max(200)).default(50),
  offset: queryNumber(count).default(0),
});
export type PaginationQuery = z.infer<typeof PaginationQuerySchema>;

/** One page of a list answer, with its rows under `key`. */
export function paginated<Item extends z.ZodType, Key extends string>(item: Item, key: Key) {
  const place = { total: z.number(), limit: z.number(), offset: z.number() };
  return z.object({ [key]: z.array(item), ...place } as Record<Key, z.ZodArray<Item>> & typeof place);
}
