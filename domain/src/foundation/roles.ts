import { memberOf } from "../member-of.ts";
import { FINANCE_IMPORT_TYPES, IMPORT_TYPES, OWNER_IMPORT_TYPES, type ImportType } from "./vocabularies.ts";

/** All roles. Where a user holds several and one must be chosen, the first of this list counts. */
export const ROLES = [
  "owner",
  "branch_manager",
  "cashier",
  "driver",
  "salesman",
  "warehouse",
  "finance_manager",
  "accountant",
  "dispatcher",
] as const;
export type Role = (typeof ROLES)[number];
export const isRole = memberOf(ROLES);

export const CAPABILITIES = [
  "quotes.write",
  "quotes.followup",
  "quotes.approve",
  "tasks",
  "feedback",
  "dashboard",
  "catalog",
  "stock",
  "customers",
  "suppliers",
  "imports",
  "users",
  "employees",
  "employees.manage",
  "visits",
  "kpis",
  "deliveries",
  "dispatch",
  "assistant",
  "finance",
  "books",
  "payroll",
  "model",
  "costs",
  "barcodes",
  "meetings",
  "help",
  "checkout",
  "fleet",
] as const;
export type Capability = (typeof CAPABILITIES)[number];

export const ROLE_CAPABILITIES: Readonly<Record<Role, ReadonlySet<Capability>>> = {
  owner: new Set(CAPABILITIES),
  branch_manager: new Set([
    "quotes.write",
    "quotes.approve",
    "tasks",
    "dashboard",
    "catalog",
    "stock",
    "customers",
    "suppliers",
    "imports",
    "employees",
    "visits",
    "kpis",
    "dispatch",
    "assistant",
    "books",
    "costs",
    "barcodes",
    "meetings",
    "help",
    "checkout",
  ]),
  cashier: new Set(["dashboard", "catalog", "stock", "customers", "help", "checkout"]),
  driver: new Set(["deliveries", "help"]),
  salesman: new Set(["catalog", "customers", "visits", "kpis", "help"]),
  warehouse: new Set(["catalog", "stock", "dispatch", "barcodes", "help"]),
  finance_manager: new Set([
    "dashboard",
    "catalog",
    "stock",
    "customers",
    "suppliers",
    "imports",
    "kpis",
    "finance",
    "costs",
    "help",
  ]),
  accountant: new Set(["books", "help"]),
  dispatcher: new Set(["dispatch", "help"]),
};

/**
 * Whether a role has a capability. Raises for anything that is no role, so that nothing is ever granted by accident.
 */
export function roleCan(role: Role, capability: Capability): boolean {
  if (!isRole(role)) throw new Error(`Not a role: ${String(role)}`);
  return ROLE_CAPABILITIES[role].has(capability);
}

/** The kinds of data file a role may import. */
export function importTypesFor(role: Role): ImportType[] {
  if (!roleCan(role, "imports")) return [];
  return IMPORT_TYPES.filter(
    (type) =>
      (role === "owner" || !isOwnerImport(type)) && (roleCan(role, "finance") || !isFinanceImport(type)),
  );
}

const isOwnerImport = memberOf(OWNER_IMPORT_TYPES);
const isFinanceImport = memberOf(FINANCE_IMPORT_TYPES);

export const ADMIN_ROLES: readonly Role[] = ["owner"];

export const SUPPLIER_STATEMENT_ROLES: readonly Role[] = [
  "owner",
  "finance_manager",
  "accountant",
  "branch_manager",
];

export const MORNING_AUDIT_ROLES = ["owner", "finance_manager"] as const satisfies readonly Role[];
export const canReceiveMorningAudit = memberOf(MORNING_AUDIT_ROLES);

export const SALES_FIGURE_ROLES = [
  "owner",
  "branch_manager",
  "finance_manager",
] as const satisfies readonly Role[];
export const canSeeSalesFigures = memberOf(SALES_FIGURE_ROLES);

/** Users limited to the branches of their own record. */
export const BRANCH_SCOPED_ROLES = [
  "branch_manager",
  "cashier",
  "warehouse",
  "dispatcher",
  "accountant",
] as const satisfies readonly Role[];
export const roleUsesBranchScope = memberOf(BRANCH_SCOPED_ROLES);

/** Users who must be linked to an employee record. */
export const EMPLOYEE_LINKED_ROLES = ["driver", "salesman"] as const satisfies readonly Role[];
export const roleNeedsEmployee = memberOf(EMPLOYEE_LINKED_ROLES);

export const TEST_ACCOUNT_ROLES = [
  "salesman",
  "dispatcher",
  "driver",
  "cashier",
] as const satisfies readonly Role[];
export const roleAllowedForTest = memberOf(TEST_ACCOUNT_ROLES);
export const TEST_ROLE_MESSAGE = "A test account is a salesman, dispatcher, driver or cashier";
export const TEST_REFUSED_CAPABILITIES: readonly Capability[] = ["imports", "assistant", "model", "meetings"];
