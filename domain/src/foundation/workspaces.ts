import { memberOf } from "../member-of.ts";
import { isRole, roleCan, type Role } from "./roles.ts";

/** The platform's workspaces; API prefixes are tried in this order. */
export const SURFACES = ["app", "dispatch", "delivery", "sales", "checkout"] as const;
export type Surface = (typeof SURFACES)[number];

/** What a sign-in token is issued for: "field" is the field app, "any" knows no workspace limit. */
export const TOKEN_SURFACES = [...SURFACES, "field", "any"] as const;
export type TokenSurface = (typeof TOKEN_SURFACES)[number];

/** The prefix of each workspace's pages. "app" has none, since it owns every other page. */
export const SURFACE_PAGE_PREFIXES = {
  dispatch: "/dispatch",
  delivery: "/driver",
  sales: "/rep",
  checkout: "/checkout",
} as const satisfies Partial<Record<Surface, string>>;

/**
 * The prefixes of each workspace's API paths. "app" has none, since it owns every API path that no other rule places.
 */
export const SURFACE_API_PREFIXES = {
  dispatch: ["/v1/dispatch"],
  delivery: [
    "/v1/me/trips",
    "/v1/me/trip-events",
    "/v1/me/trip-positions",
    "/v1/me/driving-safety",
    "/v1/me/driver-duty",
    "/v1/me/driver-notice-choices",
    "/v1/me/driver-diagnostics",
    "/v1/me/photos",
  ],
  sales: ["/v1/sales", "/v1/me/visits", "/v1/me/visit-plan"],
  checkout: ["/v1/checkout"],
} as const satisfies Partial<Record<Surface, readonly string[]>>;

export const FIELD_API_PREFIXES = [...SURFACE_API_PREFIXES.delivery, ...SURFACE_API_PREFIXES.sales] as const;

/** Open to every token, and only these very paths: "/v1/me/view-as/x" is not one of them. */
export const SHARED_API_PATHS = [
  "/v1/me",
  "/v1/me/view-as",
  "/v1/settings/english-names/vocabulary",
] as const;

/** Open to every token with everything below them. */
export const SHARED_API_PREFIXES = [
  "/v1/help",
  "/v1/me/tasks",
  "/v1/me/late-work",
  "/v1/me/messages",
  "/v1/me/push",
  "/v1/me/feedback",
] as const;

type CrossSurfaceRule = {
  surfaces: readonly Surface[];
  roles: readonly Role[];
  /** Limits the exception to these prefixes. */
  paths?: readonly string[];
};

/** What a token may reach beside its own workspace. */
export const CROSS_SURFACE: Readonly<Partial<Record<TokenSurface, CrossSurfaceRule>>> = {
  sales: {
    surfaces: ["delivery"],
    roles: ["salesman"],
    paths: ["/v1/me/trips", "/v1/me/trip-events", "/v1/me/photos"],
  },
  app: { surfaces: ["sales"], roles: ["salesman"], paths: ["/v1/me/visits", "/v1/me/visit-plan"] },
};

export const MANAGEMENT_CONSOLE_ROLES = [
  "owner",
  "branch_manager",
  "finance_manager",
] as const satisfies readonly Role[];
export const managementConsoleOpenTo = memberOf(MANAGEMENT_CONSOLE_ROLES);

/** Error code for a token that may not call the path. */
export const WRONG_SURFACE = "wrong_surface";
/** Error code of the management console's rules. */
export const CONSOLE_RESTRICTED = "console_restricted";
export const PUBLIC_API_PREFIX = "/public";

export function pageSurface(path: string): Surface {
  const page = normalPath(path);
  const surfaces = Object.keys(SURFACE_PAGE_PREFIXES) as (keyof typeof SURFACE_PAGE_PREFIXES)[];
  return surfaces.find((surface) => covers(SURFACE_PAGE_PREFIXES[surface], page)) ?? "app";
}

/** Whether a page belongs to any workspace but the general console. */
export function isDeliveryPage(path: string): boolean {
  return pageSurface(path) !== "app";
}

export function isSupplierStatementPage(path: string): boolean {
  return ["/suppliers/detail", "/suppliers/statement"].includes(normalPath(path));
}

export function apiSurface(path: string): Surface | "shared" {
  const called = normalPath(path);
  if (isSharedPath(called) || anyCovers(SHARED_API_PREFIXES, called)) return "shared";
  return (
    SURFACES.find((surface) => surface !== "app" && anyCovers(SURFACE_API_PREFIXES[surface], called)) ?? "app"
  );
}

/**
 * Whether a token may call an API path, given without its query and as the router has decoded it: "/v1/%64ispatch" is
 * the dispatchers' path, too. Without a role the answer is about the workspace alone. Even with one it doesn't decide a
 * request, since an "app" token opens the whole general console: the README's "Who may call what" tells what does.
 */
