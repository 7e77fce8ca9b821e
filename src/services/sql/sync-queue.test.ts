import { createSimulatedPhone } from "../../device/simulated/phone";
import { createSqliteKv, KV_TABLE_SQL } from "./key-value";
import { createMemoryOutbox, createSqliteOutbox, outboxTableSql, type SyncOp } from "./outbox";
import { createSyncQueue, LAST_SYNC_KEY, type SyncQueueOptions, SyncSendError } from "./sync-queue";

/** A queue over a real database file. Each operation is known by its kind; `answers` says how sending it ends. */
async function createField() {
  const phone = createSimulatedPhone();
  const sent: string[] = [];
  const answers = new Map<string, () => unknown>();
  const start = async (options: Partial<SyncQueueOptions> = {}) => {
    const { clock, openDatabase, network, random } = phone.restart();
    const database = await openDatabase("queue.db");
    await database.script(outboxTableSql("outbox") + KV_TABLE_SQL);
    const store = createSqliteOutbox(database);
    const kv = createSqliteKv(database);
    const queue = createSyncQueue({
      store,
      kv,
      now: clock.now,
      isOnline: network.isOnline,
      newId: random.uuid,
      send: async (op) => {
        sent.push(op.kind);
        await answers.get(op.kind)?.();
      },
      ...options,
    });
    const add = (...kinds: string[]) => queue.enqueueAll(kinds.map((kind) => ({ kind, payload: null })));
    const waiting = async () => (await store.listPending()).map((op) => op.kind);
    return { queue, store, kv, add, waiting };
  };
  const fail = (kind: string, error: unknown) =>
    answers.set(kind, () => {
      throw error;
    });
  return { phone, sent, answers, fail, start };
}

const firstLetter = ({ kind }: SyncOp) => kind.charAt(0);

test("operations leave in the order they were queued, also when the clock goes back and the app restarts", async () => {
  const { phone, sent, start } = await createField();
  const before = await start();
  await Promise.all([before.add("a", "b"), before.add("c")]);
  phone.clock.setBy(-3_600_000);
  await before.add("d");
  const { add, queue } = await start();
  await Promise.all([add("e"), add("f")]);
  expect(await queue.flush()).toEqual({ sent: 6, failed: 0, remaining: 0 });
  expect(sent.join("")).toBe("abcdef");
  expect((await queue.status()).lastSyncAt).toBe(new Date(phone.clock.now()).toISOString());
});

test("several operations are stored together or not at all, and queueing works again afterwards", async () => {
  const { phone, start } = await createField();
  const ids = ["1", "2", "2", "3", "4"];
  const { add, waiting } = await start({ newId: () => ids.shift() ?? "?" });
  await expect(add("arrived", "photo", "delivered")).rejects.toThrow();
  expect(await waiting()).toEqual([]);
  phone.setDiskFull(true);
  await expect(add("arrived")).rejects.toThrow("full");
  phone.setDiskFull(false);
  await add("arrived");
  expect(await waiting()).toEqual(["arrived"]);
});

test("a store that could not be read once does not keep later operations out", async () => {
  const { start } = await createField();
  const store = createMemoryOutbox();
  const listPending = jest.fn(store.listPending).mockRejectedValueOnce(new Error("busy"));
  const { add } = await start({ store: { ...store, listPending } });
  await expect(add("arrived")).rejects.toThrow("busy");
  await add("arrived");
  expect(await store.listPending()).toHaveLength(1);
});

describe("a failure decides what becomes of the operation and of the pass", () => {
  const minutes = (count: number) => count * 60_000;
  test.each([
    {
      name: "a plain error backs off and lets others go",
      error: new Error("no"),
      result: { sent: 2, failed: 1, remaining: 1 },
      op: { status: "pending", attempts: 1, lastError: "no", wait: 2_000 },
    },
    {
      name: "the server's delay comes first, up to the longest delay",
      error: new SyncSendError("retry", "busy", { retryAfterMs: minutes(60), stopsPass: true }),
      result: { sent: 1, failed: 1, remaining: 2 },
      op: { status: "pending", attempts: 1, lastError: "busy", wait: minutes(10) },
    },
    {
      name: "a server's delay of 0 makes it due at once",
      error: new SyncSendError("retry", "now", { retryAfterMs: 0 }),
      result: { sent: 2, failed: 1, remaining: 1 },
      op: { status: "pending", attempts: 1, lastError: "now", wait: 0 },
    },
    {
      name: "a hold ends the pass and counts no attempt",
      error: new SyncSendError("hold", "sign in"),
      result: { sent: 1, failed: 0, remaining: 2, held: true },
      op: { status: "pending", attempts: 0, lastError: null, wait: null },
    },
    {
      name: "a refusal parks it and the pass goes on",
      error: new SyncSendError("rejected", "too late"),
      result: { sent: 2, failed: 0, remaining: 0, rejected: 1 },
      op: { status: "rejected", attempts: 1, lastError: "too late", wait: null },
    },
  ])("$name", async ({ error, result, op }) => {
    const { phone, fail, start } = await createField();
    const { queue, store, kv, add } = await start({ defer: () => false });
    await add("a", "b", "c");
    fail("b", error);
    expect(await queue.flush()).toEqual(result);
    const [stored] = (await Promise.all([store.listPending(), store.listRejected()])).flat();
    const { wait, ...fields } = op;
    const nextAttemptAt = wait === null ? 0 : phone.clock.now() + wait;
    expect(stored).toMatchObject({ kind: "b", nextAttemptAt, ...fields });
    expect(await kv.get(LAST_SYNC_KEY)).not.toBeNull();
  });
});

