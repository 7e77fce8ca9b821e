import { type TripEvent } from "@tarvo/domain/delivery/events";
import { STOP_STATUSES, TRIP_STATUSES } from "@tarvo/domain/delivery/vocabulary";
import { DATABASE_WAKING } from "@tarvo/domain/foundation/warm-up";
import { z } from "zod";
import { errorText, SyncSendError } from "../sql/sync-queue";
import { readAnswer } from "./read-answer";
import { serverOffset } from "./server-offset";

/** What an answer, or the lack of one, means for the request. */
export type DriverApiOutcome = { kind: "ok" } | DriverApiFailure;

export type DriverApiFailure =
  /** The sign-in must be sorted out before anything more is sent. */
  | { kind: "hold" }
  | {
      kind: "retry";
      /** The delay the server asked for. */
      retryAfterMs: number | null;
      /** The server's database is starting. */
      waking: boolean;
      /** The account may not do this. */
      forbidden?: true;
    }
  | { kind: "rejected"; code: string; message: string };

/** The network failed, time ran out, or the answer made no sense. */
export const NO_ANSWER: DriverApiFailure = { kind: "retry", retryAfterMs: null, waking: false };

const WAKING_DEFAULT_MS = 5_000;
const RETRY_AFTER_MAX_MS = 600_000;
const REJECTION_MESSAGE_MAX = 200;

export class DriverApiError extends Error {
  override readonly name: string = "DriverApiError";

  constructor(
    readonly outcome: DriverApiFailure,
    /**
     * The HTTP status; null when nothing was received, as when the phone is offline or has no token, and 200 for an
     * unusable answer.
     */
    readonly status: number | null,
    message: string,
    /** What the server added to a refusal. */
    readonly details: unknown = null,
  ) {
    super(message);
  }

  get code(): string | null {
    return this.outcome.kind === "rejected" ? this.outcome.code : null;
  }

  get forbidden(): boolean {
    return this.outcome.kind === "retry" && this.outcome.forbidden === true;
  }
}

/** Statuses below 500 after which the same request may succeed later. */
const PASSING_STATUSES = [408, 425, 429];

export function classifyResponse(
  status: number,
  body: unknown,
  retryAfter: string | null,
  now: number,
): DriverApiOutcome {
  if (status >= 200 && status < 300) return { kind: "ok" };
  if (status === 401) return { kind: "hold" };
  const { code, message, details } = readServerError(body);
  const asked = retryAfterMs(retryAfter, now);
  if (status >= 500 || PASSING_STATUSES.includes(status)) {
    const waking = status === 503 && code === DATABASE_WAKING;
    return { kind: "retry", retryAfterMs: asked ?? (waking ? wakingDelay(details) : null), waking };
  }
  if (code === null) return { kind: "retry", retryAfterMs: asked, waking: false };
  if (status === 403) return { kind: "retry", retryAfterMs: asked, waking: false, forbidden: true };
  return { kind: "rejected", code, message: message ?? `HTTP ${status}` };
}

/** Reads a Retry-After header: seconds or an HTTP date. */
export function retryAfterMs(header: string | null, now: number): number | null {
  const text = header?.trim() ?? "";
  if (/^\d+(\.\d+)?$/.test(text)) return atMostLimit(Number(text) * 1000);
  const ahead = serverOffset(text, now);
  return ahead === null ? null : atMostLimit(Math.max(0, ahead));
}

const atMostLimit = (ms: number) => Math.min(ms, RETRY_AFTER_MAX_MS);

const WakingDetailsSchema = z.object({ retryAfterSeconds: z.number().positive() });

function wakingDelay(details: unknown): number {
  const named = WakingDetailsSchema.safeParse(details);
  return named.success ? atMostLimit(named.data.retryAfterSeconds * 1000) : WAKING_DEFAULT_MS;
}

const textOrNull = z.string().nullable().catch(null);
const ServerErrorSchema = z.object({
  error: z.object({ code: textOrNull, message: textOrNull, details: z.unknown().optional() }),
});

type ServerError = z.infer<typeof ServerErrorSchema>["error"];

/** The parts of a failed answer's body that can be used. */
export function readServerError(body: unknown): ServerError {
  const read = ServerErrorSchema.safeParse(body);
  return read.success ? read.data.error : { code: null, message: null };
}

/** Tells a sync queue what a failed request means for the queued operation. */
export function toSendError(error: unknown): SyncSendError {
  if (error instanceof SyncSendError) return error;
  if (!(error instanceof DriverApiError)) return new SyncSendError("retry", errorText(error));
  const { outcome, message } = error;
  switch (outcome.kind) {
    case "hold":
      return new SyncSendError("hold", message);
    case "retry":
      return new SyncSendError("retry", message, { retryAfterMs: outcome.retryAfterMs, stopsPass: true });
    case "rejected":
      // The text to keep lacks the address, and the phone's log shows a cause only where it is an ordinary property.
      return Object.assign(new SyncSendError("rejected", rejectionText(outcome.code, outcome.message)), {
        cause: error,
      });
  }
}

/** The form in which a refusal is kept with its operation. */
export function rejectionText(code: string, message: string): string {
  const kept = message.slice(0, REJECTION_MESSAGE_MAX);
  return code ? `${code}: ${kept}` : kept;
}

export function rejectionCode(text: string | null): string | null {
  return /^([a-z_]+): /.exec(text ?? "")?.[1] ?? null;
}

const EventAnswerSchema = z.object({
  clientId: z.string(),
  applied: z.boolean(),
  reason: textOrNull,
  tripStatus: z.enum(TRIP_STATUSES).nullable().catch(null),
  stopStatus: z.enum(STOP_STATUSES).nullable().catch(null),
  clockSkew: z.boolean().catch(false),
});
export type EventAnswer = z.infer<typeof EventAnswerSchema>;

/** The answer to a trip event; null unless it is about that event. */
export function readEventAnswer(answer: unknown, clientId: string): EventAnswer | null {
  const read = readAnswer(EventAnswerSchema, answer);
  return read && sameId(read.clientId, clientId) ? { ...read, clientId } : null;
}

const PhotoAnswerSchema = z.object({ clientId: z.string(), confirmedAt: z.string().min(1) });

export function confirmsPhoto(answer: unknown, clientId: string): boolean {
  const read = readAnswer(PhotoAnswerSchema, answer);
  return read !== null && sameId(read.clientId, clientId);
}

/** Servers may write the letters of an id in either case. */
export function sameId(one: string, other: string): boolean {
  return one.toLowerCase() === other.toLowerCase();
}

const CLOSED_BY = { "stop.delivered": "delivered", "stop.failed": "failed" } as const;

/** Why a delivery or failure did not take effect; null when it did, and for every other event. */
export function notApplied(event: Pick<TripEvent, "type">, answer: EventAnswer): string | null {
  const { type } = event;
  if (answer.applied || (type !== "stop.delivered" && type !== "stop.failed")) return null;
  return answer.stopStatus === CLOSED_BY[type] ? null : (answer.reason ?? "unknown");
}
