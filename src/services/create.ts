/*
 * Joins the phone's clock, fetch and stores with the configuration into one set of functions that
 * renew the sign-in, send requests and date records. Tokens flow from the secure store through the
 * renewal into the API clients. The server's time flows the other way, from the answers to a
 * driver's requests back to whatever dates or ages the work. What a set keeps in memory is its
 * own, so a new set has yet to be told the server's time.
 */
import { type Config } from "../config";
import { type Database } from "../device/database";
import { type Phone } from "../device/phone";
import { preferredLocale } from "../i18n/locales";
import { createAgeTime } from "./platform/age-time";
import { createApiClient } from "./platform/api-client";
import { createDriverApi } from "./platform/driver-api";
import { type TokenSource } from "./platform/driver-request";
import { createRecordTime } from "./platform/record-time";
import { createEndpointLookup } from "./sign-in/endpoints";
import { createStoredDriver, driverTokenSource } from "./sign-in/identity";
import { createRenewal } from "./sign-in/renewal";
import { createSecure } from "./sign-in/secure";

export type Services = ReturnType<typeof createServices>;

/** Puts together what keeps and sends the work on one phone. A second set over the same phone is a restart. */
export function createServices(phone: Phone, config: Config, getDb: () => Promise<Database>) {
  const { clock, fetch: fetchImpl } = phone;
  const secure = createSecure(phone.secureStore);

  const renewal = createRenewal({
    read: secure.readTokens,
    write: secure.writeTokens,
    endpoints: createEndpointLookup({ ...config.cognito, clock, fetchImpl }),
    clientId: config.cognito.clientId,
    clock,
    network: phone.network,
    fetchImpl,
  });
  // The general client sends with this getter, while a driver's client takes `uploadToken` of the
  // same renewal.
  const { accessToken } = renewal;
  const storedDriver = createStoredDriver({ ...secure, authMode: config.authMode, clock });

  const records = createRecordTime(getDb, clock);
  const ages = createAgeTime(clock);
  // All three need the same offset, or positions, records and the ageing of stored work would go
  // by different times.
  const setServerOffset = (ms: number) => {
    phone.location.setServerOffset(ms);
    records.setServerOffset(ms);
    ages.setServerOffset(ms);
  };

  // It holds no token: each client adds its own source, as the two kinds answer to different
  // sign-ins.
  const request = { baseUrl: config.apiBaseUrl, clock, fetchImpl };
  const createDefaultApiClient = (getToken: TokenSource) => createApiClient({ ...request, getToken });
  /** Sends only while this driver's sign-in is the stored one. */
  const scopedApi = (subject: string) =>
    createDriverApi({
      ...request,
      getToken: driverTokenSource(subject, { accessToken: renewal.uploadToken, storedDriver }),
      onServerOffset: setServerOffset,
    });

  return {
    phone,
    config,
    secure,
    getDb,
    renewal,
    accessToken,
    storedDriver,
    createDefaultApiClient,
    apiClient: createDefaultApiClient(accessToken),
    scopedApi,
    setServerOffset,
    records,
    ageTime: ages.ageTime,
    serverTime: ages.serverTime,
    clockIsBehind: ages.isBehind,
    /** The language the user has chosen, else the phone's. */
    locale: async () => preferredLocale(await secure.readSecure("locale")),
  };
}
