import * as z from "zod";
import { VEHICLE_CLASSES } from "../delivery/vocabulary.ts";
import { withoutDirectionMarks } from "../direction-marks.ts";
import { afterFields, codeText, count, hasAnyField, trimmedText } from "../fields.ts";
import { ROLES } from "../foundation/roles.ts";
import { PaginationQuerySchema } from "../foundation/session-records.ts";
import { normalizeSaudiMobile } from "../foundation/text.ts";

export const EMPLOYEE_ROLE_VALUES = [...ROLES, "other"] as const;

/** The roles that can be given to an employee; a record may already have one of the others. */
export const EMPLOYEE_ROLES = [
  "salesman",
  "driver",
  "warehouse",
  "cashier",
  "branch_manager",
  "other",
] as const;
export const EmployeeRoleSchema = z.enum(EMPLOYEE_ROLES);
export type EmployeeRole = z.infer<typeof EmployeeRoleSchema>;

/** A phone number, kept as typed, in any of the three digit sets. */
const phone = trimmedText(1, 20).refine(isPhone, { message: "Invalid phone number" });

function isPhone(text: string): boolean {
  const digits = normalizeSaudiMobile(text) ?? "";
  const written = withoutDirectionMarks(text);
  return /^[\d\u0660-\u0669\u06f0-\u06f9 +()-]*$/.test(written) && /^(?:\+9665\d{8}|\d{7,15})$/.test(digits);
}

export const EmployeeFieldsSchema = z.object({
  name: trimmedText(1, 200),
  role: EmployeeRoleSchema,
  branchCode: codeText,
  /** The employee's number as a salesman in the ERP. */
  onyxCode: z
    .string()
    .trim()
    .regex(/^\d{1,10}$/, "ONYX salesman code must be digits")
    .nullish(),
  licensedVehicleClasses: z.array(z.enum(VEHICLE_CLASSES)).max(VEHICLE_CLASSES.length).nullish(),
  phone: phone.nullish(),
  isActive: z.boolean(),
});
export type EmployeeFields = z.infer<typeof EmployeeFieldsSchema>;

export const CreateEmployeeSchema = EmployeeFieldsSchema.extend({
  code: codeText,
  isActive: z.boolean().default(true),
});
export type CreateEmployee = z.infer<typeof CreateEmployeeSchema>;

export const UpdateEmployeeSchema = EmployeeFieldsSchema.partial().refine(hasAnyField, {
  ...afterFields,
  message: "Provide at least one employee field",
});
export type UpdateEmployee = z.infer<typeof UpdateEmployeeSchema>;

export const EmployeeParamsSchema = z.object({ code: codeText });

export const EmployeesQuerySchema = PaginationQuerySchema.extend({
  role: EmployeeRoleSchema.optional(),
  branch: codeText.optional(),
});
export type EmployeesQuery = z.infer<typeof EmployeesQuerySchema>;

export const EmployeeSchema = EmployeeFieldsSchema.extend({
  nameEn: z.string().nullish(),
  code: z.string(),
  role: z.enum(EMPLOYEE_ROLE_VALUES),
  branchCode: z.string().nullable(),
  onyxCode: z.string().nullable(),
  phone: z.string().nullable(),
});
export type Employee = z.infer<typeof EmployeeSchema>;

/** The answer to a change, with how many visits and sales documents are linked to the employee. */
export const EmployeeWriteSchema = z.object({
  employee: EmployeeSchema,
  visitsLinked: count,
  salesLinked: count,
});
export type EmployeeWrite = z.infer<typeof EmployeeWriteSchema>;

export const SALES_REP_LINK_METHODS = ["code", "name", "first_names"] as const;

/** The salesmen whom the ERP knows, and the employees that they are. */
export const SalesRepsSchema = z.object({
  updatedAt: z.string().nullable(),
  reps: z.array(
    z.object({
      code: z.string(),
      name: z.string(),
      nameEn: z.string().nullish(),
      isActive: z.boolean(),
      employeeCode: z.string().nullable(),
      employeeName: z.string().nullable(),
      employeeNameEn: z.string().nullish(),
      linkMethod: z.enum(SALES_REP_LINK_METHODS).nullable(),
      salesDocuments: count,
      lastSale: z.string().nullable(),
    }),
  ),
  /** Codes on sales documents that belong to no salesman. */
  unknownCodes: z.array(z.object({ code: z.string(), salesDocuments: count })),
});
export type SalesReps = z.infer<typeof SalesRepsSchema>;
