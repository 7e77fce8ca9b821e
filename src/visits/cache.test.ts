/*
 * Checks when a saved copy still counts, and which keys a sign-out deletes. The deletions run as
 * SQL on a simulated phone's database, since the key patterns do the work there.
 */
import { createSimulatedPhone } from "../device/simulated/phone";
import { createSqliteKv, KV_TABLE_SQL } from "../services/sql/key-value";
import { clearSalesmanCache, readCache } from "./cache";

const WEEK_MS = 7 * 24 * 3_600_000;

test.each([
  ["exactly a week old", JSON.stringify({ savedAt: 0, data: [1] }), [1]],
  ["older", JSON.stringify({ savedAt: -1, data: [1] }), null],
  ["without a time", JSON.stringify({ savedAt: "0", data: [1] }), null],
  ["cut off", '{"savedAt":0,"da', null],
  ["missing", null, null],
])("a saved copy %s", (_case, raw, data) => {
  // With a week as the present time the limit is 0: a copy saved at 0 still counts, one saved at
  // -1 doesn't.
  expect(readCache(raw, WEEK_MS)).toEqual(data);
});

test("a sign-out removes what is known of customers, but not the visit of somebody who only signs in again", async () => {
  const db = await createSimulatedPhone().restart().openDatabase("cache.db");
  await db.script(KV_TABLE_SQL);
  const kv = createSqliteKv(db);
  const keys = ["a:plan", "a:draft", "a:customer:7", "b:draft", "a:sync.lastSyncAt"].map(
    (key) => `salesman:${key}`,
  );
  const fill = () => Promise.all([...keys, "driver:a:draft"].map((key) => kv.set(key, "x")));
  const left = async () =>
    (await db.all<{ key: string }>("SELECT key FROM kv ORDER BY key")).map(({ key }) => key);

  await fill();
  await clearSalesmanCache(db, "a");
  expect(await left()).toEqual(["driver:a:draft", "salesman:a:draft", "salesman:a:sync.lastSyncAt"]);
  await fill();
  // Without a subject the condition becomes `key IS NOT NULL`, which spares no draft under the
  // salesman prefix. The driver's draft doesn't match that prefix.
  await clearSalesmanCache(db);
  expect(await left()).toEqual(["driver:a:draft", "salesman:a:sync.lastSyncAt"]);
});
