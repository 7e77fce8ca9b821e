import { type TripEventInput } from "@tarvo/domain/delivery/events";
import { faults } from "../../standin/misbehaviour";
import { type Person } from "../../standin/people";
import { config } from "../../standin/testing/connected-phone";
import { createDriverApi } from "../services/platform/driver-api";
import { identity } from "../services/sign-in/identity";
import { createPhotoFiles } from "./photo-files";
import { createPhotoRests } from "./photo-rests";
import { type QueuedPhoto } from "./photos";
import { createDriverQueue, driverStorage, nextHoldEnd, queuedPhotoIds } from "./queue";
import { makeEvent, type StepBody } from "./steps";
import { createField, imran, salem } from "./testing/field";
import { UNDO_MS } from "./undo";

/** Outboxes over one database file. Imran is signed in and has two trips today. */
async function openOutbox() {
  const field = createField();
  const { clock, platform } = field;
  const app = field.startApp();
  await app.signIn(imran);
  const storage = await driverStorage(app.getDb);
  const files = createPhotoFiles(app.device);
  const accessToken = async () => (await app.secure.readTokens())?.accessToken ?? null;

  const photoRests = createPhotoRests(clock);
  const queueOf = (person: Person) =>
    createDriverQueue({
      ...storage,
      subject: person.sub,
      api: createDriverApi({
        baseUrl: config.apiBaseUrl,
        clock: app.device.clock,
        fetchImpl: app.device.fetch,
        getToken: accessToken,
      }),
      apiBaseUrl: config.apiBaseUrl,
      files,
      photoRests,
      currentIdentity: async () => identity((await accessToken()) ?? ""),
      isOnline: app.device.network.isOnline,
      newId: app.device.random.uuid,
      now: clock.now,
    });

  const [trip, nextTrip] = platform.data.tripsOn(imran.employeeCode!, "2026-03-02");
  const stops = trip!.stops.map(({ id }) => ({ tripId: trip!.id, stopId: id }));
  const step = (body: StepBody): TripEventInput => makeEvent(body, null, clock.now(), app.device.random.uuid);
  const arrive = (stop: number) => step({ type: "stop.arrived", ...stops[stop]! });
  const fail = (stop: number) => step({ type: "stop.failed", ...stops[stop]!, reason: "refused" });
  const finish = (tripId = trip!.id) => step({ type: "trip.completed", tripId });

  async function shoot(stop: number): Promise<QueuedPhoto> {
    const clientId = app.device.random.uuid();
    const stored = await files.storePhoto(field.phone.files.capture(new Uint8Array(9)), clientId);
    const place = { lat: null, lng: null, accuracyM: null, capturedAt: null };
    return { clientId, ...stored, ...stops[stop]!, stage: "failure", ...place };
  }
  /** What the platform has, steps first, each in the order of its arrival. */
  const arrived = () => [
    ...[...platform.data.events.values()].map(({ event }) => event.type),
    ...[...platform.data.photos.values()].map(({ confirmedAt }) => (confirmedAt ? "photo" : "no photo")),
  ];
  return { ...field, app, storage, queueOf, trip, nextTrip, stops, arrive, fail, finish, shoot, arrived };
}

test("a held step keeps later steps waiting, but no photo; a hold that can't be true holds nothing", async () => {
  const { clock, queueOf, arrive, fail, shoot, arrived } = await openOutbox();
  const queue = queueOf(imran);
  await queue.addEvent(arrive(0), clock.now() + 200_000);
  await queue.addEvent(fail(0), clock.now() + 60_000);
  await queue.addEvent(arrive(1));
  await queue.addPhoto(await shoot(1));
  await queue.flushSteps({ force: true });
  await queue.flushPhotos();
  expect(arrived()).toEqual(["stop.arrived", "photo"]);
  expect(nextHoldEnd(await queue.pending(), clock.now())).toBe(clock.now() + 60_000);

  expect(await queue.releaseHolds()).toBe(1);
  expect(nextHoldEnd(await queue.pending(), clock.now())).toBeNull();
  await queue.flushSteps();
  expect(arrived()).toEqual(["stop.arrived", "stop.failed", "stop.arrived", "photo"]);
});

test("an invalid step keeps everything that was saved with it out of the outbox", async () => {
  const { queueOf, arrive, fail, shoot } = await openOutbox();
  const queue = queueOf(imran);
  const events = [arrive(0), { ...fail(0), stopId: "?" }].map((body) => ({ body, holdUntil: null }));
  await expect(queue.add({ photos: [{ photo: await shoot(0), holdUntil: null }], events })).rejects.toThrow();
  expect(await queue.pending()).toEqual([]);
});

