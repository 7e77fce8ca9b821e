/*
 * Binds the safety reads and the crash answer to the runtime's database, so that callers need no
 * connection of their own. Each call gets the database anew, and none is queued in `serialize`
 * here.
 */
import { type TrackingOperations } from "../base/operations";
import { safetyQueueCounts } from "../base/safety-queue-report";
import {
  queuedTripEvents,
  readTripSensorReport,
  recentCrashes,
  tripSafetySummary,
} from "../base/safety-views";
import { type Runtime } from "./runtime";

type SafetyRecordsOps = Pick<
  TrackingOperations,
  | "answerCrash"
  | "recentCrashes"
  | "readTripSensorReport"
  | "queuedTripEvents"
  | "tripSafetySummary"
  | "safetyQueueCounts"
>;

/** What screens see of the drive's watch, and the driver's answer to a crash. */
export function safetyRecordsOps(rt: Runtime): SafetyRecordsOps {
  const { clock, getDb } = rt.deps;
  return {
    answerCrash: async (...answer) => rt.safety.answerCrash(await getDb(), ...answer),
    // The helper takes the current time before `focused`, so the arguments can't simply be passed
    // through as in the others.
    recentCrashes: async (subject, focused) => recentCrashes(await getDb(), subject, clock.now(), focused),
    readTripSensorReport: async (...trip) => readTripSensorReport(await getDb(), ...trip),
    queuedTripEvents: async (...trip) => queuedTripEvents(await getDb(), ...trip),
    tripSafetySummary: async (...trip) => tripSafetySummary(await getDb(), ...trip),
    safetyQueueCounts: async (subject) => safetyQueueCounts(await getDb(), subject),
  };
}
