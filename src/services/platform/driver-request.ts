import { parseStubToken } from "@tarvo/domain/foundation/workspaces";
import { type Clock } from "../../async/clock";
import { withTimeLimit } from "../../async/time-limit";
import { classifyResponse, DriverApiError, NO_ANSWER, readServerError } from "./outcomes";
import { serverOffset } from "./server-offset";

export const REQUEST_TIMEOUT_MS = 15_000;

/** Returns the current token, or a renewed one; null when nobody, or somebody else, is signed in. */
export type TokenSource = (ask?: { renew: true }) => Promise<string | null>;

export interface DriverRequestOptions {
  /** Without a trailing slash. */
  baseUrl: string;
  getToken: TokenSource;
  clock: Clock;
  fetchImpl: typeof fetch;
  /** The limit for each try. */
  timeoutMs?: number;
  /** Told how far the server's clock is ahead of the phone's, in ms. */
  onServerOffset?: (offset: number) => void;
}

export interface DriverRequest {
  method?: "POST";
  json?: unknown;
  signal?: AbortSignal | undefined;
}

interface Answer {
  status: number;
  retryAfter: string | null;
  body: unknown;
}

/** One request with the driver's token: the body of a good answer, or a `DriverApiError`. */
export function createDriverRequest(options: DriverRequestOptions) {
  const { baseUrl, getToken, clock, fetchImpl, timeoutMs = REQUEST_TIMEOUT_MS, onServerOffset } = options;

  async function tokenFor(path: string, ask?: { renew: true }): Promise<string> {
    const token = await (ask ? getToken(ask) : getToken()).catch((error: unknown) => {
      throw noAnswer(error, `No token for ${path}`);
    });
    if (!token) throw new DriverApiError({ kind: "hold" }, null, "Not signed in");
    return token;
  }

  async function send(path: string, { method, json, signal }: DriverRequest, token: string): Promise<Answer> {
    if (signal?.aborted) throw new DriverApiError(NO_ANSWER, null, "Upload timed out");
    const request: RequestInit = {
      method: method ?? "GET",
      headers: {
        Accept: "application/json",
        Authorization: `Bearer ${deliveryToken(token)}`,
        ...(json !== undefined && { "Content-Type": "application/json" }),
      },
      ...(json !== undefined && { body: JSON.stringify(json) }),
    };
    const sentAt = clock.now();
    const exchange = async (limit: AbortSignal): Promise<Answer> => {
      const answer = await fetchImpl(baseUrl + path, { ...request, signal: limit });
      const { status, headers } = answer;
      const offset = serverOffset(headers.get("Date"), clock.now());
      // Only a fresh answer tells the server's time: a cached one carries the time at which it was made, and one that
      // comes after the limit has waited for the phone to wake.
      const isFresh = !headers.has("Age") && clock.now() - sentAt <= timeoutMs;
      if (offset !== null && isFresh) onServerOffset?.(offset);
      return { status, retryAfter: headers.get("Retry-After"), body: parseJson(await answer.text()) };
    };
    try {
      return await withTimeLimit(clock, timeoutMs, exchange, {
        caller: signal,
        message: `No answer in time for ${path}`,
      });
    } catch (error) {
      throw noAnswer(error, "No answer from the server");
    }
  }

  return async (path: string, request: DriverRequest = {}): Promise<unknown> => {
    const token = await tokenFor(path);
    let answer = await send(path, request, token);
    if (answer.status === 401) {
      const renewed = await tokenFor(path, { renew: true });
      if (renewed !== token) answer = await send(path, request, renewed);
    }
    const { status, body, retryAfter } = answer;
    const outcome = classifyResponse(status, body, retryAfter, clock.now());
    if (outcome.kind === "ok") return body;
    throw new DriverApiError(outcome, status, `HTTP ${status} for ${path}`, readServerError(body).details);
  };
}

/** Adds the delivery workspace to a development token that names none. */
export function deliveryToken(token: string): string {
  return parseStubToken(token)?.surface === "any" ? `${token}@delivery` : token;
}

function noAnswer(error: unknown, otherwise: string): DriverApiError {
  return new DriverApiError(NO_ANSWER, null, (error instanceof Error && error.message) || otherwise);
}

function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return null;
  }
}
