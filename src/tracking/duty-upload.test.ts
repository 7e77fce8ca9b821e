/*
 * Runs the duty sender against a simulated server and clock and checks what leaves the phone, in
 * which order, and what stays queued. startDuty opens an app, begins a duty directly in the store
 * and returns helpers that queue positions, summarise the requests and read both ends. A test
 * usually queues records with drive, makes the server misbehave, calls sendBatch or sendEnd itself
 * and compares the request log, the local state and the server's copy. Time moves only when the
 * clock is told to, so a retry after a wait needs an advance first. The test with kills goes
 * through the app's own tracking instead.
 */
import { type DriverDutyBatch } from "@tarvo/domain/delivery/duty";
import { dutyPosition } from "@tarvo/domain/delivery/testing/duty";
import { type Fault, faults } from "../../standin/misbehaviour";
import { createChain } from "../async/chain";
import { createSqliteKv } from "../services/sql/key-value";
import { runAll } from "../services/sql/run-all";
import { type DutyRecord } from "./base/duty-record";
import { createDutyStore, dutyQueuePruning } from "./base/duty-store";
import { readFleetDelivery } from "./base/fleet-store";
import { dutyUploadAfterKey } from "./base/keys";
import { trackingDeps } from "./create";
import { diagnosticErrors } from "./diagnostics/diagnostics-store";
import { createAuthority } from "./runtime/authority";
import { createDutySender } from "./runtime/upload/duty";
import { createWorkDay, salem, type WorkApp } from "./testing/work-day";

const SECOND = 1000;
const MINUTE = 60 * SECOND;
/**
 * sent compares the whole path with this, while onDuty looks for it at the end of the full URL.
 */
const ADDRESS = "/v1/me/driver-duty";

/**
 * Leaves three transitions in the queue and no position: beginDuty stores start and tracking_off,
 * and markTracking adds tracking_on. Nothing has been sent when it returns. The seed reaches the
 * work day, so a test with random steps can be repeated.
 */
async function startDuty(seed = 1) {
  const day = createWorkDay(salem, seed);
  const app = await day.openApp();
  const { clock, requests, subject, platform } = day;
  // The spread comes first, so this chain wins over any that trackingDeps brings along, and the
  // sender here has a chain to itself.
  const deps = { ...trackingDeps(app.services), serialize: createChain() };
  const upload = createDutySender(deps, createAuthority(deps), { upload: async () => {} });
  const store = createDutyStore(app.services.phone.random, (at) => at);
  const duty = await store.beginDuty(app.db, { subject, trip: null, at: clock.now() });
  await store.markTracking(app.db, duty, true, clock.now());

  // The clock moves before each position is stored, so the positions lie a minute apart and
  // drive(150) takes two and a half hours. Passing a copy of the duty with another trip files the
  // positions under that trip and leaves the stored duty as it is.
  const drive = async (count: number, by: WorkApp = app, on: DutyRecord = duty) => {
    for (let number = 0; number < count; number += 1) {
      await clock.advance(MINUTE);
      await store.queuePosition(by.db, on, positionAt(clock.now(), by.services.phone.random.uuid(), on.trip));
    }
  };
  // Turns each duty request into the kinds of its transitions followed by its number of positions,
  // so an end that leaves without positions reads start, end, 0. Attempts that the server refuses
  // or never answers are listed too.
  const sent = () =>
    requests
      .filter(({ path }) => path === ADDRESS)
      .map(({ body }) => JSON.parse(body) as DriverDutyBatch)
      .map(({ transitions, positions }) => [...transitions.map(({ kind }) => kind), positions.length]);
  // Reads what the phone knows, not what the server has. The stored time of the next attempt
  // becomes a remaining wait, which is zero once that time has passed. After a kill the reopened
  // app has to be passed in.
  const state = async ({ db } = app) => {
    const { row, positions, ends } = await readFleetDelivery(db, subject, clock.now());
    const after = Number(await createSqliteKv(db).get(dutyUploadAfterKey(subject)));
    return {
      outcome: row?.outcome,
      code: row?.code,
      wait: Math.max(0, after - clock.now()),
      positions,
      ends,
    };
  };
  const onDuty = { when: ({ url }: Request) => url.endsWith(ADDRESS) };
  // Looks the duty up at each call, since the server has no entry for it until it has taken a
  // first batch.
  const server = () => platform.data.duties.get(duty.id);
  return { ...day, app, upload, store, duty, drive, sent, state, onDuty, server };
}

