import { type Database } from "../device/database";
import { pruneTripsCache } from "../services/platform/trips-cache";
import { runAll } from "../services/sql/run-all";
import { dutyQueuePruning } from "../tracking/base/duty-store";
import { fleetDayPruning } from "../tracking/base/fleet-store";
import { noticeStagingPruning } from "../tracking/base/notice-store";
import { safetyPruning } from "../tracking/base/safety-schema";
import { pruneTripPositions } from "../tracking/base/trip-position-queue";
import { diagnosticsPruning } from "../tracking/diagnostics/diagnostics-store";

/** Deletes what the phone has kept for as long as it may. */
export async function forgetOld(db: Database, now: number): Promise<void> {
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
  await pruneTripsCache(db, now);
}
