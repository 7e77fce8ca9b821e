import * as z from "zod";
import { withoutDirectionMarks } from "../direction-marks.ts";
import { afterFields, hasAnyField, codeText, count, offsetDateTime, trimmedText, uuid } from "../fields.ts";
import { roleAllowedForTest, TEST_ROLE_MESSAGE } from "./roles.ts";
import { RoleSchema } from "./session-records.ts";

/** Days that a temporary password stays valid. */
export const TEMP_PASSWORD_VALID_DAYS = 7;
/** Days without a sign-in after which a user counts as dormant. */
export const DORMANT_AFTER_DAYS = 60;
/** Days before the end of an access from which it counts as expiring soon. */
export const EXPIRES_SOON_DAYS = 3;

export const USER_STATUSES = ["invited", "active", "disabled", "expired", "removed"] as const;

export const ACCESS_ISSUE_SEVERITY = {
  employee_missing: "error",
  employee_mismatch: "error",
  unknown_branch: "error",
  owner_mfa_off: "warning",
  sign_in_missing: "warning",
  sign_in_mismatch: "warning",
  invite_stale: "warning",
  all_branches: "info",
  dormant: "info",
  expires_soon: "info",
  test_no_expiry: "error",
} as const;
export type AccessIssue = keyof typeof ACCESS_ISSUE_SEVERITY;
export const ACCESS_ISSUES = Object.keys(ACCESS_ISSUE_SEVERITY) as readonly AccessIssue[];

/** An e-mail address. A text that is too long never reaches the pattern, which would take very long over it. */
const email = z
  .string()
  .overwrite(withoutDirectionMarks)
  .trim()
  .toLowerCase()
  .max(254, { abort: true })
  .regex(/^[^\s@<>"]+@[^\s@<>"]+\.[^\s@<>"]+$/, "Invalid email address");
const personName = trimmedText(1, 120);
const branchScope = z.array(codeText).max(50);

/** Takes any address: also ask `canPrepareStaffAccess`, or outsiders get access. */
export const PrepareStaffAccessSchema = z.strictObject({
  email,
  name: personName,
  role: RoleSchema,
  branchScope,
  employeeCode: codeText.nullable(),
  accessExpiresAt: offsetDateTime.nullable(),
});
export type PrepareStaffAccess = z.infer<typeof PrepareStaffAccessSchema>;

/** The user's account at the identity service. */
export const SignInSchema = z.object({
  status: z.string(),
  enabled: z.boolean(),
  mfa: z.boolean().nullable(),
  updatedAt: offsetDateTime.nullable(),
});

export const UserSchema = z.object({
  id: uuid,
  cognitoSub: z.string(),
  email: z.string().nullable(),
  name: z.string().nullable(),
  nameEn: z.string().nullish(),
  role: RoleSchema,
  branchScope: z.array(z.string()),
  employeeCode: z.string().nullable(),
  employeeName: z.string().nullable(),
  employeeNameEn: z.string().nullish(),
  isActive: z.boolean(),
  lastLoginAt: z.string().nullable(),
  createdAt: z.string(),
  accessExpiresAt: offsetDateTime.nullable(),
  removedAt: offsetDateTime.nullable(),
  status: z.enum(USER_STATUSES),
  signIn: SignInSchema.nullable(),
  issues: z.array(z.enum(ACCESS_ISSUES)),
  /** Whether the user is the one who asks. */
  isSelf: z.boolean(),
  quotePriceAlerts: z.boolean().optional(),
  morningAuditEnabled: z.boolean().optional(),
  isTest: z.boolean(),
  sandboxEmployeeCode: z.string().nullable(),
});
export type User = z.infer<typeof UserSchema>;

export const UsersQuerySchema = z.object({ removed: z.enum(["true", "false"]).optional() });

export const UsersListSchema = z.object({
  users: z.array(UserSchema),
  directory: z.object({ kind: z.enum(["cognito", "memory", "none"]), available: z.boolean() }),
  pendingSignIns: z.array(
    z.object({
      sub: z.string(),
      email: z.string().nullable(),
      status: z.string(),
      enabled: z.boolean(),
      createdAt: offsetDateTime.nullable(),
    }),
  ),
  counts: z.object({
    active: count,
    invited: count,
    disabled: count,
    expired: count,
    removed: count,
    attention: count,
  }),
});
export type UsersList = z.infer<typeof UsersListSchema>;

export const CreateUserSchema = z
  .object({
    email,
    name: personName,
    role: RoleSchema,
    branchScope: branchScope.default([]),
    employeeCode: codeText.nullable().default(null),
    accessExpiresAt: offsetDateTime.nullable().default(null),
    isTest: z.boolean().default(false),
    testStaff: z.object({ code: codeText, name: personName, branchCode: codeText }).nullable().default(null),
  })
  .refine((user) => !user.isTest || roleAllowedForTest(user.role), {
    ...afterFields,
    path: ["role"],
    message: TEST_ROLE_MESSAGE,
  });
export type CreateUser = z.infer<typeof CreateUserSchema>;

/** For a test account also ask `roleAllowedForTest`, or it may become an owner's. */
export const UpdateUserSchema = z
  .object({
    name: personName.optional(),
    role: RoleSchema.optional(),
    branchScope: branchScope.optional(),
    isActive: z.boolean().optional(),
    quotePriceAlerts: z.boolean().optional(),
    employeeCode: codeText.nullish(),
    accessExpiresAt: offsetDateTime.nullish(),
  })
  .refine(hasAnyField, {
    ...afterFields,
    message: "Provide at least one field",
  });
export type UpdateUser = z.infer<typeof UpdateUserSchema>;

/** What the administrator hands to a new user, once. */
export const TemporarySignInSchema = z.object({
  email: z.string(),
  temporaryPassword: z.string(),
  expiresAt: offsetDateTime,
});

export const UserWithSignInSchema = z.object({ user: UserSchema, signIn: TemporarySignInSchema });

export const RemoveUserSchema = z.object({ deactivateEmployee: z.boolean().default(false) });

export const RemoveUserResultSchema = z.object({
  user: UserSchema,
  /** The employee whose record went inactive with the user. */
  employeeDeactivated: z.string().nullable(),
});
