import { trip } from "@tarvo/domain/delivery/testing/trip";
import { type DriverTrips } from "@tarvo/domain/delivery/trips";
import { createSimulatedPhone } from "../../device/simulated/phone";
import { createSqliteKv, KV_TABLE_SQL } from "../sql/key-value";
import {
  clearOtherTrips,
  clearOwnTrips,
  clearTripsCache,
  pruneTripsCache,
  readTrips,
  TRIP_CACHE_MAX_AGE_MS,
  tripsKey,
  writeTrips,
} from "./trips-cache";

const NOW = Date.parse("2026-03-01T09:00:00Z");
const DAY = "2026-03-01";
const answer: DriverTrips = { date: DAY, trips: [trip()], dispatchPhone: null };

async function createCache() {
  const db = await createSimulatedPhone().restart().openDatabase("cache.db");
  await db.script(KV_TABLE_SQL);
  const kv = createSqliteKv(db);
  const keys = async () => (await db.all<{ key: string }>("SELECT key FROM kv")).map(({ key }) => key);
  return {
    db,
    kv,
    keys,
    save: (subject: string, savedAt = NOW) => writeTrips(kv, subject, DAY, answer, savedAt),
  };
}

test("a day is kept for three days and pruned with everything that can't be read", async () => {
  const { db, kv, keys, save } = await createCache();
  await save("kept", NOW - TRIP_CACHE_MAX_AGE_MS);
  await save("old", NOW - TRIP_CACHE_MAX_AGE_MS - 1);
  await kv.set(tripsKey("broken", DAY), "{");
  const crowded = { ...answer, trips: Array.from({ length: 11 }, () => trip()) };
  await writeTrips(kv, "crowded", DAY, crowded, NOW);
  await kv.set("driver:old:draft:1", "{");

  expect(await readTrips(kv, "kept", DAY, NOW)).toMatchObject({ data: answer });
  expect(await readTrips(kv, "old", DAY, NOW)).toBeNull();
  expect(await pruneTripsCache(db, NOW)).toBe(3);
  expect(await keys()).toEqual([tripsKey("kept", DAY), "driver:old:draft:1"]);
});

test("a saved day is read whose truck is of a class that this build doesn't know", async () => {
  const { kv, save } = await createCache();
  await save("driver");
  const key = tripsKey("driver", DAY);
  await kv.set(key, ((await kv.get(key)) ?? "").replace("truck_6m", "truck_9m"));
  expect(await readTrips(kv, "driver", DAY, NOW)).toMatchObject({
    data: { trips: [{ vehicleClass: null }] },
  });
});

test("a day that was loaded again while the cache is pruned stays", async () => {
  const { db, kv, save } = await createCache();
  await save("driver", 0);
  const slow = {
    ...db,
    run: async (...statement: Parameters<typeof db.run>) => {
      await save("driver");
      return db.run(...statement);
    },
  };
  expect(await pruneTripsCache(slow, NOW)).toBe(0);
  expect(await readTrips(kv, "driver", DAY, NOW)).not.toBeNull();
});

test("clearing knows a driver's own days from those of a driver with a similar name", async () => {
  const { db, kv, keys, save } = await createCache();
  const fill = () => Promise.all([save("a_1"), save("ab1"), save("a%"), kv.set("driver:a_1:draft:1", "")]);
  await fill();
  await clearOwnTrips(db, "a_1");
  expect((await keys()).sort()).toEqual([tripsKey("a%", DAY), "driver:a_1:draft:1", tripsKey("ab1", DAY)]);
  await fill();
  await clearOtherTrips(db, "a%");
  expect((await keys()).sort()).toEqual([tripsKey("a%", DAY), "driver:a_1:draft:1"]);
  await clearTripsCache(db);
  expect(await keys()).toEqual(["driver:a_1:draft:1"]);
});
