/*
 * Checks how queued positions reach the server. `drive` saves a grant and writes positions
 * straight into the queue, without the phone's location, and `flush` runs one upload pass. The
 * tests then compare the requests made (`sent`), the rows still queued (`left`) and what the
 * platform has stored (`arrived`).
 */
import { type TripPositionBatch } from "@tarvo/domain/delivery/trip-positions";
import { type Fault, faults } from "../../standin/misbehaviour";
import { readGrant, saveGrant, type TrackingGrant } from "./base/grant";
import { DRIVER_POSITION_QUEUE, queueTripPosition } from "./base/trip-position-queue";
import { createWorkDay, imran } from "./testing/work-day";

const SECOND = 1000;

async function startTrips() {
  const day = createWorkDay(imran);
  const app = await day.openApp();
  const { clock, requests, subject, platform } = day;
  const drive = async (tripId: string, count: number) => {
    const grant: TrackingGrant = {
      subject,
      tripId,
      tripDate: "2026-03-02",
      last: null,
      optedInAt: clock.now(),
      expiresAt: clock.now() + 3_600 * SECOND,
    };
    await saveGrant(app.db, grant);
    for (let number = 0; number < count; number += 1) {
      const fix = { recordedAt: clock.now(), lat: 24.7, lng: 46.7, accuracyMeters: 8 };
      await queueTripPosition(app.db, grant, app.services.phone.random.uuid(), fix);
      // Each position gets its own second, which gives the order of sending something to be
      // checked against.
      await clock.advance(SECOND);
    }
  };
  const sent = () =>
    requests
      .filter(({ path }) => path === "/v1/me/trip-positions")
      .map(({ body }) => JSON.parse(body) as TripPositionBatch);
  // `wait` is the time until the next try, with 0 for rows already due, so a test needn't know the
  // clock's reading.
  const left = () =>
    app.db.all<{ trip_id: string; attempts: number; wait: number }>(
      `SELECT trip_id, attempts, max(retry_at - ?, 0) AS wait FROM ${DRIVER_POSITION_QUEUE}`,
      [clock.now()],
    );
  const flush = () => app.tracking.flushTripPositions(subject);
  return { ...day, app, drive, sent, left, flush, arrived: platform.data.tripPositions };
}

test("a pass sends everything, the trip that waits longest first", async () => {
  const { depart, platform, drive, sent, left, flush, arrived } = await startTrips();
  const trip = depart();
  const earlier = platform.data.tripsOf(imran.employeeCode!).find(({ status }) => status === "completed")!;
  await drive(earlier.id, 1);
  await drive(trip.id, 120);
  // Two passes at once must not send anything twice; the exact list of batches below would show
  // it. The 120 positions go out as 50, 50 and 20.
  await Promise.all([flush(), flush()]);
  const batches = sent().map(({ tripId, positions }) => [tripId, positions.length]);
  expect(batches).toEqual([
    [earlier.id, 1],
    [trip.id, 50],
    [trip.id, 50],
    [trip.id, 20],
  ]);
  const times = sent().flatMap(({ positions }) => positions.map(({ recordedAt }) => recordedAt));
  expect(times).toEqual([...times].sort());
  // Of the 121 positions sent the platform keeps 120, yet the queue lets go of all of them.
  expect(arrived.size).toBe(120);
  expect(await left()).toEqual([]);
});

// A first failure makes both rows wait 15 s, unless the server names a time, such as 120 s. A lost
// sign-in counts as no attempt. A 404 drops the positions only when it is the server's own answer;
// an HTML page with the same status leads to another try.
test.each<[string, Fault, { attempts: number; wait: number } | "dropped"]>([
  ["is in trouble", faults.failing(503), { attempts: 1, wait: 15 * SECOND }],
  ["names a time", faults.busy(120), { attempts: 1, wait: 120 * SECOND }],
  ["is hidden by something else", faults.blocked, { attempts: 1, wait: 15 * SECOND }],
  [
    "has something before it that knows no such page",
    async () => new Response("<h1>Not found</h1>", { status: 404 }),
    { attempts: 1, wait: 15 * SECOND },
  ],
  ["finds fault with a position", faults.failing(422), { attempts: 1, wait: 15 * SECOND }],
  ["can't be reached", faults.unreachable, { attempts: 1, wait: 15 * SECOND }],
  ["wants a new sign-in", faults.signedOut, { attempts: 0, wait: 0 }],
  ["has given the trip away", faults.forbidden, "dropped"],
  ["no longer has the trip", faults.failing(404), "dropped"],
])("when the server %s", async (_case, fault, expected) => {
  const { app, depart, platform, drive, left, flush } = await startTrips();
  await drive(depart().id, 2);
  platform.misbehave(fault, { when: ({ url }) => url.endsWith("/trip-positions") });
  await flush();
  expect(await left()).toMatchObject(expected === "dropped" ? [] : [expected, expected]);
  // The grant goes exactly when the positions are dropped; a mere delay must not end the sharing.
  expect((await readGrant(app.db)) === null).toBe(expected === "dropped");
});

test("waiting positions hold up no other trip, and a clock that was set back holds up none", async () => {
  const { clock, depart, platform, drive, left, flush, arrived } = await startTrips();
  const earlier = platform.data.tripsOf(imran.employeeCode!).find(({ status }) => status === "completed")!;
  await drive(earlier.id, 1);
  // The server asks for 600 s, and `calm` ends the fault without shortening the wait that the row
  // already has.
  const calm = platform.misbehave(faults.busy(600));
  await flush();
  calm();
  await drive(depart().id, 1);
  await flush();
  expect(arrived.size).toBe(1);
  expect(await left()).toMatchObject([{ trip_id: earlier.id, attempts: 1 }]);
  // With the clock an hour back, the retry time lies about 4,200 s ahead instead of 600 s. The row
  // must go out now all the same.
  clock.setBy(-3_600 * SECOND);
  await flush();
  expect(await left()).toEqual([]);
});

test("positions wait for the departure, without being told to, and hold up no other trip", async () => {
  const { clock, trips, depart, platform, drive, sent, left, flush, arrived } = await startTrips();
  const other = platform.data.tripsOf(imran.employeeCode!).find(({ status }) => status === "completed")!;
  await drive(trips[0]!.id, 2);
  await drive(other.id, 1);
  await flush();
  // The planned trip's two positions were sent and stay, but with no attempt counted against them.
  expect(await left()).toMatchObject([{ attempts: 0 }, { attempts: 0 }]);
  expect(sent()).toHaveLength(2);
  // The positions were recorded a few seconds before this departure, so its time is moved back a
  // minute to lie before them. `depart` returns the platform's own trip object, so the change
  // shows on the server.
  depart().startedAt = new Date(clock.now() - 60 * SECOND).toISOString();
  await flush();
  expect(arrived.size).toBe(2);
});

test("nothing leaves for a driver who is no longer signed in", async () => {
  const { app, depart, drive, requests, left, flush } = await startTrips();
  await drive(depart().id, 1);
  await app.services.secure.clearTokens();
  await flush();
  // The list holds requests of every kind, so not even an attempt to renew the sign-in may go out.
  expect(requests).toEqual([]);
  expect(await left()).toHaveLength(1);
});
