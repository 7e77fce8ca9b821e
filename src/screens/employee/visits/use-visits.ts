import { useEffect, useState, useSyncExternalStore } from "react";
import { useCore } from "../../../ui/core";
import { openVisitDay } from "../../../visits/create";

/** What the three pages of the visits tab are given. */
export type VisitPage = ReturnType<typeof useVisits>;

/** The day of the representative to whom the token belongs, for as long as the tab lives. */
export function useVisits(token: string) {
  const { services } = useCore();
  const [day] = useState(() => openVisitDay(services, token));
  useEffect(() => day.mount(), [day]);
  return { day, state: useSyncExternalStore(day.subscribe, day.getState) };
}
