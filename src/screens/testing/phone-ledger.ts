import { people } from "../../../standin/people";
import { type PlatformData } from "../../../standin/platform-data";
import { type Database } from "../../device/database";

/** What the app has once queued for the platform. */
interface Entry {
  kind: string;
  id: string;
  subject: string;
  /** The trip or the duty that it belongs to. */
  home: string | null;
}

/** SQL by table: the kind, the id, the driver and the home of a row. */
const QUEUES: Record<string, [string, string, string, string]> = {
  driver_position_queue: ["'trip position'", "client_id", "subject", "trip_id"],
  driver_duty_queue: ["'duty ' || NEW.kind", "client", "subject", "duty"],
  driver_notice_choices: ["'notice choice'", "client", "subject", "subject"],
  driver_safety_queue: ["NEW.kind", "id", "subject", "trip"],
  driver_crashes: ["'crash'", "id", "subject", "trip"],
};

/** Has the phone's database note every record that comes into a queue, so that none can vanish unseen. */
export async function keepLedger(db: Database): Promise<void> {
  const triggers = Object.entries(QUEUES).map(
    ([table, [kind, id, subject, home]]) => `
    CREATE TRIGGER IF NOT EXISTS ledger_${table} AFTER INSERT ON ${table}
    BEGIN
      INSERT INTO ledger (kind, id, subject, home) VALUES (${kind}, NEW.${id}, NEW.${subject}, NEW.${home});
    END;`,
  );
  const table = "CREATE TABLE IF NOT EXISTS ledger (seq INTEGER PRIMARY KEY, kind, id, subject, home);";
  await db.script(table + triggers.join(""));
}

/** The noted records that the platform has neither kept for this driver nor settled. */
export async function missingRecords(
  db: Database,
  data: PlatformData,
  { clockWasSet }: { clockWasSet: boolean },
): Promise<string[]> {
  const entries = await db.all<Entry>("SELECT kind, id, subject, home FROM ledger ORDER BY seq");
  const missing = entries.filter((entry) => {
    const driver = people.find(({ sub }) => sub === entry.subject)!.employeeCode!;
    return !keepers[entry.kind]!(entry, driver, data);
  });
  const leftOut = missing.filter((entry) => isLeftOut(entry, data));
  // The platform may keep none of a few positions, since around the end of a trip the truck may be where no trip is.
  const isFew = clockWasSet || leftOut.length <= POSITIONS_AT_ENDS;
  const lost = isFew ? missing.filter((entry) => !leftOut.includes(entry)) : missing;
  return lost.map(({ kind, id, home }) => `${kind} ${id} of ${home}`);
}

/** How many positions the phone has ever recorded. */
export async function countPositions(db: Database): Promise<number> {
  const row = await db.first<{ count: number }>(
    "SELECT count(*) AS count FROM ledger WHERE kind LIKE '%position'",
  );
  return row!.count;
}

const POSITIONS_AT_ENDS = 4;

function isLeftOut({ id, home }: Entry, data: PlatformData): boolean {
  return data.discardedPositions.has(id) || data.duties.get(home!)?.retired.has(id) === true;
}

type Keeper = (entry: Entry, driver: string, data: PlatformData) => boolean;

const ofTrip =
  (shelf: "tripPositions" | "drivingEvents" | "distances" | "crashes"): Keeper =>
  ({ id, home }, driver, data) => {
    const kept = data[shelf].get(id);
    if (kept) return kept.driver === driver && kept.tripId === home;
    // Nothing is missing if dispatch has given the trip to somebody else.
    return data.tripsOf(driver).every((trip) => trip.id !== home);
  };

const ofDuty =
  (shelf: "positions" | "transitions"): Keeper =>
  ({ id, home }, driver, data) => {
    const duty = data.duties.get(home!);
    if (duty?.driver !== driver) return false;
    const kept = duty[shelf].filter(({ clientId }) => clientId === id).length;
    const isNeeded = shelf === "positions" && duty.retired.get(id) !== "cadence";
    return kept === 1 || (duty.retired.has(id) && !isNeeded);
  };

const keepers: Record<string, Keeper> = {
  "trip position": ofTrip("tripPositions"),
  "duty position": ofDuty("positions"),
  "duty transition": ofDuty("transitions"),
  "notice choice": ({ id }, driver, data) => data.noticeChoices.get(id)?.driver === driver,
  events: ofTrip("drivingEvents"),
  distances: ofTrip("distances"),
  crash: ofTrip("crashes"),
};
