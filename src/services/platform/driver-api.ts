/*
 * Turns the calls of a driver's phone into typed methods over one shared request function, which
 * adds the token and throws a `DriverApiError` for a failed status. A method sends, reads the body
 * through a schema and, where ids or values can be compared, checks them against what was sent
 * before it returns. Most mismatches are raised with the `NO_ANSWER` outcome, which `toSendError`
 * turns into a retry. Duty batches take the longest path: a 409 can also carry a receipt, which
 * passes the same matching as one from a good answer. No state is kept between calls.
 */
import { type DispatchContact, DispatchContactSchema } from "@tarvo/domain/delivery/desk";
import { type DriverDiagnostic, DriverDiagnosticSchema } from "@tarvo/domain/delivery/diagnostics";
import { type DriverNoticeChoice } from "@tarvo/domain/delivery/driver-notice";
import {
  type DriverDutyAck,
  DriverDutyAckSchema,
  type DriverDutyBatch,
  DriverDutyBatchSchema,
} from "@tarvo/domain/delivery/duty";
import { type TripEvent } from "@tarvo/domain/delivery/events";
import { type PhotoUpload, type PhotoUploadRequest, PhotoUploadSchema } from "@tarvo/domain/delivery/photos";
import {
  type SafetyAck,
  SafetyAckSchema,
  type SafetyBatch,
  type SafetyResponse,
} from "@tarvo/domain/delivery/safety";
import {
  type TripPositionAcceptance,
  TripPositionAcceptanceSchema,
  type TripPositionBatch,
} from "@tarvo/domain/delivery/trip-positions";
import { DriverAvailabilitySchema, type DriverTrips } from "@tarvo/domain/delivery/trips";
import { MeSchema } from "@tarvo/domain/foundation/session-records";
import { z } from "zod";
import { createDriverRequest, type DriverRequestOptions } from "./driver-request";
import {
  confirmsPhoto,
  DriverApiError,
  type EventAnswer,
  NO_ANSWER,
  readEventAnswer,
  sameId,
} from "./outcomes";
import { parseAnswer, readAnswer } from "./read-answer";
import { TripsAnswerSchema } from "./trips-answer";

const DUTY_BATCH_HELD = "duty_batch_held";

/** What the phone needs to know of the signed-in user. The other fields are for the console. */
export const MeAnswerSchema = MeSchema.pick({
  sub: true,
  role: true,
  isTest: true,
  viewingAs: true,
  dutyTracking: true,
});

/** The server took nothing of a duty batch and wants some of it again later. */
export class DutyHeldError extends DriverApiError {
  override readonly name = "DutyHeldError";

  /**
   * `toSendError` sees an ordinary rejection here, because the outcome has the kind "rejected".
   * The ids to send again are in `receipt`; `details` stays null.
   */
  constructor(readonly receipt: DriverDutyAck) {
    const message = "Duty batch held";
    super({ kind: "rejected", code: DUTY_BATCH_HELD, message }, 409, message);
  }
}

/** The server confirmed another notice choice than the one that was sent. */
export class NoticeAckMismatch extends Error {
  override readonly name = "NoticeAckMismatch";

  /**
   * Not a `DriverApiError`, so `toSendError` makes it a plain retry that does not stop the pass,
   * unlike the errors from `unusable`.
   */
  constructor() {
    super("Notice acknowledgement identity mismatch");
  }
}

export type DriverApi = ReturnType<typeof createDriverApi>;

/**
 * The driver's side of the platform. An answer is handed on only when it fits what was sent; everything else
 * is a `DriverApiError` that says what to do next.
 */
