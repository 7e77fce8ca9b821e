import { type Role } from "@tarvo/domain/foundation/roles";

export type FieldTab = "deliveries" | "visits";

/** The tab of a user with one field role; nobody else works in this app. */
export function androidFieldTab(roles: readonly Role[]): FieldTab | null {
  if (roles.length !== 1) return null;
  if (roles[0] === "driver") return "deliveries";
  return roles[0] === "salesman" ? "visits" : null;
}