const positionAt = (at: number, clientId: string, tripId: string | null) =>
  dutyPosition({ clientId, recordedAt: new Date(at).toISOString(), tripId });

test("the end of a duty leaves before its positions, and they follow in order", async () => {
  const { app, upload, store, clock, subject, duty, drive, sent, state, server } = await startDuty();
  await drive(150);
  await store.endDuty(app.db, duty, clock.now());
  expect(await upload.sendBatch(subject)).toBe(true);
  expect(sent()).toEqual([["start", "end", 0]]);
  // This call makes no request, as the list of batches below shows: the next one is due only after
  // a pause, and 15 seconds are enough.
  expect(await upload.sendBatch(subject)).toBe(false);
  for (let pass = 0; pass < 2; pass += 1) {
    await clock.advance(15 * SECOND);
    expect(await upload.sendBatch(subject)).toBe(true);
  }
  // After the first request two transitions and 150 positions are left. A request carries 100
  // records at most, so 2 + 98 go first and the other 52 follow.
  expect(sent().slice(1)).toEqual([["tracking_off", "tracking_on", 98], [52]]);
  expect(server()?.positions).toHaveLength(150);
  expect(await state()).toMatchObject({ outcome: "recorded", positions: 0, ends: 0 });
});

// A refusal keeps its status as the code. Without a complete answer there is no code, and half a
// receipt counts as none. A conflict is no failure of the server, so it sets no wait.
test.each<[string, Fault, { outcome: string; code: number | null; wait: number }]>([
  ["refuses", faults.failing(503), { outcome: "failed", code: 503, wait: MINUTE }],
  ["can't be reached", faults.unreachable, { outcome: "offline", code: null, wait: MINUTE }],
  ["answers with half a receipt", faults.cutOff, { outcome: "offline", code: null, wait: MINUTE }],
  ["is in conflict", faults.failing(409), { outcome: "held", code: 409, wait: 0 }],
])("when the server %s, the driver can see it and nothing is lost", async (_case, fault, expected) => {
  const { upload, clock, platform, subject, drive, state, onDuty, server } = await startDuty();
  await drive(2);
  const calm = platform.misbehave(fault, onDuty);
  expect(await upload.sendBatch(subject)).toBe(false);
  expect(await state()).toMatchObject({ ...expected, positions: 2 });
  calm();
  // A minute is the longest wait in the table, so one advance serves each row.
  await clock.advance(MINUTE);
  expect(await upload.sendBatch(subject)).toBe(true);
  expect(await state()).toMatchObject({ outcome: "recorded", positions: 0 });
  expect(server()?.positions).toHaveLength(2);
});

test("what the server holds back stays, and lets other records pass", async () => {
  const { app, upload, store, clock, trips, subject, duty, drive, state, server, depart } = await startDuty();
  await drive(2);
  const trip = trips[0]!;
  await store.beginDuty(app.db, { subject, trip: trip.id, at: clock.now() });
  // The three positions keep the id of the first duty and differ from the two before only in their
  // trip, which hasn't departed on the server.
  await drive(3, app, { ...duty, trip: trip.id });
  expect(await upload.sendBatch(subject)).toBe(false);
  // The two positions without a trip have gone and the three others stay. The answer was a
  // receipt, so there is no error code although the call returned false.
  expect(await state()).toMatchObject({ outcome: "held", code: null, positions: 3 });
  await clock.advance(MINUTE);
  // Only positions that the server holds back are left, so it answers with a conflict and a receipt.
  expect(await upload.sendBatch(subject)).toBe(false);
  expect(await state()).toMatchObject({ outcome: "held", code: 409, positions: 3 });
  const { day } = await readFleetDelivery(app.db, subject, clock.now());
  // Reasons are counted per answer, not per position: three positions held back in two answers
  // make 6.
  expect(day.reasons).toEqual([{ kind: "held", reason: "trip_mismatch", n: 6 }]);

  // The oldest of the three was recorded four minutes ago, so a departure ten minutes back covers
  // them all, and the same records are now accepted.
  depart().startedAt = new Date(clock.now() - 10 * MINUTE).toISOString();
  await clock.advance(MINUTE);
  expect(await upload.sendBatch(subject)).toBe(true);
  expect(server()?.positions).toHaveLength(5);
});

