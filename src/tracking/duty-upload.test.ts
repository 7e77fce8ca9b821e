import { type DriverDutyBatch } from "@tarvo/domain/delivery/duty";
import { dutyPosition } from "@tarvo/domain/delivery/testing/duty";
import { type Fault, faults } from "../../standin/misbehaviour";
import { createChain } from "../async/chain";
import { createSqliteKv } from "../services/sql/key-value";
import { type DutyRecord } from "./base/duty-record";
import { createDutyStore } from "./base/duty-store";
import { readFleetDelivery } from "./base/fleet-store";
import { dutyUploadAfterKey } from "./base/keys";
import { trackingDeps } from "./create";
import { diagnosticErrors } from "./diagnostics/diagnostics-store";
import { createAuthority } from "./runtime/authority";
import { createDutySender } from "./runtime/upload/duty";
import { createWorkDay, salem, type WorkApp } from "./testing/work-day";

const SECOND = 1000;
const MINUTE = 60 * SECOND;
const ADDRESS = "/v1/me/driver-duty";

async function startDuty(seed = 1) {
  const day = createWorkDay(salem, seed);
  const app = await day.openApp();
  const { clock, requests, subject, platform } = day;
  const deps = { ...trackingDeps(app.services), serialize: createChain() };
  const upload = createDutySender(deps, createAuthority(deps), { upload: async () => {} });
  const store = createDutyStore(app.services.phone.random, (at) => at);
  const duty = await store.beginDuty(app.db, { subject, trip: null, at: clock.now() });
  await store.markTracking(app.db, duty, true, clock.now());

  const drive = async (count: number, by: WorkApp = app, on: DutyRecord = duty) => {
    for (let number = 0; number < count; number += 1) {
      await clock.advance(MINUTE);
      await store.queuePosition(by.db, on, positionAt(clock.now(), by.services.phone.random.uuid(), on.trip));
    }
  };
  const sent = () =>
    requests
      .filter(({ path }) => path === ADDRESS)
      .map(({ body }) => JSON.parse(body) as DriverDutyBatch)
      .map(({ transitions, positions }) => [...transitions.map(({ kind }) => kind), positions.length]);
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
  expect(await upload.sendBatch(subject)).toBe(false);
  for (let pass = 0; pass < 2; pass += 1) {
    await clock.advance(15 * SECOND);
    expect(await upload.sendBatch(subject)).toBe(true);
  }
  expect(sent().slice(1)).toEqual([["tracking_off", "tracking_on", 98], [52]]);
  expect(server()?.positions).toHaveLength(150);
  expect(await state()).toMatchObject({ outcome: "recorded", positions: 0, ends: 0 });
});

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
  await drive(3, app, { ...duty, trip: trip.id });
  expect(await upload.sendBatch(subject)).toBe(false);
  expect(await state()).toMatchObject({ outcome: "held", code: null, positions: 3 });
  await clock.advance(MINUTE);
  // Only positions that the server holds back are left, so it answers with a conflict and a receipt.
  expect(await upload.sendBatch(subject)).toBe(false);
  expect(await state()).toMatchObject({ outcome: "held", code: 409, positions: 3 });
  const { day } = await readFleetDelivery(app.db, subject, clock.now());
  expect(day.reasons).toEqual([{ kind: "held", reason: "trip_mismatch", n: 6 }]);

  depart().startedAt = new Date(clock.now() - 10 * MINUTE).toISOString();
  await clock.advance(MINUTE);
  expect(await upload.sendBatch(subject)).toBe(true);
  expect(server()?.positions).toHaveLength(5);
});

