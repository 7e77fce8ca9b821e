import { isRole, type Role } from "@tarvo/domain/foundation/roles";

export type Claims = Record<string, unknown>;

/** What a token says, unverified: the server judges the signature. Null for anything that is no JWT. */
export function decodeJwtPayload(token: string): Claims | null {
  const payload = token.split(".")[1];
  if (!payload) return null;
  try {
    return asClaims(JSON.parse(new TextDecoder().decode(fromBase64Url(payload))));
  } catch {
    return null;
  }
}

export function asClaims(value: unknown): Claims | null {
  return value !== null && typeof value === "object" && !Array.isArray(value) ? (value as Claims) : null;
}

/** The known roles among the user's groups, in their order. */
export function rolesFromClaims(claims: Claims): Role[] {
  const groups = claims["cognito:groups"];
  return Array.isArray(groups) ? groups.filter(isRole) : [];
}

export function isExpired(claims: Claims, nowSeconds: number): boolean {
  return typeof claims.exp === "number" && claims.exp <= nowSeconds;
}

function fromBase64Url(text: string): Uint8Array {
  const digits = text
    .replace(/-/g, "+")
    .replace(/_/g, "/")
    .replace(/[^A-Za-z0-9+/]/g, "");
  // Drops a single digit beyond the last group of four, since its six bits are no byte.
  const whole = digits.length % 4 === 1 ? digits.slice(0, -1) : digits;
  return Uint8Array.from(atob(whole), (byte) => byte.charCodeAt(0));
}
