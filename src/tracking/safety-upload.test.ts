/*
 * Tests how braking events, crashes and the answers to them leave the phone for a simulated
 * server. `startTrip` opens the app on a departed trip and returns the tools: `brake` and
 * `persist` store records, `flush` runs a pass, `queue` shows the events still on the phone and
 * `arrived` those that the server has. Time is moved by hand, so the waits can be checked to the
 * second.
 */
import { type SafetyOutput } from "@tarvo/domain/delivery/safety-detector";
import { faults } from "../../standin/misbehaviour";
import { readSafetyQueueReport } from "./base/safety-queue-report";
import { createSafetyStore } from "./base/safety-store";
import { stepThrough } from "./testing/steps";
import { createWorkDay, trial } from "./testing/work-day";

const SECOND = 1000;
const HOUR = 3_600 * SECOND;
const STRANGE_TRIP = "00000000-0000-4000-8000-0000000009ff";

async function startTrip() {
  const day = createWorkDay(trial);
  // The app is opened with a closure that looks up `hook.onStep` at every step, so a test can swap
  // the callback while the app is running.
  const hook = { onStep: () => {} };
  const app = await day.openApp({
    changed: (phone) => stepThrough(phone, () => hook.onStep()),
  });
  const { clock, platform, subject } = day;
  const { phone } = app.services;
  // A second store over the app's own database: what it writes is found by the app's next flush.
  const store = createSafetyStore({ ...phone, ...app.tracking.diagnostics });
  const trip = day.depart();

  const persist = (tripId: string, found: SafetyOutput) => {
    const grant = { subject, tripId, tripDate: trip.date, optedInAt: 0, expiresAt: Infinity, last: null };
    return store.persistOutput(app.db, grant, found, clock.now());
  };
  const brake = (tripId = trip.id) => persist(tripId, output(clock.now()));
  // `wait` is counted from the present time of the test's clock, so it shrinks as the clock
  // advances; `rowid` keeps the order in which the events were stored.
  const queue = () =>
    app.db.all<{ id: string; last_result: number | null; wait: number }>(
      "SELECT id, last_result, retry - ? AS wait FROM driver_safety_queue ORDER BY rowid",
      [clock.now()],
    );
  const flush = () => app.tracking.flushDrivingSafety(subject);
  const arrived = () => [...platform.data.drivingEvents.keys()];
  return { ...day, app, trip, hook, persist, brake, queue, flush, arrived };
}

const output = (at: number): SafetyOutput => ({
  crashes: [],
  distanceMeters: 0,
  events: [
    {
      kind: "braking",
      recordedAt: new Date(at).toISOString(),
      durationMs: 1200,
      peak: -4,
      speedKmh: 50,
      source: "gps",
      lat: 24.7,
      lng: 46.7,
    },
  ],
});

const crashAt = (at: number): SafetyOutput => ({
  events: [],
  distanceMeters: 0,
  crashes: [
    {
      recordedAt: new Date(at).toISOString(),
      speedBeforeKmh: 60,
      peakG: null,
      source: "gps",
      lat: 24.7,
      lng: 46.7,
    },
  ],
});

test("one event that the server refuses holds up no other", async () => {
  const { clock, platform, requests, brake, queue, flush, arrived } = await startTrip();
  for (let count = 0; count < 5; count += 1) await brake();
  const ids = (await queue()).map(({ id }) => id);
  const bad = ids[2]!;
  // The fault looks at the body of the newest request, so a batch fails only if it contains the
  // bad event.
  platform.misbehave(faults.failing(400), { when: () => requests.at(-1)!.body.includes(bad) });
  await flush();
  // All five bear the 400 of one refused event and are due again after five seconds.
  expect(await queue()).toMatchObject(ids.map((id) => ({ id, last_result: 400, wait: 5 * SECOND })));
  await brake();
  for (let pass = 0; pass < 5; pass += 1) {
    await clock.advance(10 * SECOND);
    await flush();
  }
  // Six events were stored in all, so five arrivals mean that everything but the bad one got
  // through, the later event included. The bad one now rests for nearly a day.
  expect(arrived()).toHaveLength(5);
  expect(await queue()).toMatchObject([{ id: bad, last_result: 400 }]);
  expect((await queue())[0]!.wait).toBeGreaterThan(23 * HOUR);
});

test("a clock that is set back after a failure holds nothing up", async () => {
  const { clock, platform, brake, queue, flush } = await startTrip();
  await brake();
  platform.misbehave(faults.failing(), { times: 1 });
  await flush();
  expect(await queue()).toMatchObject([{ wait: 5 * SECOND }]);
  // The retry was due in 5 seconds. With the clock an hour back it would be 3,605 seconds away,
  // yet the next pass must send the event.
  clock.setBy(-HOUR);
  await flush();
  expect(await queue()).toEqual([]);
});

