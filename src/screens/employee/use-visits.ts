import { useEffect, useState, useSyncExternalStore } from "react";
import { accessToken, getDb, secure, services } from "../../services";
import { createApiClient } from "../../services/api-client";
import { boundTokenSource, identity } from "../../services/identity";
import { createVisitDay } from "./visit-day";
import { visitStorage } from "./visit-storage";

/** The day of the representative that the token stands for, for as long as the tab lives. */
export function useVisits(token: string) {
  const [day] = useState(() => openDay(identity(token)));
  useEffect(() => day.mount(), [day]);
  return { day, state: useSyncExternalStore(day.subscribe, day.getState) };
}

function openDay(subject: string | null) {
  const { phone, config } = services;
  return createVisitDay({
    subject,
    phone,
    client: createApiClient({
      baseUrl: config.apiBaseUrl,
      clock: phone.clock,
      fetchImpl: phone.fetch,
      getToken: boundTokenSource(subject ?? "", accessToken),
    }),
    openStorage: () => visitStorage(getDb),
    currentIdentity: async () => {
      const tokens = await secure.readTokens();
      return tokens && identity(tokens.accessToken);
    },
  });
}
