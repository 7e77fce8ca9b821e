import { useEffect, useState, useSyncExternalStore } from "react";
import { apiClient, getDb, services } from "../../services";
import { createSqliteKv } from "../../services/sql/key-value";
import { createMyDayWork } from "./my-day-work";
import { createTaskDraftStore } from "./task-drafts";
import { createWorkApi } from "./work-api";

/** The task list of the signed-in employee, for as long as the screen lives. */
export function useMyDay(subject: string) {
  const [work] = useState(() =>
    createMyDayWork({
      api: createWorkApi(apiClient),
      openDrafts: async () => createTaskDraftStore(createSqliteKv(await getDb()), subject),
      now: services.phone.clock.now,
    }),
  );
  useEffect(() => work.mount(), [work]);
  return { work, state: useSyncExternalStore(work.subscribe, work.getState) };
}
