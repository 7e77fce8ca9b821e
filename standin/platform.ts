import { Hono } from "hono";
import { DbHealthSchema } from "@tarvo/domain/foundation/warm-up";
import { type Person } from "./people";

export interface PlatformOptions {
  now: () => number;
  /** Numbers from 0 up to 1, for ids and made-up data. */
  random: () => number;
  /** Who an access token belongs to, or null when it doesn't hold. */
  readToken: (token: string) => Promise<Person | null>;
}

/** The company's platform as a request handler; its state lives as long as this object. */
export function createPlatform(_options: PlatformOptions) {
  const api = new Hono();
  api.get("/v1/health/db", (context) => context.json(DbHealthSchema.parse({ status: "ready" })));
  return { fetch: async (request: Request): Promise<Response> => api.fetch(request) };
}
