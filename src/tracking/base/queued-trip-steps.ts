import { type Statements } from "../../device/database";
import { DRIVER_OUTBOX_TABLE, EVENT_KIND, type SyncOpStatus } from "../../services/sql/outbox";
import { readable } from "../../services/sql/stored-record";

/**
 * When the driver left for a trip, or finished it, by trip; only what has not reached the server yet. `departed` and
 * `ended` have none that the server has refused: for the server, such a trip stays as it was.
 */
export async function tripsWithQueuedSteps(db: Statements, subject: string) {
  const field = (path: string) => `json_extract(${readable("payload")}, '${path}')`;
  const rows = await db.all<{ type: string; trip: string; at: string; status: SyncOpStatus }>(
    `SELECT ${field("$.event.type")} AS type, ${field("$.event.tripId")} AS trip,
      ${field("$.event.occurredAt")} AS at, status FROM ${DRIVER_OUTBOX_TABLE}
    WHERE kind = '${EVENT_KIND}' AND ${field("$.subject")} = ?`,
    [subject],
  );
  const accepted = rows.filter(({ status }) => status !== "rejected");
  const tripsOf = (event: string, steps = rows) =>
    new Map(steps.filter(({ type }) => type === event).map(({ trip, at }) => [trip, Date.parse(at)]));
  return {
    started: tripsOf("trip.started"),
    completed: tripsOf("trip.completed"),
    departed: tripsOf("trip.started", accepted),
    ended: tripsOf("trip.completed", accepted),
  };
}
