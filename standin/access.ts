import { roleCan, type Role } from "@tarvo/domain/foundation/roles";
import {
  apiSurface,
  parseStubToken,
  stubToken,
  surfaceAllows,
  type TokenSurface,
  WRONG_SURFACE,
} from "@tarvo/domain/foundation/workspaces";
import { type Context, type MiddlewareHandler } from "hono";
import { Refusal } from "./answer";
import { people, type Person } from "./people";

export interface Caller {
  person: Person;
  /** The workspace that the token was issued for. */
  surface: TokenSurface;
}

export type Signed = { Variables: { caller: Caller } };

export interface AccessOptions {
  /** Who an access token of the sign-in service belongs to, or null when it doesn't hold. */
  readToken: (token: string) => Promise<Person | null>;
  /** Takes "dev:<role>" for a token, as a platform with the development sign-in does. */
  stubTokens?: boolean;
}

/** Lets a request through once it is known who calls and that this account may. */
export function requireCaller({ readToken, stubTokens = false }: AccessOptions): MiddlewareHandler<Signed> {
  async function readCaller(token: string): Promise<Caller | null> {
    if (token.startsWith("dev:")) return stubTokens ? stubCaller(token) : null;
    const person = await readToken(token);
    return person && { person, surface: "field" };
  }

  return async (context, next) => {
    const { path, method } = context.req;
    const token = /^Bearer (\S+)$/.exec(context.req.header("Authorization") ?? "")?.[1];
    const caller = token ? await readCaller(token) : null;
    if (!caller) throw new Refusal(401, "unauthorized", "Sign in first");

    const { role } = caller.person;
    if (!isAboutTerms(path) && !surfaceAllows(caller.surface, path, role, method)) {
      throw new Refusal(403, WRONG_SURFACE, "This sign-in is for another workspace");
    }
    if (apiSurface(path) === "delivery" && !mayDeliver(role, path)) {
      throw new Refusal(403, "forbidden", "This account makes no deliveries");
    }
    context.set("caller", caller);
    await next();
  };
}

/** Every user reads and accepts the workplace terms, whatever workspace the sign-in is for. */
function isAboutTerms(path: string): boolean {
  return /^\/v1\/me\/policy(\/|$)/.test(path);
}

/** A sales representative may take a delivery along, but shares neither duty nor position. */
function mayDeliver(role: Role, path: string): boolean {
  return roleCan(role, "deliveries") || surfaceAllows("sales", path, role);
}

/** The first person of the role, under the subject that the phone gives to a development sign-in. */
function stubCaller(token: string): Caller | null {
  const stub = parseStubToken(token);
  const person = people.find(({ role }) => role === stub?.role);
  return stub && person ? { person: { ...person, sub: stubToken(stub.role) }, surface: stub.surface } : null;
}

/** The employee code of whoever calls: trips and all that phones send are kept under it. */
export function employeeOf(context: Context<Signed>): string {
  const { employeeCode } = context.get("caller").person;
  if (employeeCode === null) throw new Refusal(403, "forbidden", "This account belongs to no employee");
  return employeeCode;
}
