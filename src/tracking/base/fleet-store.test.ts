import { type DriverDutyAck, type DriverDutyBatch, type DutyPosition } from "@tarvo/domain/delivery/duty";
import { id } from "@tarvo/domain/delivery/testing/trip";
import { saveDuty } from "./duty-record";
import {
  diagnosticFleetCounts,
  fleetAckResult,
  readFleetDay,
  readFleetDelivery,
  saveFleetDay,
  saveFleetDelivery,
} from "./fleet-store";
import { openTrackingDatabase } from "./testing/database";

const DAY = 86_400_000;
const DUTY = id(50);

const batch = (positions: number[], end = false): DriverDutyBatch => ({
  dutyId: DUTY,
  startedAt: "2026-03-02T05:00:00.000Z",
  transitions: end
    ? [{ clientId: id(99), recordedAt: "2026-03-02T05:00:00.000Z", kind: "end", tripId: null }]
    : [],
  positions: positions.map((number) => ({ clientId: id(number) }) as DutyPosition),
});

/** A receipt that keeps, retires and holds back positions by number. */
function receipt(recorded: number[], retired: number[] = [], held: number[] = []): DriverDutyAck {
  const ids = (numbers: number[]) => numbers.map(id);
  return {
    accepted: ids([...recorded, ...retired]),
    recorded: ids(recorded),
    retired: ids(retired),
    held: ids(held),
    stored: { transitions: 0, positions: recorded.filter((number) => number < 99).length },
    discarded: ids(retired).map((clientId) => ({ clientId, reason: "cadence" as const })),
    deferred: ids(held).map((clientId) => ({ clientId, reason: "duty_pending" as const })),
    dropped: {},
    serverTripId: id(900),
  };
}

async function createField() {
  const { clock, db } = await openTrackingDatabase();
  const now = clock.now();
  await saveDuty(db, {
    id: DUTY,
    subject: "driver",
    started: now,
    trip: null,
    finished: null,
    since: now,
    tracking: true,
    lastFix: null,
    stationarySince: null,
  });
  return { db, now };
}

test("a day's counts add up from its receipts, with the reasons", async () => {
  const { db, now } = await createField();
  expect(await saveFleetDay(db, "driver", batch([1, 2, 3]), receipt([1], [2], [3]), now)).toBe(1);
  await saveFleetDay(db, "driver", batch([3, 4]), receipt([], [], [3, 4]), now + 1000, 409);
  await saveFleetDay(db, "driver", batch([], true), receipt([99]), now + 2000);
  expect(await readFleetDay(db, "driver", now)).toEqual({
    totals: {
      sent: 5,
      stored: 1,
      recorded: 1,
      retired: 1,
      held: 3,
      unknown: 0,
      unknown_stored: 0,
      last_sent: now,
    },
    reasons: [
      { kind: "held", reason: "duty_pending", n: 3 },
      { kind: "retired", reason: "cadence", n: 1 },
    ],
    claim: "attached",
    lastSent: now,
  });
  expect(await diagnosticFleetCounts(db, "driver", now + 2000)).toEqual({
    sent: 5,
    stored: 1,
    recorded: 1,
    retired: 1,
    held: 3,
  });

  await saveFleetDay(db, "driver", batch([5]), { accepted: [id(5)] }, now + 3000);
  expect(await readFleetDay(db, "driver", now)).toMatchObject({
    totals: { sent: 6, unknown: 1, unknown_stored: 1 },
    claim: "unknown",
  });
  expect(await diagnosticFleetCounts(db, "driver", now + 3000)).toBeNull();
  expect(await readFleetDay(db, "driver", now + DAY)).toMatchObject({ totals: null, claim: "unknown" });
  await saveFleetDay(db, "driver", batch([]), receipt([]), now + 8 * DAY);
  expect(await db.all("SELECT * FROM driver_fleet_reason")).toEqual([]);
});

test("an older claim doesn't replace a newer one", async () => {
  const { db, now } = await createField();
  await saveFleetDay(db, "driver", batch([]), receipt([]), now + 1);
  await saveFleetDay(db, "driver", batch([]), { ...receipt([]), serverTripId: null }, now);
  expect((await readFleetDay(db, "driver", now)).claim).toBe("attached");
});

test("the latest outcome stands, and the times of the last successes fade after a week", async () => {
  const { db, now } = await createField();
  await saveFleetDelivery(db, "driver", now, { outcome: "recorded", code: null, position: true });
  await saveFleetDelivery(db, "driver", now + 1, { outcome: "failed", code: 503 });
  await saveFleetDelivery(db, "driver", now, { outcome: "recorded", code: null, end: true });
  const row = { updated: now + 1, outcome: "failed", code: 503, last_position: now, last_end: null };
  expect(await readFleetDelivery(db, "driver", now)).toMatchObject({ row, positions: 0, ends: 0 });
  await saveFleetDelivery(db, "driver", now + 5 * DAY, { outcome: "offline", code: null });
  await saveFleetDelivery(db, "driver", now + 8 * DAY, { outcome: "offline", code: null });
  expect((await readFleetDelivery(db, "driver", now + 8 * DAY)).row).toMatchObject({ last_position: null });
});

test("what was noted before the clock was set back hides nothing that comes after", async () => {
  const { db, now } = await createField();
  const ahead = now + DAY;
  await saveFleetDay(db, "driver", batch([1]), receipt([1]), ahead);
  await saveFleetDelivery(db, "driver", ahead, { outcome: "recorded", code: null, position: true });
  await saveFleetDay(db, "driver", batch([]), { ...receipt([]), serverTripId: null }, now);
  await saveFleetDelivery(db, "driver", now, { outcome: "failed", code: 503 });
  expect(await readFleetDelivery(db, "driver", now)).toMatchObject({
    row: { updated: now, outcome: "failed", last_position: null },
    day: { claim: "none", lastSent: null },
  });
});

test.each([
  [receipt([1, 99]), { outcome: "recorded", position: true, end: true }],
  [receipt([99], [1]), { outcome: "retired", position: false, end: true }],
  [receipt([1], [], [99]), { outcome: "held", position: true, end: false }],
  [{ accepted: [id(1), id(99)] }, { outcome: "legacy", position: false, end: false }],
])("a receipt tells its outcome: %#", (ack, result) => {
  expect(fleetAckResult(batch([1], true), ack)).toEqual(result);
});
