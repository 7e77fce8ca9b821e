import { TRIP_POSITION_RETENTION_MS } from "@tarvo/domain/delivery/vocabulary";
import { type TrackingGrant } from "./grant";
import { openTrackingDatabase } from "./testing/database";
import {
  deleteAccepted,
  dropTripPositions,
  nextTripBatch,
  postponeTrip,
  pruneTripPositions,
  queueTripPosition,
} from "./trip-position-queue";

async function createField() {
  const { clock, db } = await openTrackingDatabase();
  const now = clock.now();
  /** Queues positions that are `ages` seconds old, and names them after their trip and age. */
  const queue = async (tripId: string, ...ages: number[]) => {
    for (const age of ages) {
      const fix = { recordedAt: now - age * 1000, lat: 24.7, lng: 46.7, accuracyMeters: null };
      const grant = { subject: "driver", tripId, officeWallVersion: 1 } as TrackingGrant;
      await queueTripPosition(db, grant, tripId + age, fix);
    }
  };
  const next = async (at = now) => {
    const found = await nextTripBatch(db, "driver", at);
    return found && found.batch.positions.map(({ clientId }) => clientId);
  };
  return { db, now, queue, next };
}

test("the trip with the oldest position goes first, unless that one waits", async () => {
  const { db, now, queue, next } = await createField();
  await queue("a", 10, 30);
  await queue("b", 20);
  expect(await next()).toEqual(["a30", "a10"]);
  await postponeTrip(db, "driver", "a", { attempts: 1, retryAt: now + 15_000 });
  expect(await next()).toEqual(["b20"]);
  expect(await nextTripBatch(db, "driver", now + 15_000)).toMatchObject({
    attempts: 1,
    batch: { tripId: "a", positions: [{ officeWall: true, accuracyMeters: null }, {}] },
  });
  // As if the clock had been set back by an hour.
  expect(await next(now - 3_600_000)).toEqual(["a30", "a10"]);
  await deleteAccepted(db, "driver", ["a30", "b20"]);
  expect(await next(now + 15_000)).toEqual(["a10"]);
  await queue("b", 5);
  await dropTripPositions(db, "driver", "a");
  expect(await next(now + 15_000)).toEqual(["b5"]);
});

test("a batch holds fifty positions, and none older than thirty days", async () => {
  const { db, now, queue, next } = await createField();
  await queue("a", ...Array.from({ length: 60 }, (_, age) => age));
  expect(await next()).toHaveLength(50);
  await pruneTripPositions(db, now - 1000 + TRIP_POSITION_RETENTION_MS);
  expect(await next()).toEqual(["a0"]);
});
