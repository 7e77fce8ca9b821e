import { createGetDb } from "../src/core/database";
import { type Database, type SqlValue } from "../src/device/database";
import { createSimulatedPhone } from "../src/device/simulated/phone";
import { createWorkDay, NORTH, salem } from "../src/tracking/testing/work-day";
import { type Measure } from "./measure";

const SECONDS = 600;
const MOST_TIMES_BASELINE = 2;

type Write = [sql: string, parameters: SqlValue[] | undefined];

/** A second of a watched drive, against a bare transaction that writes what only every fifteenth of them keeps. */
export async function benchCapture(): Promise<Measure[]> {
  const writes: Write[] = [];
  const databases: Database[] = [];
  const day = createWorkDay(salem);
  const { clock, phone, subject, until } = day;
  const { tracking, services, loadTrips } = await day.openApp({
    changed: (device) => ({
      ...device,
      openDatabase: async (name) => {
        const db = await device.openDatabase(name);
        databases.push(db);
        return noteWrites(db, writes);
      },
    }),
  });
  const twin = await createGetDb(createSimulatedPhone().restart())();
  databases.push(twin);
  const writeToTwin = (rows: Write[]) =>
    twin.exclusive(async (tx) => {
      for (const row of rows) await tx.run(...row);
    });

  await loadTrips();
  await until(tracking.recordDutyNoticeChoice(subject, "en", "read"));
  await clock.advance(1000);
  day.depart();
  await loadTrips();
  // From now on only this benchmark hands over positions. They stay on the phone, since nobody is signed in to send
  // them.
  phone.location.fallSilent();
  await services.secure.clearTokens();
  phone.truck.drive([{ to: NORTH, kmh: 60 }]);
  // As on a real phone, a commit waits for the disk.
  for (const db of databases) await db.run("PRAGMA synchronous = FULL");

  let ms = 0;
  let baselineMs = 0;
  let transactions = 0;
  for (let second = 0; second < SECONDS; second += 1) {
    await clock.advance(500);
    await writeToTwin(writes.splice(0));
    const batch = [phone.location.fix()];
    ms += await timed(() => phone.location.deliver(batch));
    const written = writes.splice(0);
    // A pause comes before the other measurement as well, since the disk would otherwise favour one of the two.
    await clock.advance(500);
    if (written.length === 0) continue;
    transactions += 1;
    baselineMs += await timed(() => writeToTwin(written));
  }
  return [
    {
      name: "capture of a batch on a duty trip",
      ms: ms / SECONDS,
      baseline: "bare transaction",
      baselineMs: baselineMs / transactions,
      limitMs: (MOST_TIMES_BASELINE * baselineMs) / transactions,
    },
  ];
}

function noteWrites(db: Database, writes: Write[]): Database {
  const noting =
    (run: Database["run"]): Database["run"] =>
    (...write) => {
      writes.push([write[0], write[1]]);
      return run(...write);
    };
  return {
    ...db,
    run: noting(db.run),
    exclusive: (work) => db.exclusive((tx) => work({ ...tx, run: noting(tx.run) })),
  };
}

async function timed(work: () => Promise<unknown>): Promise<number> {
  const start = performance.now();
  await work();
  return performance.now() - start;
}
