import {
  type DiagnosticError,
  type DiagnosticReason,
  type DriverDiagnostic,
} from "@tarvo/domain/delivery/diagnostics";
import { z } from "zod";
import { type Clock } from "../../async/clock";
import { fallBackTo, ignore } from "../../async/ignore";
import { createSingleFlight } from "../../async/single-flight";
import { type Database, type Statements } from "../../device/database";
import { type Random } from "../../device/random";
import { type DriverApi } from "../../services/platform/driver-api";
import { type StoredDriver } from "../../services/sign-in/identity";
import { type DiagnosticDevice, UNKNOWN_DEVICE } from "./diagnostic-device";
import {
  ERROR_LIMITS,
  TRANSITION_LIMITS,
  diagnosticErrors,
  diagnosticLifetimeMs,
  diagnosticTransitions,
  drainDiagnosticQueue,
  enqueueDiagnostic,
  isPilotDriver,
  pruneDiagnostics,
  storeFieldError,
} from "./diagnostics-store";

/** What a report is about; the rest is gathered on the phone. */
export type DiagnosticOccasion = Pick<
  DriverDiagnostic,
  "reportId" | "occurredAt" | "kind" | "reason" | "dutyId" | "tripId"
>;

/** Why position sharing stopped, as the phone's watchdog wrote it down while the app slept. */
export interface TrackingInterruption {
  id: string;
  atMs: number;
  reason: string;
  dutyId: string | null;
  tripId: string | null;
  device?: DiagnosticDevice;
}

type FleetCounts = NonNullable<DriverDiagnostic["fleet"]>;

export interface DiagnosticsDeps {
  clock: Clock;
  random: Pick<Random, "uuid">;
  getDb: () => Promise<Database>;
  storedDriver: () => Promise<StoredDriver | null>;
  scopedApi: (subject: string) => Pick<DriverApi, "postDiagnostic" | "testDriver">;
  diagnosticDevice: () => DiagnosticDevice;
  /**
   * The time by which stored records are judged too old. While it is null, the time isn't known and no record is too
   * old.
   */
  ageTime: () => number | null;
  diagnosticFleetCounts: (db: Statements, subject: string, at: number) => Promise<FleetCounts | null>;
  readTrackingInterruption: (subject: string) => Promise<TrackingInterruption | null>;
  acknowledgeTrackingInterruption: (subject: string, id: string) => Promise<unknown>;
  /** The watchdog's reasons in the words of a report. */
  diagnosticReason: Readonly<Record<string, DiagnosticReason>>;
}

export type Diagnostics = ReturnType<typeof createDiagnostics>;

/** Tells the platform what went wrong on a driver's phone. */
export function createDiagnostics(deps: DiagnosticsDeps) {
  const { clock, getDb, scopedApi } = deps;
  const isStored = async (subject: string) => (await deps.storedDriver())?.subject === subject;

  /** Notes an error for the driver's next report; nothing happens unless a pilot driver is signed in. */
  async function recordFieldError(subject: string, code: DiagnosticError): Promise<void> {
    if (!(await isStored(subject))) return;
    const db = await getDb();
    if (!(await isPilotDriver(db, subject))) return;
    await db.exclusive((tx) => storeFieldError(tx, subject, code, clock.now()));
  }

  /** Queues the report of a crash inside the transaction that stores the crash. */
  function persistCrashDiagnostic(tx: Statements, subject: string, crash: DiagnosticOccasion): Promise<void> {
    return queueReport(tx, subject, crash, knownDevice());
  }

  /** Sends a report because the driver asks for it. */
  async function sendFieldDiagnostics(subject: string, kind: DriverDiagnostic["kind"]): Promise<void> {
    if (!(await isStored(subject))) throw new Error("Driver session unavailable");
    const db = await getDb();
    const mayReport = (await isPilotDriver(db, subject)) || (await scopedApi(subject).testDriver(subject));
    if (!mayReport) throw new Error("Sandbox driver only");
    const occasion: DiagnosticOccasion = {
      reportId: deps.random.uuid(),
      occurredAt: new Date(clock.now()).toISOString(),
      kind,
      reason: null,
      dutyId: null,
      tripId: null,
    };
    await db.exclusive((tx) => buildReport(tx, subject, occasion, knownDevice()));
    drainFieldDiagnostics(subject).catch(ignore);
  }

  /** Turns a recorded interruption into a report and sends what is due. */
  const drainFieldDiagnostics = createSingleFlight(async (subject: string): Promise<void> => {
    if (!(await isStored(subject))) return;
    const db = await getDb();
    const old = deps.ageTime();
    if (old !== null) await pruneDiagnostics(db, old);
    const interruption = await deps.readTrackingInterruption(subject);
    if (interruption && (await isPilotDriver(db, subject))) {
      if (old === null || interruption.atMs > old - diagnosticLifetimeMs) {
        await db.exclusive((tx) => reportInterruption(tx, subject, interruption));
      }
      await deps.acknowledgeTrackingInterruption(subject, interruption.id);
    }
    const api = scopedApi(subject);
    await drainDiagnosticQueue(db, subject, clock.now(), (report) => api.postDiagnostic(report));
  });

  async function reportInterruption(tx: Statements, subject: string, interruption: TrackingInterruption) {
    const { id, atMs, reason, dutyId, tripId, device = knownDevice() } = interruption;
    const occasion: DiagnosticOccasion = {
      reportId: id,
      occurredAt: new Date(atMs).toISOString(),
      kind: "tracking_interrupted",
      reason: deps.diagnosticReason[reason] ?? "unknown",
      dutyId,
      tripId,
    };
    try {
      await queueReport(tx, subject, occasion, device);
    } catch (error) {
      // An interruption that makes no valid report is dropped, since it would hold up all later ones.
      if (!(error instanceof z.ZodError)) throw error;
    }
  }

  /** Queues the full report or, when that fails, one that only says what happened and when. */
  async function queueReport(
    tx: Statements,
    subject: string,
    occasion: DiagnosticOccasion,
    device: DiagnosticDevice,
  ): Promise<void> {
    try {
      await buildReport(tx, subject, occasion, device);
    } catch (error) {
      ignore(error);
      await enqueueDiagnostic(tx, subject, { ...UNKNOWN_DEVICE, ...occasion, transitions: [], errors: [] });
    }
  }

  async function buildReport(
    tx: Statements,
    subject: string,
    occasion: DiagnosticOccasion,
    device: DiagnosticDevice,
  ): Promise<void> {
    const { kind, reason } = occasion;
    const at = Date.parse(occasion.occurredAt);
    const transitions = await diagnosticTransitions(tx, subject, at);
    const errors = await diagnosticErrors(tx, subject, at);
    if (reason) {
      transitions.push("tracking_stopped");
      errors.push(reason);
    }
    const fleet =
      kind === "crash" ? null : await deps.diagnosticFleetCounts(tx, subject, at).catch(fallBackTo(null));
    await enqueueDiagnostic(tx, subject, {
      ...(fleet && { fleet }),
      ...device,
      ...occasion,
      transitions: transitions.slice(-TRANSITION_LIMITS.subject),
      errors: errors.slice(-ERROR_LIMITS.subject),
    });
  }

  function knownDevice(): DiagnosticDevice {
    try {
      return deps.diagnosticDevice();
    } catch (error) {
      ignore(error);
      return UNKNOWN_DEVICE;
    }
  }

  return { recordFieldError, persistCrashDiagnostic, sendFieldDiagnostics, drainFieldDiagnostics };
}
