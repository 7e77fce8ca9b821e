import { ItemDetailSchema } from "@tarvo/domain/foundation/catalogue-records";
import {
  type DashboardSummary,
  DashboardSummarySchema,
  type InsightsOverview,
  InsightsOverviewSchema,
} from "@tarvo/domain/foundation/insights-records";
import { DatabaseWakingErrorSchema, DbHealthSchema } from "@tarvo/domain/foundation/warm-up";
import { type WarmupProbeAnswer } from "@tarvo/domain/foundation/warm-up-controller";
import { ItemInsightsSchema } from "@tarvo/domain/purchasing/item-insights";
import { type Brief, BriefSchema } from "@tarvo/domain/sales/reports/brief";
import {
  type ApiClient,
  type ApiClientOptions,
  ApiError,
  createApiClient,
  NoAnswerError,
} from "../../../services/platform/api-client";
import { parseAnswer, readAnswer } from "../../../services/platform/read-answer";
import { SignInUnreachableError } from "../../../services/sign-in/sign-in-unreachable";

export const PULSE_TIMEOUT_MS = 30_000;
const PROBE_TIMEOUT_MS = 10_000;
const WAKING_RETRY_SECONDS = 5;

/** The client of one owner's session, which is signed out at the first 401 that a new token doesn't cure. */
export function ownerClient(
  options: Omit<ApiClientOptions, "onUnauthorized">,
  signOut: () => unknown,
): ApiClient {
  let signedOut = false;
  const onUnauthorized = () => {
    if (signedOut) return;
    signedOut = true;
    return signOut();
  };
  return createApiClient({ ...options, onUnauthorized });
}

const PulseOverviewSchema = InsightsOverviewSchema.pick({ kpis: true, topSellers: true });
const LastImportSchema = DashboardSummarySchema.pick({ lastImportAt: true });

/** The business at a glance. */
export interface Pulse
  extends Pick<InsightsOverview, "kpis" | "topSellers">, Pick<DashboardSummary, "lastImportAt"> {
  brief: Brief;
}

export async function loadPulse(client: ApiClient, signal: AbortSignal): Promise<Pulse> {
  const read = (path: string) => client.request(path, { signal });
  const [brief, summary, overview] = await Promise.all([
    read("/v1/insights/brief").then((body) => parseAnswer(BriefSchema, body)),
    read("/v1/dashboard/summary").then((body) => parseAnswer(LastImportSchema, body)),
    read("/v1/insights/overview").then((body) => parseAnswer(PulseOverviewSchema, body)),
  ]);
  return { ...overview, ...summary, brief };
}

/** An item's insight page, or its catalogue record where there is none. */
export async function loadItem(client: ApiClient, code: string, signal: AbortSignal) {
  const path = `/v1/items/${encodeURIComponent(code)}`;
  try {
    const data = parseAnswer(ItemInsightsSchema, await client.request(`${path}/insights`, { signal }));
    return { kind: "insights", data } as const;
  } catch (error) {
    if (!(error instanceof ApiError) || error.status !== 404) throw error;
  }
  return {
    kind: "catalog",
    data: parseAnswer(ItemDetailSchema, await client.request(path, { signal })),
  } as const;
}

export async function probeDatabase(client: ApiClient): Promise<WarmupProbeAnswer> {
  try {
    return parseAnswer(
      DbHealthSchema,
      await client.request("/v1/health/db", { timeoutMs: PROBE_TIMEOUT_MS }),
    );
  } catch (error) {
    if (!isDatabaseWaking(error)) throw error;
    return { status: "waking", retryAfterSeconds: wakingRetryAfterSeconds(error) };
  }
}

export function isDatabaseWaking(error: unknown): boolean {
  return wakingDetails(error) !== null;
}

export function wakingRetryAfterSeconds(error: unknown): number {
  return wakingDetails(error)?.retryAfterSeconds ?? WAKING_RETRY_SECONDS;
}

function wakingDetails(error: unknown) {
  if (!(error instanceof ApiError) || error.status !== 503) return null;
  return readAnswer(DatabaseWakingErrorSchema, error.body)?.error.details ?? null;
}

/** What a failed load means; `warming` while the database is known to be waking. */
export function classifyPulseFailure(
  error: unknown,
  { aborted, warming }: { aborted: boolean; warming: boolean },
): "waking" | "offline" | "error" {
  const unavailable = error instanceof ApiError && error.status === 503;
  if (isDatabaseWaking(error) || (warming && (unavailable || aborted))) return "waking";
  const unreachable = error instanceof NoAnswerError || error instanceof SignInUnreachableError;
  return unreachable || aborted ? "offline" : "error";
}
