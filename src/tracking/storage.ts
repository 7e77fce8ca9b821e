import { type Database } from "../device/database";
import { runAll } from "../services/sql/run-all";
import { dutyQueuePruning } from "./base/duty-store";
import { dutyTables } from "./base/duty-tables";
import { fleetDayPruning } from "./base/fleet-store";
import { noticeStagingPruning } from "./base/notice-store";
import { safetyPruning, safetyTables } from "./base/safety-schema";
import { DRIVER_POSITION_QUEUE, pruneTripPositions, tripPositionTable } from "./base/trip-position-queue";
import { diagnosticsPruning, diagnosticTables } from "./diagnostics/diagnostics-store";

export { safetyUpgrade } from "./base/safety-schema";

/** The diagnostics come after the duty queue, since they declare a trigger on it. */
export const trackingTables = [tripPositionTable, dutyTables, diagnosticTables, safetyTables].join("\n");

/** Columns that tables of earlier releases lack. */
export const addedTrackingColumns: [table: string, column: string, type: string][] = [
  [DRIVER_POSITION_QUEUE, "office_wall", "INTEGER NOT NULL DEFAULT 0"],
  ["driver_safety_queue", "last_result", "INTEGER"],
  ["driver_safety_queue", "unreadable_since", "INTEGER"],
  ["driver_crashes", "last_result", "INTEGER"],
  ["driver_crashes", "unreadable_since", "INTEGER"],
];

/** Deletes what the phone has kept for as long as it may. */
export async function forgetOldTracking(db: Database, now: number): Promise<void> {
  await db.exclusive((tx) =>
    runAll(tx, [
      ...noticeStagingPruning(now),
      ...dutyQueuePruning(now),
      ...fleetDayPruning(now),
      ...safetyPruning(now),
      ...diagnosticsPruning(now),
    ]),
  );
  await pruneTripPositions(db, now);
}
