import { riyadhToday } from "@tarvo/domain/foundation/riyadh-time";
import { type Person } from "../../../standin/people";
import { createWholeApp } from "../../core/testing/whole-app";
import { type Database } from "../../device/database";
import { type Phone } from "../../device/phone";
import { writeTrips } from "../../services/platform/trips-cache";
import { createSqliteKv } from "../../services/sql/key-value";

/** Salem shares through duty shifts, Imran trip by trip; the trial driver may raise a crash to see what happens. */
export { imran, salem, trial } from "../../../standin/testing/open-platform";

export const MINUTE = 60_000;
export const HOUR = 60 * MINUTE;
export const NORTH = { lat: 24.9408, lng: 46.7728 };
export const YARD = { lat: 24.6408, lng: 46.7728 };

export type WorkDay = ReturnType<typeof createWorkDay>;
export type WorkApp = Awaited<ReturnType<WorkDay["openApp"]>>;

/** A driver's day with everything that shares the position: truck, phone, app and platform. */
export function createWorkDay(driver: Person, seed = 1) {
  const world = createWholeApp({ seed, tokenLifetimeMs: 14 * HOUR });
  const { clock, serverNow, identity, phone, platform, until } = world;
  const subject = driver.sub;
  const tokens = identity.signIn(driver);
  const trips = platform.data.tripsOf(driver.employeeCode ?? "").filter(({ status }) => status === "planned");
  const depart = (number = 0) => {
    const trip = trips[number]!;
    return Object.assign(trip, { status: "in_progress", startedAt: new Date(serverNow()).toISOString() });
  };

  /** Starts the app's process over what the one before has left. */
  async function openApp({ inFront = true, changed = (device: Phone) => device, signedIn = driver } = {}) {
    phone.setActive(inFront);
    const core = world.loadApp(changed(phone.restart()));
    const { services, tracking } = core;
    await services.secure.writeTokens(signedIn === driver ? tokens : identity.signIn(signedIn));
    const db = await services.getDb();
    /** Loads today's trips and tells position sharing, as the driver's day does. */
    const loadTrips = async () => {
      const date = riyadhToday(new Date(clock.now()));
      const answer = await services.scopedApi(subject).trips(date);
      await writeTrips(createSqliteKv(db), subject, date, answer, clock.now());
      await until(tracking.revokeUnavailableServerTrip(subject, answer));
    };
    return { tracking, services, delivering: core.driver, db, loadTrips };
  }

  const duties = () => [...platform.data.duties.values()];
  return { ...world, driver, subject, trips, depart, openApp, duties };
}

/** Times of all positions that the phone still has. */
export async function queuedTimes(db: Database): Promise<number[]> {
  const rows = await db.all<{ at: number }>(
    `SELECT recorded_at AS at FROM driver_position_queue
    UNION ALL SELECT CAST(unixepoch(json_extract(payload, '$.recordedAt'), 'subsec') * 1000 AS INTEGER)
    FROM driver_duty_queue WHERE kind = 'position'`,
  );
  return rows.map(({ at }) => at);
}
