import { createSimulatedPhone } from "../../../device/simulated/phone";
import { createSqliteKv, KV_TABLE_SQL } from "../../../services/sql/key-value";
import { outboxTableSql } from "../../../services/sql/outbox";
import { dutyTables } from "../duty-tables";
import { safetyTables } from "../safety-schema";
import { tripPositionTable } from "../trip-position-queue";

/** A phone with the tables of tracking. */
export async function openTrackingDatabase() {
  const { clock, restart } = createSimulatedPhone();
  const { random, openDatabase } = restart();
  const db = await openDatabase("tracking.db");
  await db.script(
    `${outboxTableSql("driver_outbox")}${tripPositionTable}${dutyTables}${safetyTables}${KV_TABLE_SQL}`,
  );
  return { clock, random, db, kv: createSqliteKv(db) };
}
