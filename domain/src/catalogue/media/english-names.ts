import * as z from "zod";
import { afterFields, count, queryNumber, reportBroken, uuid } from "../../fields.ts";
import { type Capability, type Role, roleCan } from "../../foundation/roles.ts";
import { AI_ACCOUNT_PROBLEMS } from "../../foundation/vocabularies.ts";
import { memberOf } from "../../member-of.ts";

/** Values that many records share; a dictionary holds the English of each once. */
export const REPEATED_VALUE_KINDS = [
  "district",
  "city",
  "unit",
  "itemCategory",
  "documentType",
  "paymentMethod",
  "accountCategory",
  "customerGroup",
  "customerType",
] as const;
export type RepeatedValueKind = (typeof REPEATED_VALUE_KINDS)[number];
export const isRepeatedValueKind = memberOf(REPEATED_VALUE_KINDS);

export const ENGLISH_NAME_KINDS = [
  "item",
  "customer",
  "supplier",
  "employee",
  "account",
  "region",
  "location",
  "onyxBranch",
  "onyxWarehouse",
  "cashBox",
  "shop",
  "salesRep",
  "project",
  "user",
  "site",
  "siteContact",
  "fieldContact",
  "sallaProduct",
  "supplierProduct",
  "rebateTerm",
  "companyContact",
  "company",
  ...REPEATED_VALUE_KINDS,
] as const;
export type EnglishNameKind = (typeof ENGLISH_NAME_KINDS)[number];

export const ENGLISH_NAME_REVIEW_ROLES: readonly Role[] = ["owner", "branch_manager", "finance_manager"];
const isReviewer = memberOf(ENGLISH_NAME_REVIEW_ROLES);

/** What a manager must be allowed to do to correct the names of a kind; the kinds left out are the owner's. */
const CAPABILITY_FOR: Partial<Record<EnglishNameKind, Capability>> = {
  item: "catalog",
  customer: "customers",
  supplier: "suppliers",
  employee: "employees",
  account: "finance",
  region: "dashboard",
};

export function canCorrectEnglishName(role: Role, kind: EnglishNameKind): boolean {
  if (role === "owner") return true;
  if (!isReviewer(role)) return false;
  const capability = CAPABILITY_FOR[kind];
  return isRepeatedValueKind(kind) || (capability !== undefined && roleCan(role, capability));
}

/** Whether a value is English. An Arabic comma or digit is enough to make it Arabic. */
export const isEnglishValue = (text: string): boolean =>
  /[A-Za-z0-9]/.test(text) && !/\p{Script_Extensions=Arabic}/u.test(text);

/** Records in one page of the review. */
export const ENGLISH_NAME_REVIEW_LIMIT = 50;

const recordKey = z.string().min(1).max(100);

export const RepeatedValueDictionarySchema = z.object({
  values: z.array(z.object({ kind: z.enum(REPEATED_VALUE_KINDS), nameAr: z.string(), nameEn: z.string() })),
});
export type RepeatedValueDictionary = z.infer<typeof RepeatedValueDictionarySchema>;

/** Asks for the records of one kind, or of all kinds where none is given. */
export const EnglishNameReviewQuerySchema = z.object({
  kind: z.enum(ENGLISH_NAME_KINDS).optional(),
  offset: queryNumber(count).default(0),
});
export type EnglishNameReviewQuery = z.infer<typeof EnglishNameReviewQuerySchema>;

export const EnglishNameReviewSchema = z.object({
  records: z.array(
    z.object({ kind: z.enum(ENGLISH_NAME_KINDS), key: recordKey, nameAr: z.string(), nameEn: z.string() }),
  ),
  hasMore: z.boolean(),
});
export type EnglishNameReview = z.infer<typeof EnglishNameReviewSchema>;

/** A name without NUL and half characters, since the database takes neither. */
export const EnglishNameTextSchema = z
  .string()
  .trim()
  .regex(/^[^\0\p{Surrogate}]+$/u, "Invalid name");

export const EnglishNameEditSchema = z
  .strictObject({
    kind: z.enum(ENGLISH_NAME_KINDS),
    key: recordKey,
    nameEn: EnglishNameTextSchema.max(512),
  })
  .superRefine(
    reportBroken([
      {
        field: "nameEn",
        message: "Use English for the translated value",
        broken: ({ kind, nameEn }) => isRepeatedValueKind(kind) && !isEnglishValue(nameEn),
      },
    ]),
    afterFields,
  );
export type EnglishNameEdit = z.infer<typeof EnglishNameEditSchema>;

export const EnglishNameTranslationQuerySchema = EnglishNameReviewQuerySchema.pick({ kind: true });
export type EnglishNameTranslationQuery = z.infer<typeof EnglishNameTranslationQuerySchema>;

const usd = z.number().min(0);

/** What a translation of all missing names would cost, shown before it is confirmed. */
export const EnglishNameTranslationPreviewSchema = z.object({
  kinds: z.array(z.object({ kind: z.enum(ENGLISH_NAME_KINDS), missing: count, estimatedUsd: usd })),
  estimatedUsd: usd,
  /** How many names wait for their translation already. */
  waiting: count,
  accountProblem: z.enum(AI_ACCOUNT_PROBLEMS).nullable(),
});
export type EnglishNameTranslationPreview = z.infer<typeof EnglishNameTranslationPreviewSchema>;

export const EnglishNameTranslationStartSchema = z.strictObject({
  kind: z.enum(ENGLISH_NAME_KINDS).optional(),
  confirmed: z.literal(true),
  confirmationId: uuid,
  /** How many names the preview counted; no more are sent. */
  maxNames: count,
});
export type EnglishNameTranslationStart = z.infer<typeof EnglishNameTranslationStartSchema>;

export const EnglishNameTranslationSubmissionSchema = z.object({ submitted: count });
export type EnglishNameTranslationSubmission = z.infer<typeof EnglishNameTranslationSubmissionSchema>;
