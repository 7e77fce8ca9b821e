import { type Statements } from "../../device/database";
import { DRIVER_OUTBOX_TABLE, EVENT_KIND, type SyncOpStatus } from "../../services/sql/outbox";
import { readable } from "../../services/sql/stored-record";

/**
 * When the driver left for a trip or finished it, by trip, as far as the server doesn't know yet. `starts` and
 * `finishes` leave out what the server has refused, since for the server such a trip stays as it was.
 */
export async function tripsWithQueuedSteps(db: Statements, subject: string) {
  const field = (path: string) => `json_extract(${readable("payload")}, '${path}')`;
  const rows = await db.all<{ type: string; trip: string; at: string; status: SyncOpStatus }>(
    `SELECT ${field("$.event.type")} AS type, ${field("$.event.tripId")} AS trip,
      ${field("$.event.occurredAt")} AS at, status FROM ${DRIVER_OUTBOX_TABLE}
    WHERE kind = '${EVENT_KIND}' AND ${field("$.subject")} = ?`,
    [subject],
  );
  const notRefused = rows.filter(({ status }) => status !== "rejected");
  const tripsOf = (event: string, steps = rows) =>
    new Map(steps.filter(({ type }) => type === event).map(({ trip, at }) => [trip, Date.parse(at)]));
  return {
    startsWithRefused: tripsOf("trip.started"),
    finishesWithRefused: tripsOf("trip.completed"),
    starts: tripsOf("trip.started", notRefused),
    finishes: tripsOf("trip.completed", notRefused),
  };
}