export function createDriverApi(options: DriverRequestOptions) {
  const request = createDriverRequest(options);
  // Without `json` the request goes out with neither a body nor a Content-Type header, as
  // `photoComplete` needs.
  const post = (path: string, json?: unknown, signal?: AbortSignal) =>
    request(path, { method: "POST", json, signal });

  return {
    async trips(date: string): Promise<DriverTrips> {
      const answer = await request(`/v1/me/trips?date=${encodeURIComponent(date)}`);
      return readAs(TripsAnswerSchema, answer, "Unreadable trips answer");
    },

    async setAvailability(date: string, available: boolean): Promise<void> {
      const answer = await post("/v1/me/trips/availability", { date, available });
      const confirmed = parseAnswer(DriverAvailabilitySchema, answer);
      // Both values must come back as sent: after sending `available: true`, an answer with
      // `false` for the same date still throws.
      if (confirmed.date !== date || confirmed.available !== available) {
        throw unusable("Missing availability confirmation", null);
      }
    },

    async dispatchContact(tripId: string): Promise<DispatchContact> {
      const answer = await request(`/v1/me/trips/${encodeURIComponent(tripId)}/dispatch-contact`);
      return parseAnswer(DispatchContactSchema, answer);
    },

    /** Whether this driver's duty is tracked. */
    async dispatchDutyRequired(subject: string): Promise<boolean> {
      const me = parseAnswer(MeAnswerSchema, await request("/v1/me"));
      // A session that belongs to another user, has another role or is a view of somebody else
      // throws a plain `Error`, so it can't be mistaken for "not tracked".
      if (me.sub !== subject || me.role !== "driver" || me.viewingAs)
        throw new Error("Invalid driver session");
      // An explicit `false` wins even for a test driver; `isTest` decides only when `dutyTracking`
      // is null or absent.
      return me.dutyTracking ?? me.isTest;
    },

    // Makes the same session checks as `dispatchDutyRequired` but answers false where that one
    // throws. A failed request still rejects.
    async testDriver(subject: string): Promise<boolean> {
      const me = readAnswer(MeAnswerSchema, await request("/v1/me"));
      return me?.sub === subject && me.isTest && me.role === "driver" && !me.viewingAs;
    },

    async postEvent(event: TripEvent): Promise<EventAnswer> {
      // An event the server did not apply is returned, not thrown; `notApplied` can then tell why
      // it had no effect.
      const answer = readEventAnswer(await post("/v1/me/trip-events", event), event.clientId);
      if (!answer) throw unusable("Unreadable event answer");
      return answer;
    },

    async photoUploadUrl(photo: PhotoUploadRequest): Promise<PhotoUpload> {
      const message = "Unreadable upload answer";
      const upload = readAs(PhotoUploadSchema, await post("/v1/me/photos/upload-url", photo), message);
      // An answer about another photo may say that the server has it, and the phone would then delete this one.
      if (!sameId(upload.clientId, photo.clientId)) throw unusable(message);
      return upload;
    },

    async photoComplete(clientId: string): Promise<void> {
      const answer = await post(`/v1/me/photos/${encodeURIComponent(clientId)}/complete`);
      // A good status alone is not enough: the body must name this photo and carry a non-empty
      // `confirmedAt`.
      if (!confirmsPhoto(answer, clientId)) throw unusable("Unreadable confirm answer");
    },

    async postPositions(batch: TripPositionBatch): Promise<TripPositionAcceptance> {
      const message = "Unreadable trip position answer";
      const answer = await post("/v1/me/trip-positions", batch);
      const acceptance = readAs(TripPositionAcceptanceSchema, answer, message);
      if (!fitsPositions(acceptance, batch)) throw unusable(message);
      return acceptance;
    },

    async postDuty(batch: DriverDutyBatch, signal?: AbortSignal): Promise<DriverDutyAck> {
      // An invalid batch fails here, before anything is sent. The parsed copy is both posted and
      // matched against the receipt, so the two can't differ.
      const sent = DriverDutyBatchSchema.parse(batch);
      const answer = await post("/v1/me/driver-duty", sent, signal).catch((error: unknown) => {
        // Only a usable held receipt replaces the error; any other failure goes on unchanged, with
        // its own status and outcome.
        throw heldReceipt(error, sent) ?? error;
      });
      const receipt = readReceipt(answer);
      if (!receipt) throw unusable("Unreadable duty answer");
      if (!fitsDuty(receipt, sent)) throw unusable("Unmatched duty answer");
      return receipt;
    },

    async postDiagnostic(report: DriverDiagnostic): Promise<void> {
      const answer = await post("/v1/me/driver-diagnostics", DriverDiagnosticSchema.parse(report));
      if (!readAnswer(DiagnosticAnswerSchema, answer)) throw unusable("No diagnostic acknowledgement", null);
    },

    async postNoticeChoice(choice: DriverNoticeChoice): Promise<void> {
      const answer = readAnswer(NoticeAnswerSchema, await post("/v1/me/driver-notice-choices", choice));
      if (!answer) throw unusable("Missing notice response acknowledgement", null);
      // A missing acknowledgement and one for another choice are kept apart, so the caller can
      // tell them from each other by class.
      if (!sameId(answer.clientId, choice.clientId)) throw new NoticeAckMismatch();
    },

    async postSafety(batch: SafetyBatch): Promise<SafetyAck> {
      return parseAnswer(SafetyAckSchema, await post("/v1/me/driving-safety", batch));
    },

    async respondSafety(response: SafetyResponse): Promise<SafetyAck> {
      return parseAnswer(SafetyAckSchema, await post("/v1/me/driving-safety/response", response));
    },
  };
}

