import { type Clock } from "../../async/clock";
import { withTimeLimit } from "../../async/time-limit";
import { type TokenSource } from "./driver-request";

export class ApiError extends Error {
  override readonly name = "ApiError";

  constructor(
    readonly status: number,
    message: string,
    /** Parsed JSON, or the text when it is none; null when empty. */
    readonly body: unknown,
  ) {
    super(message);
  }
}

/** The network gave no answer, or not all of it. */
export class NoAnswerError extends Error {
  override readonly name = "NoAnswerError";
}

export interface ApiClientOptions {
  baseUrl: string;
  getToken: TokenSource;
  clock: Clock;
  fetchImpl: typeof fetch;
  /** Awaited when a request ends with a 401. */
  onUnauthorized?: () => unknown;
}

export interface ApiRequest extends Omit<RequestInit, "headers"> {
  json?: unknown;
  headers?: Record<string, string>;
  /** The limit for the whole request, a second try included; without this there is none. */
  timeoutMs?: number;
}

export interface ApiClient {
  /**
   * The parsed body of a good answer, its text when that is no JSON, and null when it is empty. Any other answer is an
   * `ApiError`, also a hotspot's page, and a failed network a `NoAnswerError`; what the token source or an abort says
   * passes unchanged.
   */
  request(path: string, options?: ApiRequest): Promise<unknown>;
  getMe(): Promise<unknown>;
}

/** JSON requests with the user's token, for everything beside a driver's deliveries. */
export function createApiClient(options: ApiClientOptions): ApiClient {
  const { baseUrl, getToken, clock, fetchImpl, onUnauthorized } = options;

  async function exchange(path: string, { json, headers, ...rest }: ApiRequest): Promise<unknown> {
    const address = baseUrl + (path.startsWith("/") ? path : `/${path}`);
    const send = (token: string | null) =>
      overNetwork(
        fetchImpl(address, {
          ...rest,
          ...(json !== undefined && { body: JSON.stringify(json) }),
          headers: {
            ...headers,
            Accept: "application/json",
            ...(token && { Authorization: `Bearer ${token}` }),
            ...(json !== undefined && { "Content-Type": "application/json" }),
          },
        }),
        rest.signal,
      );

    const token = await getToken();
    let answer = await send(token);
    if (answer.status === 401 && token) {
      const renewed = await getToken({ renew: true });
      if (renewed && renewed !== token) answer = await send(renewed);
    }
    const text = await overNetwork(answer.text(), rest.signal);
    const body = readBody(text);
    if (answer.status === 401) await onUnauthorized?.();
    if (!answer.ok) {
      throw new ApiError(answer.status, `${answer.status} ${answer.statusText} for ${path}`, body);
    }
    // On Android an answer that was cut off looks complete, so JSON that can't be read counts as a lost network.
    const isJson = answer.headers.get("Content-Type")?.includes("json") ?? false;
    if (isJson && text !== "" && body === text) throw new NoAnswerError("The answer broke off");
    // A hotspot answers everything with its own page: nothing has reached the server.
    if (text.trimStart().startsWith("<")) throw new ApiError(answer.status, `No JSON for ${path}`, body);
    return body;
  }

  const request = (path: string, { timeoutMs, signal, ...rest }: ApiRequest = {}) => {
    if (timeoutMs === undefined) return exchange(path, { ...rest, ...(signal && { signal }) });
    const limited = (limit: AbortSignal) => exchange(path, { ...rest, signal: limit });
    return withTimeLimit(clock, timeoutMs, limited, { caller: signal ?? undefined });
  };
  return { request, getMe: () => request("/v1/me") };
}

/**
 * Turns a failure of the network into a `NoAnswerError`, since Android and browsers throw errors of different classes
 * and callers must tell a lost network from a bug.
 */
async function overNetwork<Result>(exchange: Promise<Result>, signal?: AbortSignal | null): Promise<Result> {
  try {
    return await exchange;
  } catch (error) {
    if (signal?.aborted) throw error;
    throw new NoAnswerError(error instanceof Error ? error.message : String(error), { cause: error });
  }
}

function readBody(text: string): unknown {
  if (text === "") return null;
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}
