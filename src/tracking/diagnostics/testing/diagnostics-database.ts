import { type Database } from "../../../device/database";
import { type Phone } from "../../../device/phone";
import { KV_TABLE_SQL } from "../../../services/sql/key-value";
import { diagnosticTables } from "../diagnostics-store";

/** The diagnostics tables, with as much of the duty queue as their trigger reads. */
export async function openDiagnosticsDatabase(phone: Phone): Promise<Database> {
  const db = await phone.openDatabase("diagnostics.db");
  await db.script(`
    CREATE TABLE IF NOT EXISTS driver_duty_queue
      (seq INTEGER PRIMARY KEY, subject TEXT NOT NULL, kind TEXT NOT NULL, payload TEXT NOT NULL);
    ${diagnosticTables}
    ${KV_TABLE_SQL}
  `);
  return db;
}
