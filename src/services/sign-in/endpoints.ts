import { type Clock } from "../../async/clock";
import { fallBackTo } from "../../async/ignore";
import { withTimeLimit } from "../../async/time-limit";
import { isSecureAddress } from "./secure-address";

export const SIGN_IN_TIMEOUT_MS = 10_000;

export interface SignInEndpoints {
  token: string;
  revocation: string | null;
}

export interface EndpointLookupOptions {
  /** Address of the hosted sign-in, which tells the endpoints by itself. */
  domain: string;
  /** Address of the issuer, asked when there is no domain. */
  authority: string;
  clock: Clock;
  fetchImpl: typeof fetch;
  timeoutMs?: number;
}

/** Finds the sign-in service's endpoints, or null. Only a success is remembered. */
export function createEndpointLookup(options: EndpointLookupOptions): () => Promise<SignInEndpoints | null> {
  const { clock, fetchImpl, timeoutMs = SIGN_IN_TIMEOUT_MS } = options;
  const domain = options.domain.replace(/\/+$/, "");
  const authority = options.authority.replace(/\/+$/, "");
  let found: SignInEndpoints | null = null;

  async function discover(): Promise<SignInEndpoints | null> {
    const document = await withTimeLimit(clock, timeoutMs, async (signal) => {
      const headers = { Accept: "application/json" };
      const answer = await fetchImpl(`${authority}/.well-known/openid-configuration`, { headers, signal });
      return answer.ok ? ((await answer.json()) as Record<string, unknown> | null) : null;
    });
    if (!isSecureAddress(document?.token_endpoint)) return null;
    const revocation = document.revocation_endpoint;
    return { token: document.token_endpoint, revocation: isSecureAddress(revocation) ? revocation : null };
  }

  return async () => {
    if (found) return found;
    if (isSecureAddress(domain)) {
      found = { token: `${domain}/oauth2/token`, revocation: `${domain}/oauth2/revoke` };
    } else if (isSecureAddress(authority)) {
      const discovered = await discover().catch(fallBackTo(null));
      found ??= discovered;
    }
    return found;
  };
}
