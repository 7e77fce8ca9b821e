import { type Role } from "@tarvo/domain/foundation/roles";
import { roleFromStubToken } from "../services/sign-in/identity";
import { decodeJwtPayload, isExpired, rolesFromClaims } from "../services/sign-in/jwt";
import { type TokenSet } from "../services/sign-in/secure";

/** Who is signed in on this phone. */
export interface Session {
  /** "stub" is the development sign-in. */
  mode: "cognito" | "stub";
  accessToken: string;
  /** May be empty: the account then has no known role. */
  roles: readonly Role[];
  /** The mail address or name shown to the user. */
  subject: string | null;
}

/** The session of these tokens; null when they don't sign anybody in. */
export function sessionFromTokens(
  { accessToken, idToken, refreshToken }: TokenSet,
  { allowStub, nowSeconds }: { allowStub: boolean; nowSeconds: number },
): Session | null {
  const stubRole = roleFromStubToken(accessToken);
  if (stubRole) {
    return allowStub ? { mode: "stub", accessToken, roles: [stubRole], subject: `dev:${stubRole}` } : null;
  }
  const access = decodeJwtPayload(accessToken);
  // An expired token still counts for as long as it can be renewed.
  if (!access || (isExpired(access, nowSeconds) && refreshToken === null)) return null;

  const id = idToken === null ? null : decodeJwtPayload(idToken);
  const roles = rolesFromClaims(access);
  const subject = id?.email ?? id?.name ?? access.username ?? access.sub;
  return {
    mode: "cognito",
    accessToken,
    roles: roles.length > 0 || !id ? roles : rolesFromClaims(id),
    subject: typeof subject === "string" ? subject : null,
  };
}
