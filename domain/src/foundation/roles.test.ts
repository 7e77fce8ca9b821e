import {
  CAPABILITIES,
  importTypesFor,
  isRole,
  ROLE_CAPABILITIES,
  roleAllowedForTest,
  roleCan,
  ROLES,
  type Capability,
  type Role,
} from "./roles.ts";
import { IMPORT_TYPES } from "./vocabularies.ts";

const strangers = ["Owner", "constructor", "__proto__", "toString", "", null, undefined, 5, ["owner"]];

test("each role holds exactly its own number of capabilities", () => {
  const counts = ROLES.map((role) => [role, ROLE_CAPABILITIES[role].size]);
  expect(Object.fromEntries(counts)).toEqual({
    owner: 29,
    branch_manager: 20,
    cashier: 6,
    driver: 2,
    salesman: 5,
    warehouse: 5,
    finance_manager: 10,
    accountant: 2,
    dispatcher: 2,
  });
});

test.each<[Capability, Role[]]>([
  ["help", [...ROLES]],
  ["deliveries", ["owner", "driver"]],
  ["dispatch", ["owner", "branch_manager", "warehouse", "dispatcher"]],
  ["finance", ["owner", "finance_manager"]],
  ["books", ["owner", "branch_manager", "accountant"]],
  ["costs", ["owner", "branch_manager", "finance_manager"]],
  ["payroll", ["owner"]],
])("%s is granted to %j", (capability, roles) => {
  expect(ROLES.filter((role) => roleCan(role, capability))).toEqual(roles);
});

test("a capability is matched whole", () => {
  expect(CAPABILITIES).toContain("quotes.write");
  expect(roleCan("owner", "quotes" as Capability)).toBe(false);
});

test.each(strangers)("%p is no role and gets no answer that could grant something", (value) => {
  expect(isRole(value)).toBe(false);
  expect(roleAllowedForTest(value)).toBe(false);
  expect(() => roleCan(value as Role, "help")).toThrow();
  expect(() => importTypesFor(value as Role)).toThrow();
});

test("import kinds follow the role", () => {
  expect(importTypesFor("owner")).toEqual(IMPORT_TYPES);
  expect(importTypesFor("finance_manager")).toHaveLength(40);
  expect(importTypesFor("finance_manager")).not.toContain("employees");
  expect(importTypesFor("branch_manager")).toHaveLength(30);
  expect(importTypesFor("branch_manager")).not.toContain("vat_documents");
  expect(importTypesFor("cashier")).toEqual([]);
});