test("back-off doubles, force and a clock set back overrule it, and the last attempt leaves the queue", async () => {
  const { phone, sent, fail, start } = await createField();
  const { queue, store, add } = await start({ maxAttempts: 4 });
  await add("a");
  fail("a", "gone");
  await queue.flush();
  expect((await queue.status()).lastSyncAt).toBeNull();
  await phone.clock.advance(1_999);
  expect(await queue.flush()).toMatchObject({ failed: 0, remaining: 1 });
  await phone.clock.advance(1);
  await queue.flush();
  expect(await store.listPending()).toMatchObject([
    { lastError: "gone", nextAttemptAt: phone.clock.now() + 4_000 },
  ]);
  await queue.flush({ force: true });
  phone.clock.setBy(-3_600_000);
  expect(await queue.flush()).toEqual({ sent: 0, failed: 1, remaining: 0 });
  expect(sent).toHaveLength(4);
});

test("offline nothing is touched, and an empty store does not even ask", async () => {
  const { sent, start } = await createField();
  let asked = 0;
  const { queue, store, add } = await start({ isOnline: async () => (asked += 1) < 0 });
  expect(await queue.flush()).toEqual({ sent: 0, failed: 0, remaining: 0 });
  expect(asked).toBe(0);
  await add("a", "b", "c");
  expect(await queue.flush({ force: true })).toEqual({ sent: 0, failed: 0, remaining: 3 });
  expect(sent).toEqual([]);
  expect(await store.listPending()).toMatchObject([{ attempts: 0 }, { attempts: 0 }, { attempts: 0 }]);
});

test("within a lane nothing overtakes what is held or has failed; refused and deferred ones are passed", async () => {
  const { phone, sent, fail, start } = await createField();
  const until = phone.clock.now() + 5_000;
  const { queue, add } = await start({
    lane: (op) => (firstLetter(op) === "x" ? null : firstLetter(op)),
    notBefore: (op) => (op.kind.endsWith("held") ? until : 0),
    defer: (op, rejected) => op.kind === "c-end" && rejected.some((other) => firstLetter(other) === "c"),
  });
  fail("b1", new Error("no"));
  fail("c1", new SyncSendError("rejected", "no"));
  await add("a1", "a-held", "a2", "b1", "b2", "c1", "c-end", "c2", "x-held", "x1");
  await queue.flush({ force: true });
  expect(sent).toEqual(["a1", "b1", "c1", "c2", "x1"]);
});

test("a refused operation that is tried again keeps its place before the one that waits for it", async () => {
  const { phone, sent, fail, answers, start } = await createField();
  const defer: SyncQueueOptions["defer"] = (op, rejected) => op.kind === "end" && rejected.length > 0;
  const before = await start({ defer });
  fail("step", new SyncSendError("rejected", "no"));
  const [step] = await before.add("step");
  await before.queue.flush();
  answers.delete("step");

  phone.clock.setBy(-3_600_000);
  const { queue, store, add } = await start({
    defer,
    isOnline: async () => {
      await store.requeue(step!.id);
      return true;
    },
  });
  await add("end");
  for (let pass = 0; pass < 3; pass += 1) await queue.flush();
  expect(sent).toEqual(["step", "step", "end"]);
});

test("a hold that runs out during the pass still keeps its operation until the next one", async () => {
  const { phone, sent, answers, start } = await createField();
  const until = phone.clock.now() + 1_000;
  const { queue, add } = await start({
    notBefore: ({ kind }) => (kind !== "slow" && until > phone.clock.now() ? until : 0),
  });
  await add("event", "slow", "photo");
  answers.set("slow", () => phone.clock.advance(2_000));
  await queue.flush();
  expect(sent).toEqual(["slow"]);
  await queue.flush();
  expect(sent).toEqual(["slow", "event", "photo"]);
});

test("what was never handed over can be withdrawn, also from the pass under way", async () => {
  const { sent, answers, start } = await createField();
  const { queue, add } = await start();
  const [first, second, third] = (await add("a", "b", "c")).map((op) => op.id) as [string, string, string];
  const withdrawn: boolean[] = [];
  answers.set("a", () => withdrawn.push(queue.withdraw([second, first]), queue.withdraw([third])));
  await queue.flush();
  expect(withdrawn).toEqual([false, true]);
  expect(sent).toEqual(["a", "b"]);
  queue.restore([third]);
  await queue.flush();
  expect(sent).toEqual(["a", "b", "c"]);
});

test("passes never overlap: a plain call joins, a forced one follows even a failed pass", async () => {
  const { sent, answers, start } = await createField();
  let broken = true;
  const { queue, add } = await start({
    lane: () => {
      if (broken) throw new Error("broken hook");
      return null;
    },
  });
  await add("a");
  const first = queue.flush();
  expect(queue.flush()).toBe(first);
  const forced = queue.flush({ force: true });
  expect(queue.flush()).toBe(forced);
  await expect(first).rejects.toThrow("broken hook");
  broken = false;
  answers.set("a", () => add("b"));
  expect(await forced).toEqual({ sent: 1, failed: 0, remaining: 1 });
  expect(await queue.flush()).toEqual({ sent: 1, failed: 0, remaining: 0 });
  expect(sent).toEqual(["a", "b"]);
});