test("positions that the server holds back keep no later ones from it, also after a dead zone", async () => {
  const { upload, clock, phone, trips, subject, duty, app, drive, state } = await startDuty();
  // Tries once a minute and ignores the result, because the attempts in the dead zone are bound to
  // fail.
  const send = async (minutes: number) => {
    for (let minute = 0; minute < minutes; minute += 1) {
      await clock.advance(MINUTE);
      await upload.sendBatch(subject);
    }
  };
  await send(1);
  await drive(15, app, { ...duty, trip: trips[0]!.id });
  await drive(2);
  phone.setOnline(false);
  await send(5);
  phone.setOnline(true);
  await send(5);
  // Of the 17 positions only the 15 of the trip that hasn't departed are left. The two recorded
  // after them got through, although they stood behind them in the queue.
  expect(await state()).toMatchObject({ positions: 15 });
});

test.each([400, 404, 413, 422, 500])(
  "a shift that the server always answers with %i holds up no later one",
  async (status) => {
    const { app, upload, store, clock, platform, requests, subject, duty, drive, sent, state } =
      await startDuty();
    await drive(1);
    await store.endDuty(app.db, duty, clock.now());
    const next = await store.beginDuty(app.db, { subject, trip: null, at: clock.now() });
    await drive(2, app, next);
    // The request is already in the log when the fault is asked, so the last entry is the one
    // being answered. Requests for the next shift don't contain this id and get through.
    const ofFirst = () => requests.at(-1)!.body.includes(duty.id);
    platform.misbehave(faults.failing(status), { when: ofFirst });
    // One call makes both requests: it goes on to the next shift after the first one was refused,
    // and returns true because that one got through.
    expect(await upload.sendBatch(subject)).toBe(true);
    expect(sent()).toEqual([
      ["start", "end", 0],
      ["start", "tracking_off", 2],
    ]);
    await clock.advance(15 * SECOND);
    expect(await upload.sendBatch(subject)).toBe(false);
    // What is left belongs to the refused shift alone, its end and its one position. The status is
    // kept for the driver to see, but sets no wait that would delay other shifts.
    expect(await state()).toMatchObject({ outcome: "failed", code: status, wait: 0, positions: 1, ends: 1 });
  },
);

