import { type Role } from "@tarvo/domain/foundation/roles";
import { parseStubToken, STUB_TOKEN_PREFIX } from "@tarvo/domain/foundation/workspaces";
import { type Clock } from "../../async/clock";
import { fallBackTo } from "../../async/ignore";
import { type Config } from "../../config";
import { type TokenSource } from "../platform/driver-request";
import { decodeJwtPayload, isExpired, rolesFromClaims } from "./jwt";
import { type Secure, type SecureName } from "./secure";

/** The driver whose tokens are stored; `subject` is null when the sign-in is not usable as a driver's. */
export interface StoredDriver {
  subject: string | null;
}

/** The subject to whom a token belongs. A development token is its own subject. */
export function identity(token: string): string | null {
  if (token.startsWith(STUB_TOKEN_PREFIX)) return token;
  const subject = decodeJwtPayload(token)?.sub;
  return typeof subject === "string" ? subject : null;
}

/** The role of a development sign-in; a token that also names a workspace is none. */
export function roleFromStubToken(token: string): Role | null {
  const stub = parseStubToken(token);
  return stub?.surface === "any" ? stub.role : null;
}

/** The driver of the stored tokens; null when nobody is signed in. */
export async function readStoredDriver(
  read: (name: SecureName) => Promise<string | null>,
  { allowStub, nowSeconds }: { allowStub: boolean; nowSeconds: number },
): Promise<StoredDriver | null> {
  const accessToken = await read("accessToken");
  if (accessToken === null) return null;
  const nobody = { subject: null };

  const stubRole = roleFromStubToken(accessToken);
  if (stubRole) return allowStub && stubRole === "driver" ? { subject: accessToken } : nobody;

  const claims = decodeJwtPayload(accessToken);
  if (!claims || typeof claims.sub !== "string" || claims.sub.trim() === "") return nobody;
  if (isExpired(claims, nowSeconds) && (await read("refreshToken")) === null) return nobody;

  let roles = rolesFromClaims(claims);
  if (roles.length === 0) {
    const idClaims = decodeJwtPayload((await read("idToken")) ?? "");
    if (idClaims?.sub === claims.sub) roles = rolesFromClaims(idClaims);
  }
  return roles.length === 1 && roles[0] === "driver" ? { subject: claims.sub } : nobody;
}

export function createStoredDriver(deps: {
  read: Secure["read"];
  authMode: Config["authMode"];
  clock: Clock;
}): () => Promise<StoredDriver | null> {
  const { read, authMode, clock } = deps;
  return () =>
    readStoredDriver(read, { allowStub: authMode === "stub", nowSeconds: clock.now() / 1000 })
      // A key store that can't be read tells nothing of the driver, hence null: without its refresh token a sign-in
      // would look ended, and a shift would end with it.
      .catch(fallBackTo(null));
}

/** Returns a function that gives out the access token only while the token belongs to `subject`. */
export function boundTokenSource(subject: string, accessToken: TokenSource): TokenSource {
  return async (request) => {
    const token = await accessToken(request);
    return token !== null && identity(token) === subject ? token : null;
  };
}

/**
 * The same for work without a screen. It gives out no token as soon as another sign-in than this driver's is stored,
 * even if that came while the token was being renewed.
 */
export function driverTokenSource(
  subject: string,
  deps: { accessToken: TokenSource; storedDriver: () => Promise<StoredDriver | null> },
): TokenSource {
  const boundToken = boundTokenSource(subject, deps.accessToken);
  const isStored = async () => (await deps.storedDriver())?.subject === subject;
  return async (request) => {
    if (!(await isStored())) return null;
    const token = await boundToken(request);
    return token !== null && (await isStored()) ? token : null;
  };
}
