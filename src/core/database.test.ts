import { createSimulatedPhone } from "../device/simulated/phone";
import { createGetDb, DB_NAME } from "./database";

test("everybody shares one opening, and a failed one is tried anew", async () => {
  const simulated = createSimulatedPhone();
  const phone = simulated.restart();
  const opened: string[] = [];
  const getDb = createGetDb({
    ...phone,
    openDatabase: (name) => {
      opened.push(name);
      return phone.openDatabase(name);
    },
  });
  simulated.setDiskFull(true);
  await Promise.all([getDb(), getDb()].map((opening) => expect(opening).rejects.toThrow("full")));
  simulated.setDiskFull(false);
  const [one, other] = await Promise.all([getDb(), getDb()]);
  expect(one).toBe(other);
  expect(await getDb()).toBe(one);
  expect(opened).toEqual([DB_NAME, DB_NAME]);
  await expect(one.run("SELECT 1")).resolves.toBeDefined();
});

test("a phone whose disk is full opens what it has, also after an update of the app", async () => {
  const simulated = createSimulatedPhone();
  const before = await createGetDb(simulated.restart())();
  await before.run("INSERT INTO kv VALUES ('day', 'trips')");
  await before.run("UPDATE kv SET value = 'an earlier release' WHERE key = 'app:tables'");
  const phone = simulated.restart();
  const isFull = () => Promise.reject(new Error("database or disk is full"));
  const openDatabase: typeof phone.openDatabase = async (name) => {
    const db = await phone.openDatabase(name);
    // Tables that are there already take no room.
    return { ...db, run: isFull, script: (sql) => (/^UPDATE/m.test(sql) ? isFull() : db.script(sql)) };
  };
  const after = await createGetDb({ ...phone, openDatabase })();
  expect(await after.first("SELECT value FROM kv WHERE key = 'day'")).toEqual({ value: "trips" });
});

test("tables of earlier releases are brought up to date with what they hold", async () => {
  const phone = createSimulatedPhone().restart();
  const old = await phone.openDatabase(DB_NAME);
  const recordedAt = new Date(phone.clock.now()).toISOString();
  await old.script(`
    CREATE TABLE driver_position_queue (client_id TEXT PRIMARY KEY, subject TEXT NOT NULL, trip_id TEXT NOT NULL,
      recorded_at INTEGER NOT NULL, lat REAL NOT NULL, lng REAL NOT NULL, accuracy REAL);
    INSERT INTO driver_position_queue VALUES ('p', 'driver', 't', 1, 24, 46, NULL);
    CREATE TABLE driver_crashes (id TEXT PRIMARY KEY, subject TEXT NOT NULL, trip TEXT NOT NULL,
      payload TEXT NOT NULL, deadline INTEGER NOT NULL, answer TEXT, ack INTEGER DEFAULT 0, late INTEGER DEFAULT 0,
      dismissed INTEGER DEFAULT 0, attempts INTEGER DEFAULT 0, retry INTEGER DEFAULT 0);
    INSERT INTO driver_crashes (id, subject, trip, payload, deadline, late) VALUES
      ('new', 'driver', 't', '{"recordedAt":"${recordedAt}"}', 1, 1),
      ('answered', 'driver', 't', '{"recordedAt":"${recordedAt}"}', 1, 1);
    CREATE TABLE driver_safety_responses (crash TEXT NOT NULL, revision INTEGER NOT NULL, answer TEXT NOT NULL,
      answered_at TEXT NOT NULL, sent INTEGER NOT NULL DEFAULT 0, PRIMARY KEY (crash, revision));
    INSERT INTO driver_safety_responses VALUES ('answered', 1, 'help', '', 0);
    CREATE TABLE kv (key TEXT PRIMARY KEY, value TEXT);
    INSERT INTO kv VALUES ('app:tables', 'as an earlier release had them');
  `);
  await old.close();

  const db = await createGetDb(phone)();
  expect(await db.all("SELECT office_wall FROM driver_position_queue")).toEqual([{ office_wall: 0 }]);
  expect(await db.all("SELECT id, late, last_result, unreadable_since FROM driver_crashes")).toMatchObject([
    { id: "new", late: 0, last_result: null, unreadable_since: null },
    { id: "answered", late: 0 },
  ]);
  expect(await db.all("SELECT crash, answer FROM driver_safety_responses ORDER BY answer")).toEqual([
    { crash: "answered", answer: "help" },
    { crash: "new", answer: "ok" },
  ]);
});

test("the first page waits for two messages to the database, not for each statement", async () => {
  const simulated = createSimulatedPhone();
  await createGetDb(simulated.restart())();
  const phone = simulated.restart();
  const calls: string[] = [];
  const openDatabase: typeof phone.openDatabase = async (name) => {
    const db = await phone.openDatabase(name);
    const counted = Object.entries(db).map(([call, send]) => [
      call,
      (...parameters: never[]) => {
        calls.push(call);
        return (send as (...given: never[]) => unknown)(...parameters);
      },
    ]);
    return Object.fromEntries(counted) as typeof db;
  };
  await createGetDb({ ...phone, openDatabase })();
  expect(calls).toEqual(["script", "first"]);
});