describe("beside shifts that never leave", () => {
  async function startBacklog() {
    const field = await startDuty();
    const { app, upload, store, clock, platform, requests, subject, until, drive } = field;
    const begin = () => store.beginDuty(app.db, { subject, trip: null, at: clock.now() });
    // Stores a whole shift without sending any of it. The clock moves a minute for each position,
    // so endedShift(250) takes more than four hours. The trip is set on the positions only, as the
    // shift itself begins without one.
    const endedShift = async (positions = 1, trip: string | null = null) => {
      const shift = await begin();
      await drive(positions, app, { ...shift, trip });
      await store.endDuty(app.db, shift, clock.now());
      return shift.id;
    };
    // The default pattern matches each kind of record, so zero means that nothing of the shift is
    // in the queue any more.
    const left = async (shift: string, kind = "%") =>
      (await app.db.all("SELECT seq FROM driver_duty_queue WHERE duty = ? AND kind LIKE ?", [shift, kind]))
        .length;
    /** Goes on with a shift on the road, and returns how many of its positions had to wait at most. */
    const goOn = async (minutes: number) => {
      const open = await begin();
      let waiting = 0;
      // Four passes a minute, each with one new position and one attempt to send. The count is
      // taken after the attempt, so a position that leaves at once never shows up in the result.
      for (let pass = 0; pass < 4 * minutes; pass += 1) {
        await clock.advance(15 * SECOND);
        const position = positionAt(clock.now(), app.services.phone.random.uuid(), null);
        await store.queuePosition(app.db, open, position);
        await until(upload.sendBatch(subject));
        waiting = Math.max(waiting, await left(open.id, "position"));
      }
      return waiting;
    };
    /** Has the server always refuse eight ended shifts; returns how often it has done so. */
    const refuseEight = async () => {
      const shifts: string[] = [];
      while (shifts.length < 8) shifts.push(await endedShift());
      const isRefused = ({ body }: { body: string }) => shifts.some((shift) => body.includes(shift));
      // Set only once the eight shifts are stored, none of which has been sent by then. Whatever
      // mentions one of their ids is refused from here on.
      platform.misbehave(faults.failing(422), { when: () => isRefused(requests.at(-1)!) });
      return () => requests.filter(isRefused).length;
    };
    /** Returns a trip whose departure the server has refused. */
    const refusedTrip = async () => {
      // The trip's id also serves as the id of the row, so repeated calls store separate rows.
      const trip = app.services.phone.random.uuid();
      const event = { type: "trip.started", tripId: trip, occurredAt: new Date(clock.now()).toISOString() };
      await app.db.run(
        `INSERT INTO driver_outbox (id, kind, payload, created_at, status)
        VALUES (?, 'driver.event', ?, 0, 'rejected')`,
        [trip, JSON.stringify({ subject, event })],
      );
      return trip;
    };
    const failOnce = (shift: string, kind: string) => {
      // The quotes make the kind match as a whole JSON string, so "end" isn't found inside a
      // longer word.
      const when = () => [shift, `"${kind}"`].every((part) => requests.at(-1)!.body.includes(part));
      platform.misbehave(faults.failing(), { times: 1, when });
    };
    return { ...field, endedShift, left, goOn, refuseEight, refusedTrip, failOnce };
  }

  test.each([
    [0, 60],
    [-3, 60],
    // Each of the eight has two lanes, and a shift that is older than a day is tried once an hour.
    [3, 16],
  ])(
    "with the clock set by %i days a later one leaves, and about %i refusals an hour come",
    async (days, hourly) => {
      const { clock, endedShift, left, goOn, refuseEight } = await startBacklog();
      const refusals = await refuseEight();
      // Gives the eight shifts twenty minutes of refusals first, so their retry times are already
      // stored when the clock jumps.
      await goOn(20);
      clock.setBy(days * 24 * 60 * MINUTE);
      const later = await endedShift();
      const before = refusals();
      expect(await goOn(5)).toBeLessThanOrEqual(2);
      expect(await left(later)).toBe(0);
      // Together with the five minutes above this makes an hour, which the refusals are counted
      // over. An expected 60 passes from 51 to 69, and an expected 16 from 7 to 25.
      await goOn(55);
      expect(Math.abs(refusals() - before - hourly)).toBeLessThan(10);
    },
  );

  test.each([0, -3])(
    "one that was refused once leaves a phone that is opened for a moment every few hours, with the clock set by %i days",
    async (days) => {
      const { app, upload, clock, subject, endedShift, left, refuseEight, failOnce } = await startBacklog();
      await refuseEight();
      const later = await endedShift();
      // The end leaves in a request ahead of the other records, so a shift has two requests that
      // can fail. Each of them is refused once.
      failOnce(later, "end");
      failOnce(later, "tracking_off");
      const open = async (times: number) => {
        for (let opening = 0; opening < times; opening += 1) {
          await clock.advance(3 * 60 * MINUTE);
          await runAll(app.db, dutyQueuePruning(clock.now()));
          await upload.sendBatch(subject);
        }
      };
      await open(6);
      // Six openings cover 18 hours before this and 18 after it. With -3 the times stored so far
      // lie days in the future, and waiting for them would keep the shift on the phone.
      clock.setBy(days * 24 * 60 * MINUTE);
      await open(6);
      expect(await left(later)).toBe(0);
    },
  );

  test.each([0, 2])(
    "one of %i days ago that was refused once leaves soon, beside one on the road",
    async (days) => {
      const { clock, endedShift, left, goOn, failOnce } = await startBacklog();
      // 250 positions and tracking_off need three requests of up to 100 records, besides the one
      // with the end. The four minutes below give 16 passes, which the open shift shares.
      const earlier = await endedShift(250);
      clock.setBy(days * 24 * 60 * MINUTE);
      failOnce(earlier, "end");
      failOnce(earlier, "tracking_off");
      await goOn(4);
      expect(await left(earlier)).toBe(0);
    },
  );

  test.each([
    ["a weak network, which lets 25 positions through within the limit", faults.silent, 25],
    ["a firewall that lets 10 positions through and says why", faults.failing(413), 10],
    ["a firewall that lets 10 positions through and doesn't say why", faults.blocked, 10],
  ])("one with two hours of positions leaves over %s", async (_case, fault, most) => {
    const { platform, sent, endedShift, left, goOn } = await startBacklog();
    const earlier = await endedShift(120);
    // Judges a request by its number of positions, so the same records pass in smaller batches.
    // The shift can leave only if the sender shrinks them: 120 positions at 10 a request take 12
    // requests, and 30 minutes give 120 passes.
    platform.misbehave(fault, { when: () => Number(sent().at(-1)!.at(-1)) > most });
    await goOn(30);
    expect(await left(earlier)).toBe(0);
  });

  test("one leaves although earlier ones wait for departures that the server has refused", async () => {
    const { endedShift, refusedTrip, left, goOn } = await startBacklog();
    for (let count = 0; count < 5; count += 1) await endedShift(1, await refusedTrip());
    await goOn(10);
    const later = await endedShift();
    await goOn(5);
    expect(await left(later)).toBe(0);
  });

  test("one that has waited for its departure for days leaves soon after it", async () => {
    const { app, clock, endedShift, refusedTrip, left, goOn } = await startBacklog();
    const shift = await endedShift(1, await refusedTrip());
    clock.setBy(3 * 24 * 60 * MINUTE);
    await goOn(5);
    // The transitions have gone; the one row left is the position that waits for its trip.
    expect(await left(shift)).toBe(1);
    // Without the refused row nothing says any more that the departure failed. The shift is older
    // than a day by now, yet two minutes have to be enough.
    await app.db.run("DELETE FROM driver_outbox");
    await goOn(2);
    expect(await left(shift)).toBe(0);
  });

  test("a sign-out sends the end of the last one although the server refused it a moment ago", async () => {
    const { upload, clock, platform, subject, endedShift, refuseEight, failOnce } = await startBacklog();
    await refuseEight();
    const last = await endedShift();
    failOnce(last, "end");
    await upload.sendEnd(subject);
    expect(platform.data.duties.get(last)).toBeUndefined();
    // Twenty seconds are less than the minute that a failed attempt costs elsewhere, and eight
    // older shifts are waiting as well. sendEnd has to pick the last shift all the same.
    await clock.advance(20 * SECOND);
    await upload.sendEnd(subject);
    expect(platform.data.duties.get(last)!.transitions.at(-1)!.kind).toBe("end");
  });
});

