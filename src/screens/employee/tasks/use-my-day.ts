import { useEffect, useState, useSyncExternalStore } from "react";
import { useCore } from "../../../ui/core";
import { openMyDay } from "./open-my-day";

/** The task list of the signed-in employee, for as long as the screen lives. */
export function useMyDay(subject: string) {
  const { services } = useCore();
  const [work] = useState(() => openMyDay(services, subject));
  useEffect(() => work.mount(), [work]);
  return { work, state: useSyncExternalStore(work.subscribe, work.getState) };
}