test("the end of a trip waits until a refused step of that trip is settled", async () => {
  const { queueOf, trip, nextTrip, fail, finish, arrived } = await openOutbox();
  const queue = queueOf(imran);
  trip!.stops[0]!.status = "skipped";
  for (const event of [fail(0), finish(), finish(nextTrip!.id)]) await queue.addEvent(event);
  expect(await queue.flushSteps()).toMatchObject({ sent: 1, rejected: 1, remaining: 1 });
  const [refused] = await queue.rejected();
  expect(refused).toMatchObject({ lastError: "not_applied: stop_closed", attempts: 1 });

  await queue.retry(refused!.id);
  expect(await queue.flushSteps()).toMatchObject({ sent: 0, rejected: 1, remaining: 1 });
  expect(await queue.discard(refused!.id)).toBe(true);
  await queue.flushSteps();
  expect(arrived()).toEqual(["stop.failed", "trip.completed", "trip.completed"]);
});

describe("a closed stop", () => {
  const close = async () => {
    const outbox = await openOutbox();
    const { clock, queueOf, arrive, fail, shoot, stops } = outbox;
    const queue = queueOf(imran);
    const holdUntil = clock.now() + UNDO_MS;
    await queue.add({
      photos: [{ photo: await shoot(0), holdUntil }],
      events: [arrive(0), fail(0)].map((body) => ({ body, holdUntil })),
    });
    return { ...outbox, queue, stopId: stops[0]!.stopId };
  };

  test("is taken back as a whole, and nothing of it leaves, however long that takes", async () => {
    const { queue, queueOf, stopId, clock, arrived, finish, nextTrip } = await close();
    await queue.addEvent(finish(nextTrip!.id));
    const undone = await queue.undo(stopId, async () => {
      await clock.advance(10_000);
      await queue.flushSteps();
      await queue.flushPhotos();
    });
    expect(undone?.events.map(({ type }) => type)).toEqual(["stop.arrived", "stop.failed"]);
    expect(undone?.photos).toHaveLength(1);
    await queue.flushSteps();
    expect(arrived()).toEqual(["trip.completed"]);
    const restarted = queueOf(imran);
    expect(await restarted.pending()).toEqual([]);
    await restarted.flushSteps({ force: true });
    expect(arrived()).toEqual(["trip.completed"]);
  });

  test("is taken back alone when another one can be, too", async () => {
    const { queue, stops, clock, fail, arrived } = await close();
    await queue.addEvent(fail(1), clock.now() + UNDO_MS);
    expect((await queue.undo(stops[1]!.stopId))?.events).toMatchObject([{ stopId: stops[1]!.stopId }]);
    await clock.advance(UNDO_MS);
    await queue.flushSteps();
    expect(arrived()).toEqual(["stop.arrived", "stop.failed"]);
  });

  test("stays and leaves in time when its form could not be opened again", async () => {
    const { queue, stopId, clock, arrived } = await close();
    const reopen = () => Promise.reject(new Error("full"));
    await expect(queue.undo(stopId, reopen)).rejects.toThrow("full");
    await clock.advance(UNDO_MS);
    await queue.flushSteps();
    await queue.flushPhotos();
    expect(arrived()).toEqual(["stop.arrived", "stop.failed", "photo"]);
  });

  test.each([
    ["", false],
    [", though a full disk has kept no word of that", true],
  ])(
    "can't be taken back once its photo has left%s, also when the clock is set back",
    async (_and, isFull) => {
      const { queue, stopId, clock, phone, arrived } = await close();
      await clock.advance(UNDO_MS);
      phone.setDiskFull(isFull);
      await queue.flushPhotos().catch(() => undefined);
      phone.setDiskFull(false);
      clock.setBy(-UNDO_MS);
      expect([arrived(), await queue.undo(stopId)]).toEqual([["photo"], null]);
      await clock.advance(UNDO_MS);
      await queue.flushSteps();
      expect(arrived()).toEqual(["stop.arrived", "stop.failed", "photo"]);
    },
  );

  type Closed = Awaited<ReturnType<typeof close>>;
  test.each<[string, (closed: Closed) => Promise<unknown>]>([
    ["once 300 ms are left", ({ clock }) => clock.advance(4_700)],
    ["once the end of the trip is queued", ({ queue, finish }) => queue.addEvent(finish())],
    [
      "once a try to send it has failed",
      ({ storage }) => storage.sql.run("UPDATE driver_outbox SET attempts = 1 WHERE kind = 'driver.event'"),
    ],
  ])("can't be taken back %s", async (_when, happen) => {
    const closed = await close();
    await happen(closed);
    expect(await closed.queue.undo(closed.stopId)).toBeNull();
    expect((await closed.queue.pending()).length).toBeGreaterThanOrEqual(3);
  });
});