test("a reason that came after this build keeps no position on the phone", async () => {
  const { app, upload, clock, platform, subject, duty, drive, state, onDuty } = await startDuty();
  // Lets the server handle the request and changes only the wording of its answer. Passing the old
  // answer as the options keeps its status and headers.
  const inNewWords: Fault = async (act) => {
    const answer = await act();
    return new Response((await answer.text()).replaceAll("trip_mismatch", "left_the_road"), answer);
  };
  await app.loadTrips();
  platform.misbehave(inNewWords, onDuty);
  await drive(2, app, { ...duty, trip: app.services.phone.random.uuid() });
  expect(await upload.sendBatch(subject)).toBe(true);
  // A reason that the phone doesn't know counts as final: the positions leave the queue, and a
  // diagnostic tells of the loss. Holding them would have the phone offer them again and again.
  expect(await state()).toMatchObject({ outcome: "retired", positions: 0 });
  await clock.settle();
  expect(await diagnosticErrors(app.db, subject, clock.now())).toEqual(["duty_positions_discarded"]);
});

test("a clock that was set back does not keep the duty from the server", async () => {
  const { upload, clock, platform, subject, drive, state, onDuty } = await startDuty();
  await drive(1);
  const calm = platform.misbehave(faults.failing(), onDuty);
  await upload.sendBatch(subject);
  calm();
  // The failed attempt has stored a time for the next one. With the clock an hour back that time
  // is more than an hour away, and the sender must not wait for it.
  clock.setBy(-3_600 * SECOND);
  expect(await upload.sendBatch(subject)).toBe(true);
  expect(await state()).toMatchObject({ positions: 0 });
});

