import { type Database } from "../../device/database";
import { type SimulatedPhone } from "../../device/simulated/phone";
import { type TokenSet } from "../../services/sign-in/secure";

/** Written out here, since phones keep their file when the app gives it another name. */
const DATABASE = "kelto.db";

/** All that an update of the app finds on a phone, as text that can be compared line by line. */
export interface StoredPhone {
  /** The time on the phone's clock. */
  at: string;
  /** The key store. Each token is replaced by its name. */
  keys: Record<string, string>;
  /** The photos by address. */
  photos: Record<string, string>;
  /** The lines of an SQL script. */
  database: string[];
}

/** Ends the app and reads what it leaves. The tokens are those of the last sign-in. */
export async function storePhone(phone: SimulatedPhone, tokens: TokenSet): Promise<StoredPhone> {
  const db = await phone.restart().openDatabase(DATABASE);
  const names = Object.entries(tokens).map(([name, token]) => [token, `<${name}>`]);
  const photos = [...phone.files.entries].map(([uri, { bytes }]) => [uri, new TextDecoder().decode(bytes)]);
  return {
    at: new Date(phone.clock.now()).toISOString(),
    keys: Object.fromEntries([...phone.secure].map(([key, value]) => [key, replaceAll(value, names)])),
    photos: Object.fromEntries(photos),
    database: (await scriptOf(db)).join("\n").split("\n"),
  };
}

/** Makes a new phone the stored one, and whoever has these tokens its user. */
export async function restorePhone(
  phone: SimulatedPhone,
  { at, keys, photos, database }: StoredPhone,
  tokens: TokenSet,
): Promise<void> {
  await phone.clock.advance(Date.parse(at) - phone.clock.now());
  const names = Object.entries(tokens).map(([name, token]) => [`<${name}>`, token]);
  phone.secure.clear();
  for (const [key, value] of Object.entries(keys)) phone.secure.set(key, replaceAll(value, names));
  for (const [uri, text] of Object.entries(photos)) {
    // The files count as old, since the app deletes only old ones that it doesn't need.
    phone.files.entries.set(uri, { bytes: new TextEncoder().encode(text), modifiedAt: 0 });
  }
  const db = await phone.restart().openDatabase(DATABASE);
  await db.script(["BEGIN;", ...database, "COMMIT;"].join("\n"));
  await db.close();
}

const replaceAll = (text: string, pairs: string[][]) =>
  pairs.reduce((changed, [from, to]) => changed.replaceAll(from!, to!), text);

/** The statements that make the database anew. Triggers come last, so that the rows don't set them off again. */
async function scriptOf(db: Database): Promise<string[]> {
  const parts = await db.all<{ type: string; name: string; sql: string }>(
    "SELECT type, name, sql || ';' AS sql FROM sqlite_master WHERE sql IS NOT NULL ORDER BY type <> 'table', rowid",
  );
  const statements = parts.map(async ({ type, name, sql }) => [
    sql,
    ...(type === "table" ? await rowsOf(db, name) : []),
  ]);
  return (await Promise.all(statements)).flat();
}

async function rowsOf(db: Database, table: string): Promise<string[]> {
  const columns = await db.all<{ value: string }>(
    "SELECT 'quote(' || name || ')' AS value FROM pragma_table_info(?)",
    [table],
  );
  const values = columns.map(({ value }) => value).join(", ");
  const rows = await db.all<{ sql: string }>(
    `SELECT 'INSERT INTO ${table} VALUES (' || concat_ws(', ', ${values}) || ');' AS sql FROM ${table} ORDER BY rowid`,
  );
  return rows.map(({ sql }) => sql);
}
