import { pause } from "../async/clock";
import { createSimulatedPhone } from "./simulated/phone";

async function openTable() {
  const phone = createSimulatedPhone();
  const open = async () => {
    const database = await phone.restart().openDatabase("test.db");
    await database.script("CREATE TABLE IF NOT EXISTS deeds(name TEXT)");
    const names = async () =>
      (await database.all<{ name: string }>("SELECT name FROM deeds")).map((row) => row.name);
    return { database, names };
  };
  return { phone, open, ...(await open()) };
}
const insert = "INSERT INTO deeds(name) VALUES(?)";

test("another caller's statement waits for the end of a transaction and survives its rollback", async () => {
  const { database, names } = await openTable();
  let delivery: Promise<unknown> | undefined;
  const failed = database.exclusive(async (tx) => {
    await tx.run(insert, ["position"]);
    delivery = database.run(insert, ["delivery"]);
    await tx.run(insert, ["position"]);
    throw new Error("bad fix");
  });
  await expect(failed).rejects.toThrow("bad fix");
  await delivery;
  expect(await names()).toEqual(["delivery"]);
});

test("transactions of two callers run one after the other", async () => {
  const { database, names } = await openTable();
  await Promise.all(
    ["a", "b"].map((name) =>
      database.exclusive(async (tx) => {
        await tx.run(insert, [`${name}1`]);
        await tx.run(insert, [`${name}2`]);
      }),
    ),
  );
  expect(await names()).toEqual(["a1", "a2", "b1", "b2"]);
});

test("a statement that its own transaction waits for is named and fails; other callers only wait", async () => {
  const { phone, database, names } = await openTable();
  const transaction = database.exclusive(async (tx) => {
    await tx.run(insert, ["inside"]);
    await database.run("DELETE FROM deeds");
  });
  const outcome = expect(transaction).rejects.toThrow("outside of it: DELETE FROM deeds");
  await phone.clock.settle();
  const other = database.run(insert, ["other"]);
  phone.setActive(false);
  await phone.clock.advance(60_000);
  expect(
    await Promise.race([transaction.catch(() => "failed"), phone.clock.settle().then(() => "waits")]),
  ).toBe("waits");
  phone.setActive(true);
  await phone.clock.advance(11_000);
  await outcome;
  await other;
  expect(await names()).toEqual(["other"]);
});

test("a long transaction that is at work is no deadlock", async () => {
  const { phone, database, names } = await openTable();
  const transaction = database.exclusive(async (tx) => {
    for (let step = 0; step < 5; step += 1) {
      await tx.run(insert, [String(step)]);
      await pause(phone.clock, 9_000);
    }
  });
  const waiting = database.run(insert, ["last"]);
  await phone.clock.advance(60_000);
  await Promise.all([transaction, waiting]);
  expect(await names()).toEqual(["0", "1", "2", "3", "4", "last"]);
});

test("a killed process loses its open transaction and nothing else; a full disk fails the write alone", async () => {
  const { phone, database, open } = await openTable();
  await database.run(insert, ["kept"]);
  void database.exclusive(async (tx) => {
    await tx.run(insert, ["half"]);
    await new Promise(() => undefined);
  });
  await phone.clock.settle();
  const next = await open();
  expect(await next.names()).toEqual(["kept"]);
  phone.setDiskFull(true);
  await expect(next.database.run(insert, ["no room"])).rejects.toThrow("full");
  phone.setDiskFull(false);
  await next.database.run(insert, ["room"]);
  expect(await next.names()).toEqual(["kept", "room"]);
});
