import { readFileSync, readdirSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { type Database } from "../device/database";
import { createSimulatedPhone } from "../device/simulated/phone";
import { DAMAGE_KEY, forgetDamage, INSTALLED_KEY, setAside } from "../services/sql/damaged-file";
import { createSqliteKv } from "../services/sql/key-value";
import { createSqliteOutbox, DRIVER_OUTBOX_TABLE, type SyncOp } from "../services/sql/outbox";
import { createGetDb, DB_NAME } from "./database";

const PAGE = 4096;
const STEPS = Array.from({ length: 60 }, (_, number) => `step ${number}`);

const step = (id: string, createdAt: number): SyncOp => ({
  id,
  createdAt,
  kind: "driver.event",
  payload: `${id}: ${"saved on this phone ".repeat(40)}`,
  attempts: 0,
  lastError: null,
  status: "pending",
  nextAttemptAt: 0,
});

const keepPosition = (db: Database) =>
  db.run(
    "INSERT OR IGNORE INTO driver_duty_queue (subject, duty, started, client, kind, payload) VALUES ('', '', 0, '', '', 'a position')",
  );

/** A phone with sixty unsent steps, and a hand that damages the pages of its database which hold a text. */
async function createField() {
  const simulated = createSimulatedPhone();
  const start = async () => {
    const phone = simulated.restart();
    const db = await createGetDb(phone)();
    const steps = async () =>
      (await createSqliteOutbox(db, DRIVER_OUTBOX_TABLE).listPending()).map(({ id }) => id);
    return { phone, db, kv: createSqliteKv(db), steps };
  };
  const { db, kv } = await start();
  await kv.set(INSTALLED_KEY, "long ago");
  await createSqliteOutbox(db, DRIVER_OUTBOX_TABLE).enqueue(...STEPS.map(step));
  await keepPosition(db);
  await db.script("PRAGMA wal_checkpoint(TRUNCATE)");

  const path = join(simulated.folder, DB_NAME);
  const change = (texts: string[], fill: (page: Buffer, file: Buffer) => unknown) => {
    const bytes = readFileSync(path);
    for (let start = 0; start < bytes.length; start += PAGE) {
      const page = bytes.subarray(start, start + PAGE);
      if (texts.some((text) => page.includes(text))) fill(page, bytes);
    }
    writeFileSync(path, bytes);
  };
  const damage = (...texts: string[]) => change(texts, (page) => page.fill(0xa5));
  /** Writes a page to the place of another, as a phone may have done. */
  const misplace = (text: string, place: string) =>
    change([place], (page, file) => {
      const start = Math.floor(file.indexOf(text) / PAGE) * PAGE;
      file.copy(page, 0, start, start + PAGE);
    });
  /** Damages one letter of a step's status. */
  const misspell = (text: string) =>
    change([text], (page) => page.write("q", page.indexOf("pending", page.indexOf(text))));
  const aside = () => readdirSync(simulated.folder).filter((name) => name.startsWith("damaged"));
  return { simulated, start, damage, misplace, misspell, aside };
}

/** A text on the page that defines some tables, but not those that matter here. */
const DEFINITIONS = "CREATE TABLE driver_crashes";

test.each([
  { damaged: ["a position"], left: 60 },
  { damaged: ["SQLite format 3"], left: 0 },
  { damaged: [DEFINITIONS], left: 60 },
  { damaged: ["step 20:"], left: 56 },
  { damaged: [DEFINITIONS, "step 5:", "step 30:", "step 59:"], left: 48 },
])("without the pages for $damaged a phone has $left of 60 steps, and goes on", async ({ damaged, left }) => {
  const { start, damage, aside } = await createField();
  damage(...damaged);
  for (const _start of ["first", "second"]) {
    const { db, kv, steps } = await start();
    expect(await steps()).toHaveLength(left);
    await keepPosition(db);
    expect(aside()).not.toEqual([]);
    expect(await kv.get(INSTALLED_KEY)).not.toBeNull();
    expect(await kv.get(DAMAGE_KEY)).toBe("new");
  }
  const { db, phone } = await start();
  await forgetDamage(async () => db, phone.files);
  expect(aside()).toEqual([]);
});

test("a step with a damaged letter in its status still leaves, and holds up no other", async () => {
  const { start, misspell } = await createField();
  misspell("step 20:");
  const { db, steps } = await start();
  expect(await steps()).toHaveLength(60);
  await createSqliteOutbox(db, DRIVER_OUTBOX_TABLE).markDone("step 20");
  expect(await steps()).toHaveLength(59);
});

test("a page in the place of another doesn't keep the app from starting", async () => {
  const { simulated, damage, misplace } = await createField();
  misplace("step 0:", "step 16:");
  damage("step 20:");
  const phone = simulated.restart();
  let left = 1_000;
  const openDatabase: typeof phone.openDatabase = async (name) => {
    const db = await phone.openDatabase(name);
    const all: typeof db.all = (...query) => {
      if ((left -= 1) < 0) throw new Error("It would go on until the disk is full");
      return db.all(...query);
    };
    return { ...db, all };
  };
  const db = await createGetDb({ ...phone, openDatabase })();
  expect(await createSqliteOutbox(db, DRIVER_OUTBOX_TABLE).listPending()).toHaveLength(52);
});

test("a new file that is damaged itself before it has everything costs no step", async () => {
  const { simulated, start } = await createField();
  await setAside(simulated.restart().files, DB_NAME);
  writeFileSync(join(simulated.folder, DB_NAME), "x".repeat(PAGE));
  expect(await (await start()).steps()).toHaveLength(STEPS.length);
});

test("steps for which the disk has no room while a damaged file is replaced are there at the next start", async () => {
  const { simulated, start, damage } = await createField();
  damage(DEFINITIONS);
  const phone = simulated.restart();
  const openDatabase: typeof phone.openDatabase = async (name) => {
    const db = await phone.openDatabase(name);
    const run: typeof db.run = async (sql, ...values) => {
      if (sql.startsWith(`INSERT OR IGNORE INTO main.${DRIVER_OUTBOX_TABLE} `)) {
        throw new Error("database or disk is full");
      }
      return db.run(sql, ...values);
    };
    return { ...db, run };
  };
  await expect(createGetDb({ ...phone, openDatabase })()).rejects.toThrow("full");
  expect(await (await start()).steps()).toHaveLength(STEPS.length);
});

test("an app that ends while it replaces its file goes on at the next start", async () => {
  let calls = 0;
  for (let last = 1; calls === last - 1; last += 1) {
    const { simulated, start, damage } = await createField();
    damage(DEFINITIONS);
    calls = 0;
    const phone = simulated.restart();
    const mortal = <Port extends object>(port: Port): Port =>
      Object.fromEntries(
        Object.entries(port).map(([name, call]) => [
          name,
          (...parameters: unknown[]) => {
            if (calls === last) simulated.restart();
            else calls += 1;
            return (call as (...given: unknown[]) => unknown)(...parameters);
          },
        ]),
      ) as Port;
    const opening = createGetDb({
      ...phone,
      files: mortal(phone.files),
      openDatabase: async (name) => mortal(await phone.openDatabase(name)),
    })();
    await Promise.race([opening, simulated.clock.advance(1)]);
    expect(await (await start()).steps()).toHaveLength(STEPS.length);
  }
  expect(calls).toBeGreaterThan(50);
});
