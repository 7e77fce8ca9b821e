import { type Role } from "@tarvo/domain/foundation/roles";
import { identity } from "../../services/sign-in/identity";

/** Only someone who is a driver and nothing else is ever tracked. */
export function trackingSubject(
  session: { roles: readonly Role[]; accessToken: string } | null,
): string | null {
  const isDriver = session?.roles.length === 1 && session.roles[0] === "driver";
  return isDriver ? identity(session.accessToken) : null;
}
