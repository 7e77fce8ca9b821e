import { fleetTables } from "./fleet-store";
import { noticeTables } from "./notice-store";

/** Everything of a duty shift that waits for the server or tells how sending went. */
export const dutyTables = `
${noticeTables}
CREATE TABLE IF NOT EXISTS driver_duty_queue (
  seq INTEGER PRIMARY KEY,
  subject TEXT NOT NULL,
  duty TEXT NOT NULL,
  started INTEGER NOT NULL,
  client TEXT NOT NULL UNIQUE,
  kind TEXT NOT NULL,
  payload TEXT NOT NULL
);
CREATE INDEX IF NOT EXISTS driver_duty_positions ON driver_duty_queue (subject, seq) WHERE kind = 'position';
CREATE INDEX IF NOT EXISTS driver_duty_subject ON driver_duty_queue (subject, seq);

CREATE TABLE IF NOT EXISTS driver_duty_retry (
  subject TEXT NOT NULL,
  duty TEXT NOT NULL,
  lane TEXT NOT NULL,
  retry_at INTEGER NOT NULL,
  PRIMARY KEY (subject, duty, lane)
);

CREATE TABLE IF NOT EXISTS driver_gps_scope (
  subject TEXT PRIMARY KEY,
  duty TEXT NOT NULL,
  scope TEXT NOT NULL,
  expires INTEGER NOT NULL
);
${fleetTables}`;
