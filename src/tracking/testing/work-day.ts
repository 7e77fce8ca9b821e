import { people, type Person } from "../../../standin/people";
import { riyadhToday } from "@tarvo/domain/foundation/riyadh-time";
import { type Database } from "../../device/database-lock";
import { createServices, type Services } from "../../services/create";
import { createSqliteKv } from "../../services/sql/key-value";
import { writeTrips } from "../base/trips-cache";
import { createShift } from "../runtime/testing/shift";
import { startTracking } from "../start";

const named = (name: string): Person => people.find(({ nameEn }) => nameEn === name)!;
/** Shares through duty shifts. */
export const salem = named("Salem Alharbi");
/** Shares trip by trip. */
export const imran = named("Imran Khan");

/** Like Salem, and may raise a crash to see what happens. */
export const trial = named("Trial Driver");

export const MINUTE = 60_000;
export const HOUR = 60 * MINUTE;
export const NORTH = { lat: 24.9408, lng: 46.7728 };
export const YARD = { lat: 24.6408, lng: 46.7728 };

export type WorkDay = ReturnType<typeof createWorkDay>;
export type WorkApp = Awaited<ReturnType<WorkDay["openApp"]>>;

/** A driver's day with everything that shares the position: truck, phone, app and platform. */
export function createWorkDay(driver: Person, seed = 1) {
  const shift = createShift({ driver, seed });
  const { clock, phone, platform } = shift;
  const subject = driver.sub;

  /** Lets time pass until this is done. */
  async function until<Result>(work: Promise<Result>): Promise<Result> {
    let settled = false;
    const settle = () => void (settled = true);
    work.then(settle, settle);
    await clock.settle();
    while (!settled) await clock.advance(50);
    return work;
  }

  /** Starts the app's process over what the one before has left. */
  async function openApp({ inFront = true, changed = (services: Services) => services } = {}) {
    phone.setActive(inFront);
    const { services, db } = await shift.startApp();
    const tracking = startTracking(changed(services));
    // Android starts an app that it has ended again for nothing but positions.
    phone.onWake((device) => startTracking(createServices(device, services.config)));
    /** What the driver's day does with a day's trips. */
    const loadTrips = async () => {
      const date = riyadhToday(new Date(clock.now()));
      const answer = await services.scopedApi(subject).trips(date);
      await writeTrips(createSqliteKv(db), subject, date, answer, clock.now());
      await until(tracking.revokeUnavailableServerTrip(subject, answer));
    };
    return { tracking, services, db, loadTrips };
  }

  return { ...shift, subject, until, openApp, duties: () => [...platform.books.duties.values()] };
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
