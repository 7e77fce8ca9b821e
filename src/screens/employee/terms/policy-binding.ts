import { pause } from "../../../async/clock";
import { type Services } from "../../../services/create";
import { ApiError } from "../../../services/platform/api-client";
import { type TokenSource } from "../../../services/platform/driver-request";
import { identity } from "../../../services/sign-in/identity";
import { createSqliteKv } from "../../../services/sql/key-value";
import { createPolicySession, type PolicySession } from "./policy-session";
import { TERMS_VERSION } from "./policy-text";

const POLICY_TIMEOUT_MS = 20_000;
const PATIENCE_MS = 3_000;

type PolicyServices = Pick<Services, "accessToken" | "config" | "createDefaultApiClient" | "getDb" | "phone">;

/** The policy session of one user; without a subject it can only fail. */
export function bindPolicySession(
  subject: string | null,
  activeVersion: string | null,
  services: PolicyServices,
): PolicySession {
  const { accessToken, config, createDefaultApiClient, getDb, phone } = services;
  const client = createDefaultApiClient(ownToken(subject, accessToken));
  const cacheKey = `terms:${JSON.stringify([config.apiBaseUrl, subject, activeVersion])}`;
  const cache = async () => createSqliteKv(await getDb());

  return createPolicySession({
    version: activeVersion ?? TERMS_VERSION,
    request: ({ path, ...request }) => client.request(path, { ...request, timeoutMs: POLICY_TIMEOUT_MS }),
    readCached: async () => subject !== null && (await (await cache()).get(cacheKey)) === "accepted",
    remember: async (accepted) => (await cache()).set(cacheKey, accepted ? "accepted" : ""),
    patience: () => pause(phone.clock, PATIENCE_MS),
  });
}

/**
 * An acceptance must never go out in another user's name, nor in nobody's. A request without the user's own token fails
 * like one whose sign-in is refused, so that whoever accepted earlier gets into the app, where he reads that his session
 * has ended.
 */
function ownToken(subject: string | null, accessToken: TokenSource): TokenSource {
  return async (ask) => {
    const token = await accessToken(ask);
    if (token === null || subject === null || identity(token) !== subject) {
      throw new ApiError(401, "Sign in again", null);
    }
    return token;
  };
}
