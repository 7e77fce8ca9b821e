import { type Services } from "../services/create";
import { boundTokenSource, identity } from "../services/sign-in/identity";
import { createVisitDay } from "./visit-day";
import { visitStorage } from "./visit-storage";

/** The day of the representative to whom the token belongs. It lives with the page that shows it. */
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
