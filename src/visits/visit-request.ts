import { type ApiClient, type ApiRequest } from "../services/platform/api-client";

const VISIT_TIMEOUT_MS = 15_000;

export function visitRequest(client: ApiClient, path: string, options: ApiRequest = {}): Promise<unknown> {
  return client.request(path, { ...options, timeoutMs: VISIT_TIMEOUT_MS });
}