describe("whoever ends the duty waits three seconds at most", () => {
  test.each<[string, Fault | null, number, (string | number)[][]]>([
    ["a good connection", null, 0, [["start", "end", 0]]],
    ["a server that never answers", faults.silent, 3 * SECOND, [["start", "end", 0]]],
    ["a server in trouble", faults.failing(503), 0, [["start", "end", 0]]],
  ])("with %s", async (_case, fault, duration, batches) => {
    const { app, upload, store, clock, platform, subject, duty, drive, sent, state, onDuty } =
      await startDuty();
    await drive(3);
    if (fault) platform.misbehave(fault, onDuty);
    await store.endDuty(app.db, duty, clock.now());
    const start = clock.now();
    let end = 0;
    // Not awaited yet: against a silent server the call ends only when the clock moves, which the
    // next line does. The callback notes the simulated time at which it ended.
    const done = upload.sendEnd(subject).then(() => (end = clock.now()));
    await clock.advance(10 * SECOND);
    await done;
    expect(end - start).toBe(duration);
    expect(sent()).toEqual(batches);
    // The three positions stay in each case, because sendEnd sends transitions only. A failed end
    // stays queued for a later attempt.
    expect(await state()).toMatchObject({ positions: 3, ends: fault ? 1 : 0 });
  });
});

test.each([1, 2, 3, 4])(
  "kills and a bad network neither lose nor double a record (seed %i)",
  async (seed) => {
    const {
      app: first,
      store,
      clock,
      random,
      platform,
      openApp,
      subject,
      duty,
      drive,
      state,
      server,
      onDuty,
    } = await startDuty(seed);
    // The faults overlap, each with its own chance. After a receipt that was cut off the phone
    // can't tell whether the server stored the batch, so it has to send it again, and that is
    // where doubles could arise.
    const calm = [
      platform.misbehave(faults.cutOff, { ...onDuty, chance: 0.3 }),
      platform.misbehave(faults.unreachable, { ...onDuty, chance: 0.2 }),
      platform.misbehave(faults.slow(20 * SECOND), { ...onDuty, chance: 0.2 }),
      platform.misbehave(faults.failing(), { ...onDuty, chance: 0.1 }),
    ];
    let app = first;
    let driven = 0;
    for (let step = 0; step < 40; step += 1) {
      const count = Math.floor(random() * 10);
      driven += count;
      await drive(count, app);
      // Not awaited, so the app may be reopened while an upload is under way. The number of
      // settled turns below varies, which moves the kill to different points of the upload.
      app.tracking.flushTripPositions(subject).catch(() => undefined);
      if (random() < 0.3) {
        for (let turn = 0; turn < random() * 5; turn += 1) await clock.settle();
        app = await openApp();
      }
    }
    await store.endDuty(app.db, duty, clock.now());
    for (const stop of calm) stop();
    // At most 40 times 9 positions were driven, so four requests of 100 could carry them all.
    // Twelve passes leave room for waits that the faults have set.
    for (let pass = 0; pass < 12; pass += 1) {
      app.tracking.flushTripPositions(subject).catch(() => undefined);
      await clock.advance(MINUTE);
    }
    const ids = server()!.positions.map(({ clientId }) => clientId);
    // The length shows that none was lost, the size of the set that none was stored twice.
    expect(ids).toHaveLength(driven);
    expect(new Set(ids).size).toBe(driven);
    expect(server()!.retired.size).toBe(0);
    expect(
      server()!
        .transitions.map(({ kind }) => kind)
        .sort(),
    ).toEqual(["end", "start", "tracking_off", "tracking_on"]);
    expect(await state(app)).toMatchObject({ positions: 0, ends: 0 });
  },
);
