import { fallBackTo, ignore } from "../../async/ignore";
import { type Database } from "../../device/database";
import { isDiskFull } from "../../device/disk-full";
import { type Files } from "../../device/files";
import { createSqliteKv } from "./key-value";

/** Where `expo-sqlite` keeps its files, among the app's documents. */
const FOLDER = "SQLite";
const TO_READ = "damaged.db";
const READ = "damaged-read.db";
/**
 * The endings of a database's files. The journal is moved first, since SQLite would delete one that it finds beside a
 * new file.
 */
const PARTS = ["-wal", ""];

/** The entry that tells of a damage until the sign-out: "new", then "told" once the driver knows. */
export const DAMAGE_KEY = "app:damage";
/**
 * The entry that tells that this installation has run before; without it, a sign-in passes for that of an earlier
 * installation.
 */
export const INSTALLED_KEY = "app:installed";

/** Whether an error means that the file is damaged, not that the disk is full or the file busy. */
export function isDamage(error: unknown): boolean {
  return /malformed|not a database/.test(String(error));
}

/**
 * An expression for the first damage in any table or its indexes, or null. All tables are checked, since one unreadable
 * page would fail whatever its table is to keep, at this start and at all others.
 */
export const DAMAGE_SQL = `(
  SELECT integrity_check FROM sqlite_master AS tables, pragma_integrity_check(tables.name)
  WHERE tables.type = 'table' AND integrity_check <> 'ok')`;

/** Moves a damaged file aside for a new one. It is kept until the sign-out, since it may hold unsent work. */
export async function setAside(files: Files, name: string): Promise<void> {
  // While an earlier damaged file waits to be read, the file after it holds only copies from there, so it can go.
  await ((await hasRemains(files)) ? remove(files, name) : rename(files, name, TO_READ));
}

/** Whether a damaged file waits to be read. */
export async function hasRemains(files: Files): Promise<boolean> {
  return (await databaseFiles(files)).has(TO_READ);
}

/**
 * Copies what can still be read of a damaged file into the new one. If the app ends meanwhile, the next start begins
 * anew.
 */
export async function takeOver(db: Database, files: Files): Promise<void> {
  await copyTables(db);
  const kv = createSqliteKv(db);
  await kv.set(INSTALLED_KEY, "before the damage");
  await kv.set(DAMAGE_KEY, "new");
  await rename(files, TO_READ, READ);
}

export async function forgetDamage(getDb: () => Promise<Database>, files: Files): Promise<void> {
  await forgetRemains(getDb, files);
  await (await getDb()).run("DELETE FROM kv WHERE key = ?", [DAMAGE_KEY]);
}

/** Deletes the damaged file, but not the entry that tells of the damage. */
export async function forgetRemains(getDb: () => Promise<Database>, files: Files): Promise<void> {
  // The database is opened first, since that copies what can still be read of the damaged file.
  await getDb();
  for (const [name, uri] of await databaseFiles(files)) {
    if (name.startsWith(TO_READ) || name.startsWith(READ)) await files.remove(uri);
  }
}

async function databaseFiles(files: Files): Promise<Map<string, string>> {
  return new Map((await files.list(FOLDER)).map(({ name, uri }) => [name, uri]));
}

async function rename(files: Files, from: string, to: string): Promise<void> {
  const found = await databaseFiles(files);
  // A journal alone at the target belongs to this file and stays, since the app has ended between the two moves.
  if (found.has(to)) await remove(files, to);
  for (const part of PARTS) {
    const uri = found.get(from + part);
    if (uri) await files.move(uri, await files.uri(FOLDER, to + part));
  }
}

async function remove(files: Files, name: string): Promise<void> {
  for (const part of PARTS) await files.remove(await files.uri(FOLDER, name + part));
}

async function copyTables(db: Database): Promise<void> {
  const main = await db.first<{ file: string }>("SELECT file FROM pragma_database_list WHERE name = 'main'");
  // With this setting SQLite overlooks tables whose definitions are lost.
  await db.run("PRAGMA writable_schema = ON");
  try {
    await db.run("ATTACH DATABASE ? AS damaged", [main!.file.replace(/[^/]*$/, TO_READ)]);
    const tables = await db.all<Table>(`
      SELECT tables.name, group_concat(columns.name) AS columns
      FROM main.sqlite_master AS tables, pragma_table_info(tables.name, 'main') AS columns
      WHERE tables.type = 'table' AND columns.name IN (SELECT name FROM pragma_table_info(tables.name, 'damaged'))
      GROUP BY tables.rowid ORDER BY tables.rowid`);
    for (const table of tables) await copyRows(db, table);
  } catch (error) {
    if (isDiskFull(error)) throw error;
    // Nothing of the damaged file can be read.
  } finally {
    await db.run("DETACH DATABASE damaged").catch(ignore);
    await db.run("PRAGMA writable_schema = RESET");
  }
}

interface Table {
  name: string;
  columns: string;
}

/**
 * Copies the rows up to a damage. Then it looks for a row behind the damage that can be read, copies from there
 * backwards to the damage, and goes on from that row.
 */
async function copyRows(db: Database, table: Table): Promise<void> {
  let row: number | null = 0;
  while (row !== null) {
    const damage = await copyFrom(db, table, row, [">", "ASC"]);
    row = damage === null ? null : await rowBeyond(db, table, damage);
    if (row !== null) await copyFrom(db, table, row + 1, ["<", "DESC"]);
  }
}

/** Copies the rows on one side of `start`. Returns the last row before a damage, or null if there is none. */
async function copyFrom(
  db: Database,
  { name, columns }: Table,
  start: number,
  [beyond, order]: [">", "ASC"] | ["<", "DESC"],
): Promise<number | null> {
  let edge = start;
  for (let step = 2 ** 30; step >= 1;) {
    const rows = `${rowsOf(name, `${beyond} ${edge}`)} ORDER BY rowid ${order} LIMIT ${step}`;
    try {
      const ids = await db.all<{ id: number }>(`SELECT rowid AS id ${rows}`);
      await db.run(`INSERT OR IGNORE INTO main.${name} (${columns}) SELECT ${columns} ${rows}`);
      if (ids.length < step) return null;
      edge = ids.at(-1)!.id;
    } catch (error) {
      if (isDiskFull(error)) throw error;
      step = Math.floor(step / 4);
    }
  }
  return edge;
}

async function rowBeyond(db: Database, { name }: Table, damage: number): Promise<number | null> {
  for (let gap = 1; gap < Number.MAX_SAFE_INTEGER; gap *= 2) {
    const next = `SELECT rowid AS id ${rowsOf(name, `> ${damage + gap}`)} ORDER BY rowid LIMIT 1`;
    const found = await db.all<{ id: number }>(next).catch(fallBackTo(null));
    if (found) return found[0]?.id ?? null;
  }
  return null;
}

/**
 * The damaged table's rows in a range. The condition is there twice, since the first only tells SQLite where to
 * begin, and the rows of a damaged table may be in any order.
 */
const rowsOf = (table: string, range: string) =>
  `FROM damaged.${table} WHERE rowid ${range} AND +rowid ${range}`;
