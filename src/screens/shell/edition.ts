import { type Role } from "@tarvo/domain/foundation/roles";
import { androidFieldTab, type FieldTab } from "../../ui/session/field-tab";

/** What makes this app the one for people in the field. */
export const signInRoles = ["driver", "salesman"] as const satisfies Role[];
export const signInSubtitle = "signIn.fieldSubtitle";
export const fieldPilot = true;

export function workspaceTabs(roles: readonly Role[]): FieldTab[] {
  const tab = androidFieldTab(roles);
  return tab ? [tab] : [];
}

/** The owner's pulse belongs to the web. */
export const canViewPulse = (_roles: readonly Role[]) => false;
