import { type Services } from "../../../services/create";
import { boundTokenSource } from "../../../services/sign-in/identity";
import { createSqliteKv } from "../../../services/sql/key-value";
import { createMyDayWork } from "./my-day-work";
import { createTaskDraftStore } from "./task-drafts";
import { createWorkApi } from "./work-api";

/** The tasks of the employee who is signed in. */
export function openMyDay(services: Services, subject: string) {
  const { accessToken, createDefaultApiClient, getDb, phone } = services;
  return createMyDayWork({
    // Bound to this employee, since a request that is refused late must not be repeated in the name of the next user.
    api: createWorkApi(createDefaultApiClient(boundTokenSource(subject, accessToken))),
    openDrafts: async () => createTaskDraftStore(createSqliteKv(await getDb()), subject),
    now: phone.clock.now,
  });
}