export function surfaceAllows(surface: TokenSurface, path: string, role?: Role, method = "GET"): boolean {
  if (surface === "any") return true;
  const owner = apiSurface(path);
  if (owner === "shared" || owner === surface) return true;
  const called = normalPath(path);
  if (surface === "field") return fieldAllows(called, role, method);
  if (surface === "app" && covers("/v1/dispatch/live-fleet", called)) {
    return role === undefined || role === "owner" || role === "branch_manager";
  }
  const rule = isSurface(surface) ? CROSS_SURFACE[surface] : undefined;
  if (!rule?.surfaces.includes(owner)) return false;
  if (rule.paths && !anyCovers(rule.paths, called)) return false;
  return role === undefined || rule.roles.includes(role);
}

function fieldAllows(called: string, role: Role | undefined, method: string): boolean {
  if (anyCovers(FIELD_API_PREFIXES, called)) return true;
  if (method === "GET" && called === "/v1/health/db") return true;
  if (role !== "salesman") return false;
  return method === "POST" ? called === "/v1/visits" : method === "GET" && VISIT_PREPARATION.test(called);
}

/** The workspaces a role may open. */
export function availableWorkspaces(role: Role, ownerSales = true): Surface[] {
  const open: Record<Surface, boolean> = {
    app: managementConsoleOpenTo(role) || role === "accountant",
    dispatch: roleCan(role, "dispatch"),
    delivery: role === "driver",
    sales: role === "salesman" || (role === "owner" && ownerSales),
    checkout: roleCan(role, "checkout"),
  };
  return SURFACES.filter((surface) => open[surface]);
}

/** Whether a role may call a path of the management API; an accountant gets the suppliers' paperwork only. */
export function managementApiOpenTo(role: Role, method: string, path: string): boolean {
  if (managementConsoleOpenTo(role)) return true;
  if (role !== "accountant") return false;
  const called = normalPath(path);
  return ACCOUNTANT_ROUTES.some(([verb, route]) => verb === method && route.test(called));
}

/** How the tokens of the development sign-in begin. */
export const STUB_TOKEN_PREFIX = "dev:";

/** The bearer token of the development sign-in, which no party accepts outside that mode. */
export function stubToken(role: Role, surface?: Exclude<TokenSurface, "any">): string {
  return STUB_TOKEN_PREFIX + (surface ? `${role}@${surface}` : role);
}

/** Reads a development token; it proves nothing about who sent it. */
export function parseStubToken(
  token: string | null | undefined,
): { role: Role; surface: TokenSurface } | null {
  if (typeof token !== "string" || !token.startsWith(STUB_TOKEN_PREFIX)) return null;
  const [role, surface, ...rest] = token.slice(STUB_TOKEN_PREFIX.length).split("@");
  if (!isRole(role) || rest.length > 0) return null;
  if (surface === undefined) return { role, surface: "any" };
  return surface === "field" || isSurface(surface) ? { role, surface } : null;
}

const isSurface = memberOf(SURFACES);
const isSharedPath = memberOf(SHARED_API_PATHS);

function normalPath(path: string): string {
  return (path.length > 1 && path.endsWith("/") ? path.slice(0, -1) : path) || "/";
}

function covers(prefix: string, path: string): boolean {
  return path === prefix || path.startsWith(`${prefix}/`);
}

function anyCovers(prefixes: readonly string[], path: string): boolean {
  return prefixes.some((prefix) => covers(prefix, path));
}

/** A path pattern in which "*" stands for exactly one segment. */
function route(pattern: string): RegExp {
  return new RegExp(`^${pattern.replaceAll("*", "[^/]+")}$`);
}

const VISIT_PREPARATION = route("/v1/customers/*/visit-preparation");

const ACCOUNTANT_ROUTES = [
  ["GET", route("/v1/suppliers")],
  ["GET", route("/v1/suppliers/*")],
  ["GET", route("/v1/suppliers/*/invoice-archive/imports")],
  ["GET", route("/v1/suppliers/*/invoice-archive/records")],
  ["GET", route("/v1/suppliers/*/invoice-archive/records/*/file")],
  ["POST", route("/v1/suppliers/*/invoice-archive/preview")],
  ["POST", route("/v1/suppliers/*/invoice-archive/uploads")],
  ["POST", route("/v1/suppliers/*/invoice-archive/imports")],
  ["POST", route("/v1/suppliers/*/invoice-archive/imports/*/submit")],
  ["GET", route("/v1/suppliers/*/statements")],
  ["GET", route("/v1/suppliers/*/statements/*")],
  ["GET", route("/v1/suppliers/*/statements/*/files/*")],
  ["POST", route("/v1/suppliers/*/statements")],
  ["POST", route("/v1/suppliers/*/statements/upload")],
  ["PATCH", route("/v1/suppliers/*/statements/*/lines/*")],
] as const;