test("rows that can't be read stay behind, and everything else leaves", async () => {
  const { app, brake, queue, flush, arrived } = await startTrip();
  for (let count = 0; count < 5; count += 1) await brake();
  await brake("no trip");
  // The first three rows are spoilt in different ways: JSON that doesn't parse, an unknown kind,
  // and a `clientId` that differs from the row's id. The sixth row is whole, but its trip id is no
  // UUID.
  const spoil = (row: number, change: string) =>
    app.db.run(`UPDATE driver_safety_queue SET ${change} WHERE rowid = ?`, [row]);
  await spoil(1, "payload = '{'");
  await spoil(2, "kind = 'songs'");
  await spoil(3, "payload = json_set(payload, '$.clientId', id || '0')");
  const ids = (await queue()).map(({ id }) => id);
  await flush();
  // Rows 4 and 5 are the sound ones, though they stand between rows that can't be read.
  expect(arrived()).toEqual(ids.slice(3, 5));
  const spoilt = { last_result: -1, wait: 5 * SECOND };
  expect(await queue()).toMatchObject([spoilt, spoilt, spoilt, spoilt]);
});

test("what belongs to a trip that the server doesn't know is held, and asked about rarely", async () => {
  const { app, clock, subject, trip, persist, brake, queue, flush } = await startTrip();
  await brake(STRANGE_TRIP);
  const [id] = await persist(STRANGE_TRIP, crashAt(clock.now()));
  await app.tracking.answerCrash(subject, id!, "ok");
  await app.tracking.answerCrash(subject, id!, "help");
  await flush();
  // The crash isn't in this table, so the one row here is the braking event, put off for a whole
  // day.
  expect(await queue()).toMatchObject([{ last_result: -4, wait: 24 * HOUR }]);
  expect(await app.tracking.safetyQueueCounts(subject)).toEqual({ waiting: 2, held: 1 });
  const other = { scope: "other", count: 1 };
  const inAnHour = clock.now() + HOUR;
  // The crash and its answers are asked about again in an hour, the event only after 24. The two
  // answers, "ok" and "help", count as one entry.
  expect(await readSafetyQueueReport(app.db, subject, trip.id)).toEqual([
    { ...other, kind: "answers", result: -3, nextRetry: inAnHour },
    { ...other, kind: "crashes", result: -4, nextRetry: inAnHour },
    { ...other, kind: "events", result: -4, nextRetry: clock.now() + 24 * HOUR },
  ]);
});

test("a call for help arrives, too, if dispatch has given the trip to a colleague", async () => {
  const { app, clock, subject, platform, trip, persist, flush } = await startTrip();
  // The trip is taken from the driver before the crash is stored, so both answers are sent for a
  // trip that is no longer his.
  trip.driver = null;
  const [id] = await persist(trip.id, crashAt(clock.now()));
  for (const answer of ["ok", "help"] as const) {
    await app.tracking.answerCrash(subject, id!, answer);
    await flush();
  }
  // Each answer has its own flush: the first becomes the crash's `answer`, and the later call for
  // help is added to `responses` without replacing it.
  const arrived = { answer: "ok", responses: [{ answer: "help" }] };
  expect(platform.data.crashes.get(id!)).toMatchObject(arrived);
});

test("an answer leaves at once, whatever the pass under way was waiting for when it was given", async () => {
  const { app, clock, subject, platform, trip, hook, until, persist, flush } = await startTrip();
  // Each round stores a new crash and answers it one step later in the pass than the round before.
  // The loop ends with the first round whose pass has fewer steps than `moment`, so every step has
  // had its turn.
  for (let moment = 1, reached = true; reached; moment += 1) {
    const [id] = await persist(trip.id, crashAt(clock.now()));
    let steps = 0;
    let answering: Promise<unknown> | null = null;
    hook.onStep = () => {
      if ((steps += 1) === moment) answering = app.tracking.answerCrash(subject, id!, "help").then(flush);
    };
    await until(flush());
    hook.onStep = () => {};
    reached = answering !== null;
    await until(answering ?? Promise.resolve());
    // In the last round nobody answered, so that crash must still be on the phone. `moment` is in
    // both objects so that a failure names the step at which it happened.
    expect({ moment, arrived: platform.data.crashes.has(id!) }).toEqual({ moment, arrived: reached });
  }
});

test("a pass asks for three trips at most", async () => {
  const { platform, requests, brake, flush, arrived } = await startTrip();
  const [, ...others] = platform.data.tripsOf(trial.employeeCode!);
  for (const { id } of platform.data.tripsOf(trial.employeeCode!)) await brake(id);
  // Made-up trips fill the number up to six. With two others, `count` runs from 2 to 4 and the ids
  // end in 902, 903 and 904.
  for (let count = others.length; count < 5; count += 1)
    await brake(STRANGE_TRIP.replace("9ff", `90${count}`));
  await flush();
  // Six trips with one event each make two passes of three requests. Only the events of trips that
  // the server knows arrive.
  expect(requests).toHaveLength(3);
  await flush();
  expect(requests).toHaveLength(6);
  expect(arrived()).toHaveLength(others.length + 1);
});
