/*
 * Joins the tracking operations for screens to the stored safety data: each call gets the database
 * first, then passes its arguments on. Nothing is cached here, so a screen has to ask again to see
 * a change.
 */
import { type SharedDeps } from "../../base/contracts";
import { type TrackingOperations } from "../../base/operations";
import { readSafetyQueueReport, safetyQueueCounts } from "../../base/safety-queue-report";
import { type SafetyStore } from "../../base/safety-store";
import {
  queuedTripEvents,
  readTripSensorReport,
  recentCrashes,
  tripSafetySummary,
} from "../../base/safety-views";

/** Shows screens what was found on a drive and what became of it, and takes the driver's answer to a crash. */
export function createSafetyRecords({ clock, getDb }: SharedDeps, store: SafetyStore) {
  return {
    // The answer goes through the shared store, while the reads below call plain functions.
    answerCrash: async (...answer) => store.answerCrash(await getDb(), ...answer),
    // The time is read after the database is there, so a slow opening doesn't make it stale.
    recentCrashes: async (subject, focused) => recentCrashes(await getDb(), subject, clock.now(), focused),
    readTripSensorReport: async (...trip) => readTripSensorReport(await getDb(), ...trip),
    queuedTripEvents: async (...trip) => queuedTripEvents(await getDb(), ...trip),
    tripSafetySummary: async (...trip) => tripSafetySummary(await getDb(), ...trip),
    safetyQueueCounts: async (subject) => safetyQueueCounts(await getDb(), subject),
    readSafetyQueueReport: async (...queue) => readSafetyQueueReport(await getDb(), ...queue),
  } satisfies Partial<TrackingOperations>;
}