test("a shift whose departure the server has refused holds up no later one", async () => {
  const { app, upload, store, clock, trips, subject, duty, drive, sent } = await startDuty();
  const trip = trips[0]!.id;
  const event = { type: "trip.started", tripId: trip, occurredAt: new Date(clock.now()).toISOString() };
  await app.db.run(
    `INSERT INTO driver_outbox (id, kind, payload, created_at, status)
    VALUES ('step', 'driver.event', ?, 0, 'rejected')`,
    [JSON.stringify({ subject, event })],
  );
  await upload.sendBatch(subject);
  await store.beginDuty(app.db, { subject, trip, at: clock.now() });
  await drive(1, app, { ...duty, trip });
  await store.endDuty(app.db, duty, clock.now());
  const next = await store.beginDuty(app.db, { subject, trip: null, at: clock.now() });
  await drive(1, app, next);
  await store.endDuty(app.db, next, clock.now());
  for (let pass = 0; pass < 4; pass += 1) {
    await clock.advance(15 * SECOND);
    await upload.sendBatch(subject);
  }
  expect(sent().at(-1)).toEqual(["tracking_off", 1]);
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
    const ofFirst = () => requests.at(-1)!.body.includes(duty.id);
    platform.misbehave(faults.failing(status), { when: ofFirst });
    expect(await upload.sendBatch(subject)).toBe(true);
    expect(sent()).toEqual([
      ["start", "end", 0],
      ["start", "tracking_off", 2],
    ]);
    await clock.advance(15 * SECOND);
    expect(await upload.sendBatch(subject)).toBe(false);
    expect(await state()).toMatchObject({ outcome: "failed", code: status, wait: 0, positions: 1, ends: 1 });
  },
);

test("a later shift leaves however many earlier ones the server always refuses", async () => {
  const { app, upload, store, clock, platform, requests, subject, duty, drive } = await startDuty();
  const begin = () => store.beginDuty(app.db, { subject, trip: null, at: clock.now() });
  for (let count = 0, former = duty; count < 8; count += 1, former = await begin()) {
    await drive(1, app, former);
    await store.endDuty(app.db, former, clock.now());
  }
  const last = await begin();
  await drive(1, app, last);
  await store.endDuty(app.db, last, clock.now());
  platform.misbehave(faults.failing(422), { when: () => !requests.at(-1)!.body.includes(last.id) });
  const left = () => app.db.all("SELECT seq FROM driver_duty_queue WHERE duty = ?", [last.id]);
  for (let pass = 0; pass < 20; pass += 1) {
    await clock.advance(30 * SECOND);
    await upload.sendBatch(subject);
  }
  expect(await left()).toEqual([]);
});

test("a sign-out sends the end of a shift although the server failed a moment ago", async () => {
  const { app, upload, store, clock, platform, subject, duty, state, onDuty } = await startDuty();
  await store.endDuty(app.db, duty, clock.now());
  platform.misbehave(faults.failing(), { ...onDuty, times: 1 });
  await upload.sendBatch(subject);
  await clock.advance(20 * SECOND);
  await upload.sendEnd(subject);
  expect(await state()).toMatchObject({ ends: 0 });
});

test("a reason that came after this build keeps no position on the phone", async () => {
  const { app, upload, clock, platform, subject, duty, drive, state, onDuty } = await startDuty();
  const inNewWords: Fault = async (act) => {
    const answer = await act();
    return new Response((await answer.text()).replaceAll("trip_mismatch", "left_the_road"), answer);
  };
  await app.loadTrips();
  platform.misbehave(inNewWords, onDuty);
  await drive(2, app, { ...duty, trip: app.services.phone.random.uuid() });
  expect(await upload.sendBatch(subject)).toBe(true);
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
    const done = upload.sendEnd(subject).then(() => (end = clock.now()));
    await clock.advance(10 * SECOND);
    await done;
    expect(end - start).toBe(duration);
    expect(sent()).toEqual(batches);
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
      app.tracking.flushTripPositions(subject).catch(() => undefined);
      if (random() < 0.3) {
        for (let turn = 0; turn < random() * 5; turn += 1) await clock.settle();
        app = await openApp();
      }
    }
    await store.endDuty(app.db, duty, clock.now());
    for (const stop of calm) stop();
    for (let pass = 0; pass < 12; pass += 1) {
      app.tracking.flushTripPositions(subject).catch(() => undefined);
      await clock.advance(MINUTE);
    }
    const ids = server()!.positions.map(({ clientId }) => clientId);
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