const DiagnosticAnswerSchema = z.object({ accepted: z.literal(true) });
const NoticeAnswerSchema = z.object({ clientId: z.string() });

/**
 * The default 200 marks an answer that arrived but can't be used. Callers that pass null report
 * the confirmation as not received.
 */
function unusable(message: string, status: number | null = 200): DriverApiError {
  return new DriverApiError(NO_ANSWER, status, message);
}

/**
 * The schema must yield an object, because the check below takes a falsy result for a failed read;
 * a valid 0 or empty string would be refused.
 */
function readAs<Schema extends z.ZodType<object>>(
  schema: Schema,
  answer: unknown,
  message: string,
): z.infer<Schema> {
  const read = readAnswer(schema, answer);
  if (!read) throw unusable(message);
  return read;
}

function fitsPositions({ accepted, discarded }: TripPositionAcceptance, batch: TripPositionBatch): boolean {
  const sent = new Set(batch.positions.map(({ clientId }) => clientId));
  const taken = new Set(accepted);
  // The server may take part of a batch, but may not name an id twice or discard one it did not
  // accept. With a, b and c sent, accepted [a, b] with discarded [b] fits; accepted [a, a] fails
  // since 1 is not 2, and discarded [c] fails too.
  return taken.size === accepted.length && within(accepted, sent) && within(discarded, taken);
}

const { accepted, recorded, retired, held } = DriverDutyAckSchema.shape;
/**
 * `z.object` drops the keys it does not name, so unreadable extras are gone before the full schema
 * runs on the rest.
 */
const SettledRecordsSchema = z.object({ accepted, recorded, retired, held }).pipe(DriverDutyAckSchema);

/**
 * A receipt without its reasons and counts where these can't be read: a reason that came after this build must not keep
 * the driver's positions on the phone.
 */
function readReceipt(answer: unknown): DriverDutyAck | null {
  // The full form comes first so that counts are kept when they can be read. The four settled
  // fields must parse in both tries; otherwise the result is null.
  return readAnswer(DriverDutyAckSchema, answer) ?? readAnswer(SettledRecordsSchema, answer);
}

/** Whether a receipt speaks of this batch only and, when it holds something back, of all of it. */
function fitsDuty({ accepted, held, recorded, stored }: DriverDutyAck, batch: DriverDutyBatch): boolean {
  const positions = batch.positions.map(({ clientId }) => clientId);
  const transitions = batch.transitions.map(({ clientId }) => clientId);
  const sent = new Set([...transitions, ...positions]);
  const named = new Set([...accepted, ...(held ?? [])]);
  // With p1, p2 and t1 sent, accepted [p1] and held [p2, t1] name all three and fit, while held
  // [p2] names two and fails. An empty `held` list is still a list and asks for full coverage too;
  // without one, a partial `accepted` passes.
  if (!within([...named], sent) || (held && named.size !== sent.size)) return false;
  if (!stored) return true;
  const kept = new Set(recorded);
  const keptOf = (ids: string[]) => ids.filter((id) => kept.has(id)).length;
  // The counts may not exceed the sent ids listed in `recorded`: if that lists only p1, a
  // `stored.positions` of 1 fits and 2 does not. Lower counts pass.
  return stored.positions <= keptOf(positions) && stored.transitions <= keptOf(transitions);
}

function within(ids: readonly string[], allowed: ReadonlySet<string>): boolean {
  // Letter case matters here, unlike in `sameId`, and an empty list passes.
  return ids.every((id) => allowed.has(id));
}

/** A refusal of the whole batch may carry a receipt that names what to send again. */
function heldReceipt(error: unknown, batch: DriverDutyBatch): DutyHeldError | null {
  if (!(error instanceof DriverApiError) || error.status !== 409 || error.code !== DUTY_BATCH_HELD)
    return null;
  const receipt = readReceipt(error.details);
  // As nothing may be accepted, `fitsDuty` then requires `held` to name the whole batch. If it
  // names two of three records, the result is null and the caller rethrows the original 409.
  const holds = receipt?.accepted.length === 0 && receipt.held && receipt.held.length > 0;
  return holds && fitsDuty(receipt, batch) ? new DutyHeldError(receipt) : null;
}
