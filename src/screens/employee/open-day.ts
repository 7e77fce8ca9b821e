import { type Services } from "../../services/create";
import { boundTokenSource, identity } from "../../services/sign-in/identity";
import { createSqliteKv } from "../../services/sql/key-value";
import { createVisitDay } from "../../visits/visit-day";
import { visitStorage } from "../../visits/visit-storage";
import { createMyDayWork } from "./tasks/my-day-work";
import { createTaskDraftStore } from "./tasks/task-drafts";
import { createWorkApi } from "./tasks/work-api";

/** The day of the representative whom the token stands for. */
export function openVisitDay(services: Services, token: string) {
  const { phone, getDb, accessToken, secure } = services;
  const subject = identity(token);
  return createVisitDay({
    subject,
    phone,
    client: services.createDefaultApiClient(boundTokenSource(subject ?? "", accessToken)),
    openStorage: () => visitStorage(getDb),
    currentIdentity: async () => {
      const tokens = await secure.readTokens();
      return tokens && identity(tokens.accessToken);
    },
  });
}

/** The tasks of the employee who is signed in. */
export function openMyDay(services: Services, subject: string) {
  const { accessToken, createDefaultApiClient, getDb, phone } = services;
  return createMyDayWork({
    // What is refused late must not go out again in the name of who has signed in since.
    api: createWorkApi(createDefaultApiClient(boundTokenSource(subject, accessToken))),
    openDrafts: async () => createTaskDraftStore(createSqliteKv(await getDb()), subject),
    now: phone.clock.now,
  });
}
