import { ROLES, type Role } from "./roles.ts";
import {
  apiSurface,
  availableWorkspaces,
  managementApiOpenTo,
  pageSurface,
  parseStubToken,
  surfaceAllows,
  type TokenSurface,
} from "./workspaces.ts";

test.each([
  ["", "app"],
  ["/v1/me/", "shared"],
  ["/v1/me/tasks/5/update", "shared"],
  ["/v1/me/view-as/x", "app"],
  ["/v1/me/policy", "app"],
  ["/v1/me/tripsx", "app"],
  ["/v1/me/trips/8/stops", "delivery"],
  ["/v1/me/visit-plan", "sales"],
  ["/v1/dispatch/live-fleet", "dispatch"],
])("the API path %p belongs to %s", (path, surface) => {
  expect(apiSurface(path)).toBe(surface);
});

test("a page belongs to the workspace whose prefix covers it", () => {
  expect(["/rep/visits", "/driver/", "/drivers", "/"].map(pageSurface)).toEqual([
    "sales",
    "delivery",
    "app",
    "app",
  ]);
});

test.each<[boolean, TokenSurface, [path: string, role?: Role, method?: string]]>([
  [true, "any", ["/v1/imports"]],
  [true, "delivery", ["/v1/me/trips/", "driver"]],
  [false, "delivery", ["/v1/sales/x", "driver"]],
  [false, "delivery", ["/v1/health/db", "driver"]],
  [true, "sales", ["/v1/me/trips/7", "salesman"]],
  [false, "sales", ["/v1/me/trips/7", "driver"]],
  [false, "sales", ["/v1/me/trip-positions", "salesman"]],
  [true, "app", ["/v1/me/visits", "salesman"]],
  [false, "app", ["/v1/me/visits", "driver"]],
  [true, "app", ["/v1/me/visits"]],
  [false, "app", ["/v1/dispatch/live-fleet", "warehouse"]],
  [true, "app", ["/v1/dispatch/live-fleet", "branch_manager"]],
  [true, "app", ["/v1/dispatch/live-fleet", "owner"]],
  [false, "checkout", ["/v1/dispatch/live-fleet", "branch_manager"]],
  [false, "app", ["/v1/dispatch/trips", "owner"]],
  [true, "field", ["/v1/me/trip-positions", "salesman"]],
  [false, "field", ["/v1/me/policy", "driver"]],
  [true, "field", ["/v1/me/", "driver"]],
  [false, "field", ["/v1/me//", "driver"]],
  [false, "sales", ["/v1/me//", "salesman"]],
  [true, "field", ["/v1/visits", "salesman", "POST"]],
  [false, "field", ["/v1/visits", "salesman"]],
  [false, "field", ["/v1/visits", undefined, "POST"]],
  [true, "field", ["/v1/health/db"]],
  [false, "field", ["/v1/health/db", "driver", "POST"]],
  [true, "field", ["/v1/customers/C1/visit-preparation", "salesman"]],
  [false, "field", ["/v1/customers/C1/x/visit-preparation", "salesman"]],
  [false, "field", ["/v1/customers/C1/visit-preparation", "driver"]],
  [false, "field", ["/v1/customers/C1/visit-preparation", "salesman", "DELETE"]],
  [false, "constructor" as TokenSurface, ["/v1/sales", "owner"]],
])("%p: a token for %s calls %j", (allowed, surface, call) => {
  expect(surfaceAllows(surface, ...call)).toBe(allowed);
});

test("a caller whose role is not known gets no exception", () => {
  expect(surfaceAllows("app", "/v1/me/visits", null as unknown as Role)).toBe(false);
});

test("each role may open its own workspaces", () => {
  const open = Object.fromEntries(ROLES.map((role) => [role, availableWorkspaces(role).join(" ")]));
  expect(open).toEqual({
    owner: "app dispatch sales checkout",
    branch_manager: "app dispatch checkout",
    cashier: "checkout",
    driver: "delivery",
    salesman: "sales",
    warehouse: "dispatch",
    finance_manager: "app",
    accountant: "app",
    dispatcher: "dispatch",
  });
  expect(availableWorkspaces("owner", false)).not.toContain("sales");
});

test.each([
  [true, "GET", "/v1/suppliers/"],
  [true, "GET", "/v1/suppliers/S1"],
  [false, "DELETE", "/v1/suppliers/S1"],
  [false, "GET", "/v1/suppliers/S1/prices"],
  [true, "GET", "/v1/suppliers/S1/invoice-archive/records/4/file"],
  [false, "POST", "/v1/suppliers/S1/invoice-archive/records"],
  [false, "GET", "/v1/suppliers/S1/invoice-archive/preview"],
  [true, "POST", "/v1/suppliers/S1/invoice-archive/imports/4/submit"],
  [true, "POST", "/v1/suppliers/S1/statements"],
  [true, "GET", "/v1/suppliers/S1/statements/9/files/2"],
  [true, "PATCH", "/v1/suppliers/S1/statements/9/lines/2"],
  [false, "POST", "/v1/suppliers/S1/statements/9"],
  [false, "GET", "/v1/customers"],
  [false, "constructor", "/v1/suppliers"],
])("%p: an accountant calls %s %s", (allowed, method, path) => {
  expect(managementApiOpenTo("accountant", method, path)).toBe(allowed);
  expect(managementApiOpenTo("finance_manager", method, path)).toBe(true);
  expect(managementApiOpenTo("cashier", method, path)).toBe(false);
});

test.each([
  ["dev:owner", { role: "owner", surface: "any" }],
  ["dev:owner@field", { role: "owner", surface: "field" }],
  ["dev:driver@delivery", { role: "driver", surface: "delivery" }],
  ["dev:owner@any", null],
  ["dev:owner@", null],
  ["dev:owner@sales@x", null],
  ["dev:constructor", null],
  ["owner", null],
  [undefined, null],
])("the development token %p reads as %j", (token, read) => {
  expect(parseStubToken(token)).toEqual(read);
});