test("a closing that the server may have can't be taken back, also not after a restart", async () => {
  const { clock, platform, queueOf, fail, stops } = await openOutbox();
  const queue = queueOf(imran);
  await queue.addEvent(fail(0), clock.now() + 60_000);
  await queue.releaseHolds();
  platform.misbehave(faults.slow(10_000));
  void queue.flushSteps();
  await clock.settle();
  expect(await queue.undo(stops[0]!.stopId)).toBeNull();
  expect(await queueOf(imran).undo(stops[0]!.stopId)).toBeNull();
});

test("a step is never given up, however often sending it fails", async () => {
  const { platform, queueOf, arrive, arrived } = await openOutbox();
  const queue = queueOf(imran);
  await queue.addEvent(arrive(0));
  const end = platform.misbehave(faults.failing());
  for (let pass = 0; pass < 12; pass += 1) await queue.flushSteps({ force: true });
  end();
  await queue.flushSteps({ force: true });
  expect(arrived()).toEqual(["stop.arrived"]);
});

test.each([8, 10])("a photo of 9 bytes leaves though its record says %i", async (bytes) => {
  const { queueOf, shoot, arrived } = await openOutbox();
  const queue = queueOf(imran);
  await queue.addPhoto({ ...(await shoot(0)), bytes });
  await queue.flushPhotos();
  expect(arrived()).toEqual(["photo"]);
});

test("a refused photo that is given up leaves the phone, but not the one beside it", async () => {
  const { phone, platform, queueOf, shoot } = await openOutbox();
  const queue = queueOf(imran);
  const [kept, givenUp] = [await shoot(0), await shoot(1)];
  for (const photo of [kept, givenUp]) await queue.addPhoto(photo);
  platform.misbehave(faults.failing(422));
  await queue.flushPhotos();
  const refused = await queue.rejected();
  expect(phone.files.names("driver")).toHaveLength(2);
  await queue.discard(refused[1]!.id);
  expect(phone.files.names("driver")).toEqual([`${kept.clientId}.jpg`]);
});

test("a step that the server can't take is parked, so that the next ones leave", async () => {
  const { platform, queueOf, arrive, arrived } = await openOutbox();
  const queue = queueOf(imran);
  await queue.addEvent(arrive(0));
  await queue.addEvent(arrive(1));
  platform.misbehave(faults.failing(422), { times: 1 });
  expect(await queue.flushSteps()).toMatchObject({ sent: 1, rejected: 1, remaining: 0 });
  expect(arrived()).toEqual(["stop.arrived"]);
});

test("another driver's rows are neither shown nor sent nor changed, only counted", async () => {
  const { queueOf, app, trip, fail, finish, shoot, arrived } = await openOutbox();
  const [his, hers] = [queueOf(imran), queueOf(salem)];
  trip!.stops[0]!.status = "skipped";
  const photo = await shoot(1);
  await his.addEvent(fail(0));
  await his.flushSteps();
  const [refused] = await his.rejected();
  await his.addPhoto(photo);

  await app.signIn(salem);
  expect(await hers.views()).toMatchObject({ pending: [], rejected: [], unreadable: 0, others: 2 });
  expect(await queuedPhotoIds((await driverStorage(app.getDb)).store)).toEqual([photo.clientId]);
  expect([await hers.retry(refused!.id), await hers.discard(refused!.id)]).toEqual([false, false]);
  expect(await hers.flushPhotos()).toEqual({ sent: 0, failed: 0, remaining: 0 });
  expect(await his.flushPhotos()).toEqual({ sent: 0, failed: 0, remaining: 1, held: true });
  // The trip may be hers by now, and his refused step must not keep her from ending it.
  await hers.addEvent(finish());
  expect(await hers.flushSteps()).toMatchObject({ remaining: 0 });

  await app.signIn(imran);
  await his.flushPhotos();
  expect(arrived()).toEqual(["stop.failed", "photo"]);
});

test("a step that no longer reads is parked and counted, so that not everything seems sent", async () => {
  const { queueOf, storage, arrive, arrived } = await openOutbox();
  const queue = queueOf(imran);
  await queue.addEvent(arrive(0));
  await storage.sql.run("UPDATE driver_outbox SET payload = json_set(payload, '$.event.type', 'stop.old')");
  await queue.addEvent(arrive(1));
  expect(await queue.views()).toMatchObject({ pending: [{ kind: "event" }], unreadable: 1 });
  expect(await queue.flushSteps()).toMatchObject({ sent: 1, rejected: 1, remaining: 0 });
  expect(await queue.views()).toMatchObject({ pending: [], rejected: [], unreadable: 1, others: 0 });
  expect(arrived()).toEqual(["stop.arrived"]);
  const [row] = await storage.store.listRejected();
  expect(row?.lastError).toBe("unreadable: The saved step cannot be read");
  expect(await queue.discard(row!.id)).toBe(true);
});
