import { createSimulatedPhone } from "../../device/simulated/phone";
import { createSqliteKv, KV_TABLE_SQL } from "./key-value";
import { createMemoryOutbox, createSqliteOutbox, outboxTableSql, type SyncOp } from "./outbox";

async function openDatabase() {
  const database = await createSimulatedPhone().restart().openDatabase("test.db");
  await database.script(outboxTableSql("outbox") + KV_TABLE_SQL);
  return database;
}

const operation = (id: string, changes: Partial<SyncOp> = {}): SyncOp => ({
  id,
  kind: "visit.create",
  payload: { note: "اسمنت" },
  createdAt: 5,
  attempts: 0,
  lastError: null,
  status: "pending",
  nextAttemptAt: 0,
  ...changes,
});

test.each([
  ["in memory", async () => createMemoryOutbox()],
  ["in a table", async () => createSqliteOutbox(await openDatabase())],
])("an outbox %s orders by time and id, parks, requeues and removes", async (_place, open) => {
  const store = await open();
  await store.enqueue(operation("c", { createdAt: 9 }), operation("b"), operation("a"));
  expect(await store.listPending()).toEqual([
    operation("a"),
    operation("b"),
    operation("c", { createdAt: 9 }),
  ]);
  const failure = { attempts: 3, nextAttemptAt: 70, dead: true, rejected: false };
  await store.markFailed("a", "gone", failure);
  await store.markFailed("b", "no", { ...failure, rejected: true });
  await store.requeue("a");
  expect(await store.pendingCount()).toBe(1);
  expect(await store.listRejected()).toMatchObject([{ id: "b", attempts: 3, lastError: "no" }]);
  expect(await store.listKept()).toMatchObject([{ id: "b" }, { id: "c" }]);
  await store.requeue("b");
  expect((await store.listPending())[0]).toEqual(operation("b"));
  await store.removeMany([]);
  await store.removeMany(["b", "c"]);
  expect(await store.pendingCount()).toBe(0);
});

test("a stored payload that is no JSON comes back as its text, and a table's name is checked", async () => {
  const database = await openDatabase();
  await database.run("INSERT INTO outbox (id, kind, payload, created_at) VALUES ('a', 'old', '{half', 1)");
  expect(await createSqliteOutbox(database).listPending()).toMatchObject([{ payload: "{half" }]);
  expect(() => createSqliteOutbox(database, "Outbox")).toThrow('Invalid outbox table "Outbox"');
  expect(() => outboxTableSql("outbox; DROP TABLE kv")).toThrow("Invalid outbox table");
});

test("an operation with a damaged status still waits to be sent", async () => {
  const store = createSqliteOutbox(await openDatabase());
  await store.enqueue(operation("a", { status: "qending" as never }));
  expect(await store.listPending()).toEqual([operation("a")]);
  expect([await store.listKept(), await store.pendingCount()]).toEqual([[operation("a")], 1]);
});

test("a changed value keeps its place among the rows", async () => {
  const database = await openDatabase();
  const kv = createSqliteKv(database);
  for (const key of ["a", "b", "a"]) await kv.set(key, `${key}!`);
  expect(await kv.get("a")).toBe("a!");
  expect(await kv.get("c")).toBeNull();
  expect(await database.all("SELECT key FROM kv ORDER BY rowid")).toEqual([{ key: "a" }, { key: "b" }]);
});
