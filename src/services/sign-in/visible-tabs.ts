import { type Role, roleCan } from "@tarvo/domain/foundation/roles";

const MAIN_TABS = ["deliveries", "visits"] as const;
export type MainTab = (typeof MAIN_TABS)[number];

export interface VisibleTabs {
  deliveries: boolean;
  visits: boolean;
  /** The visible tabs, in display order. */
  order: MainTab[];
}

/**
 * Whoever has business with neither tab sees both. For callers outside; the app itself has one tab for each person
 * (`androidFieldTab`).
 */
export function visibleTabs(roles: readonly Role[]): VisibleTabs {
  const seesAll = roles.some((role) => role === "owner" || role === "branch_manager");
  const delivers = seesAll || roles.some((role) => roleCan(role, "deliveries") || roleCan(role, "dispatch"));
  const callsOnCustomers = seesAll || roles.some((role) => roleCan(role, "visits"));
  const shown = { deliveries: delivers || !callsOnCustomers, visits: callsOnCustomers || !delivers };
  return { ...shown, order: MAIN_TABS.filter((tab) => shown[tab]) };
}
