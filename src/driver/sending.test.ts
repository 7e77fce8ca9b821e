import { inspect } from "node:util";
import { type Fault, faults } from "../../standin/misbehaviour";
import { type TrackingGrant } from "../tracking/base/grant";
import { queueTripPosition } from "../tracking/base/trip-position-queue";
import { createWorkDay } from "../tracking/testing/work-day";
import { makeEvent } from "./steps";
import { imran, salem } from "./testing/field";
import { narrowUplink } from "./testing/narrow-uplink";
import { closeStop, type Day, isFor, isUpload, loadTruck, openDay, toEvents } from "./testing/open-day";

const SECOND = 1_000;
const MINUTE = 60 * SECOND;
const toUploadUrl = isFor("/v1/me/photos/upload-url");
const toConfirmation = ({ url }: Request) => url.endsWith("/complete");
const toConfirmationOf = (clientId: string) => isFor(`/v1/me/photos/${clientId}/complete`);

const slowToFail =
  (ms: number): Fault =>
  async (act, after) => {
    await new Promise<void>((resolve) => after(ms, resolve));
    return faults.failing()(act, after);
  };

const photoTries = ({ requests }: Day) =>
  requests.filter(({ path }) => path === "/v1/me/photos/upload-url").length;
const photosAtPlatform = ({ platform }: Day) =>
  [...platform.data.photos.values()].filter(({ confirmedAt }) => confirmedAt).length;

describe("while a photo is being uploaded", () => {
  async function startUpload(photos = 1): Promise<Day> {
    const day = await openDay();
    day.platform.misbehave(faults.slow(MINUTE), { when: isUpload });
    for (let left = photos; left > 0; left -= 1) await closeStop(day);
    await day.clock.advance(10 * SECOND);
    return day;
  }

  test("steps leave and trips are loaded at once", async () => {
    const { clock, platform, enqueue, runtime, trip } = await startUpload();
    const next = trip.stops[1]!;
    await enqueue({ type: "stop.arrived", tripId: trip.id, stopId: next.id });
    await clock.advance(500);
    expect(platform.data.applied(next.id)).toHaveLength(1);
    trip.stops[2]!.status = "skipped";
    await runtime.refresh();
    expect(runtime.getSnapshot().days[trip.date]?.data.trips[0]?.stops[2]?.status).toBe("skipped");
  });

  test("nobody waits for it, yet the phone says that it is sending until the last one is through", async () => {
    const { clock, runtime } = await startUpload(2);
    const shown = new Set<boolean>();
    runtime.subscribe(() => shown.add(runtime.getSnapshot().syncing));
    await runtime.sync(true);
    await clock.advance(56 * SECOND);
    expect(runtime.getSnapshot().pending).toHaveLength(1);
    await clock.advance(50 * SECOND);
    expect([...shown]).toEqual([true]);
    await clock.advance(10 * SECOND);
    expect(runtime.getSnapshot()).toMatchObject({ syncing: false, pending: [] });
  });

  test("the phone goes on saying that a step has failed", async () => {
    const { clock, platform, enqueue, runtime, trip } = await startUpload();
    await clock.advance(50 * SECOND);
    platform.misbehave(faults.failing(), { when: toEvents });
    await enqueue({ type: "stop.arrived", tripId: trip.id, stopId: trip.stops[1]!.id });
    await clock.settle();
    const shown = new Set<boolean>();
    runtime.subscribe(() => shown.add(runtime.getSnapshot().syncFailed));
    await clock.advance(6 * SECOND);
    expect(runtime.getSnapshot().pending).toHaveLength(1);
    expect([...shown]).toEqual([true]);
  });

  test("however often somebody asks to send, one pass of photos follows, forced if anybody wants that", async () => {
    const day = await openDay();
    const { clock, platform, runtime } = day;
    platform.misbehave(slowToFail(10 * SECOND), { when: toUploadUrl });
    await closeStop(day);
    await clock.advance(6 * SECOND);
    for (const force of [false, true, true, false]) await runtime.sync(force);
    await clock.advance(10 * SECOND);
    expect(photoTries(day)).toBe(2);
    await clock.advance(13 * SECOND);
    expect(photoTries(day)).toBe(2);
  });
});

test("a step that fails keeps its photo back at first, but not for ever", async () => {
  const day = await openDay();
  day.platform.misbehave(faults.failing(), { when: toEvents });
  await closeStop(day);
  await day.clock.advance(MINUTE);
  expect(photoTries(day)).toBe(0);
  await day.clock.advance(5 * MINUTE);
  expect(photosAtPlatform(day)).toBe(1);
});

test("a step that the platform refuses shows that the sign-in holds again", async () => {
  const { clock, platform, enqueue, runtime, trip, stop } = await openDay();
  const end = platform.misbehave(faults.signedOut, { when: toEvents });
  await enqueue({ type: "stop.arrived", tripId: trip.id, stopId: stop.id });
  await clock.settle();
  expect(runtime.getSnapshot()).toMatchObject({ pending: [{}], syncFailed: true });
  end();
  platform.misbehave(faults.failing(422), { when: toEvents });
  await runtime.sync();
  expect(runtime.getSnapshot()).toMatchObject({ rejected: [{}], syncFailed: false });
});

test("in a dead zone, photos that wait make nobody try a step or load the trips more often", async () => {
  const day = await openDay();
  const { clock, platform, requests } = day;
  platform.misbehave(faults.silent);
  for (let photos = 0; photos < 5; photos += 1) await closeStop(day);
  await clock.advance(10 * MINUTE);
  const tries = requests.length;
  await clock.advance(60 * MINUTE);
  const countOf = (wanted: string) => requests.slice(tries).filter(({ path }) => path === wanted).length;
  expect(countOf("/v1/me/trip-events")).toBeLessThanOrEqual(12);
  expect(countOf("/v1/me/trips")).toBeLessThanOrEqual(120);
});

describe("a photo that is uploaded in vain", () => {
  test.each([
    ["photo store", isUpload],
    ["confirmation", toConfirmation],
  ])(
    "rests for longer and longer while the %s fails, whoever asks for it, until another one gets through",
    async (_what, when) => {
      const day = await openDay();
      const { app, clock, phone, platform, requests, runtime, release } = day;
      const uploads = () => requests.filter(({ path }) => path.startsWith("/storage/")).length;
      const end = platform.misbehave(faults.failing(), { when });
      await closeStop(day);
      await clock.advance(6 * SECOND);
      const shown = new Set<boolean>();
      runtime.subscribe(() => shown.add(runtime.getSnapshot().syncFailed));
      for (let looks = 0; looks < 12; looks += 1) {
        phone.setActive(false);
        await clock.advance(2 * MINUTE);
        phone.setActive(true);
        await clock.advance(MINUTE);
      }
      expect([uploads(), [...shown]]).toEqual([6, [true]]);

      release();
      await clock.advance(4 * SECOND);
      const next = app.driverRuntime(imran.sub);
      await clock.advance(MINUTE);
      expect([uploads(), next.getSnapshot().syncFailed]).toEqual([6, true]);

      end();
      await closeStop({ ...day, runtime: next });
      await clock.advance(6 * MINUTE);
      expect(photosAtPlatform(day)).toBe(2);
    },
  );

  test.each<[string, number, (day: Day) => unknown]>([
    [
      "its one lost confirmation, however many uploads have broken off",
      11 * MINUTE,
      async ({ clock, platform }) => {
        const end = platform.misbehave(faults.unreachable, { when: isUpload });
        await clock.advance(30 * MINUTE);
        end();
        platform.misbehave(faults.failing(), { when: toConfirmation, times: 1 });
      },
    ],
    [
      "the driver has sent it again after a refusal",
      SECOND,
      async ({ clock, platform, runtime }) => {
        platform.misbehave(faults.failing(422), { when: toConfirmation, times: 1 });
        await clock.advance(6 * SECOND);
        await runtime.retry(runtime.getSnapshot().rejected[0]!.id);
      },
    ],
    [
      "the phone's clock was set back",
      MINUTE,
      async ({ clock, platform }) => {
        const end = platform.misbehave(faults.failing(), { when: isUpload });
        await clock.advance(10 * MINUTE);
        end();
        clock.setBy(-2 * MINUTE);
      },
    ],
  ])("gets through soon after %s", async (_what, soon, happen) => {
    const day = await openDay();
    await closeStop(day);
    await happen(day);
    await day.clock.advance(soon);
    expect(photosAtPlatform(day)).toBe(1);
  });

  test("is uploaded hardly more often than others get through, if it is never confirmed", async () => {
    const day = await openDay();
    const { clock, platform, requests } = day;
    const { clientId } = await closeStop(day);
    platform.misbehave(faults.failing(), { when: toConfirmationOf(clientId) });
    for (let others = 0; others < 12; others += 1) {
      await clock.advance(12 * MINUTE);
      await closeStop(day);
    }
    await clock.advance(MINUTE);
    const uploads = requests.filter(({ path }) => path.endsWith(`/${clientId}.jpg`)).length;
    expect(photosAtPlatform(day)).toBe(12);
    expect(uploads).toBeLessThan(20);
  });

  test("is there 20 minutes after an outage of two hours, also if it is the last of four and its confirmation is lost once more", async () => {
    const day = await openDay();
    const { clock, platform } = day;
    const end = platform.misbehave(faults.failing(), { when: toConfirmation });
    for (let others = 0; others < 3; others += 1) await closeStop(day);
    const last = await closeStop(day);
    await clock.advance(120 * MINUTE);
    end();
    platform.misbehave(faults.failing(), { when: toConfirmationOf(last.clientId), times: 1 });
    await clock.advance(20 * MINUTE);
    expect(photosAtPlatform(day)).toBe(4);
  });
});

describe("on a weak network, where a photo leaves no room beside it", () => {
  test("steps and trips that have failed go ahead of the next photo, and follow the last one at once", async () => {
    const day = await openDay();
    const { clock, platform, enqueue, runtime, trip } = day;
    const arrive = (stop: number) =>
      enqueue({ type: "stop.arrived", tripId: trip.id, stopId: trip.stops[stop]!.id });
    const hasArrived = (stop: number) => platform.data.applied(trip.stops[stop]!.id).length > 0;
    const beforePhotos: unknown[] = [];
    const watch = (request: Request) => {
      if (isUpload(request)) beforePhotos.push([hasArrived(1), runtime.getSnapshot().loadError]);
      return false;
    };
    platform.misbehave(faults.silent, { when: watch });
    narrowUplink(day);
    await closeStop(day);
    await closeStop(day);
    await clock.advance(10 * SECOND);
    await arrive(1);
    void runtime.refresh();
    await clock.advance(MINUTE);
    expect(beforePhotos).toEqual([
      [false, null],
      [true, null],
    ]);

    await arrive(2);
    await clock.advance(40 * SECOND);
    expect([photosAtPlatform(day), hasArrived(2)]).toEqual([2, true]);
  });

  test("a step that has failed goes as soon as the photo beside it has run out of time", async () => {
    const day = await openDay();
    const { clock, platform, enqueue, trip } = day;
    platform.misbehave(faults.silent, { when: isUpload });
    await closeStop(day);
    await clock.advance(6 * SECOND);
    const end = platform.misbehave(faults.silent, { when: toEvents });
    await enqueue({ type: "stop.arrived", tripId: trip.id, stopId: trip.stops[1]!.id });
    await clock.advance(88 * SECOND);
    end();
    await clock.advance(2 * SECOND);
    expect(platform.data.applied(trip.stops[1]!.id)).toHaveLength(1);
  });
});

test.each<[string, number, (day: Day) => unknown]>([
  [
    "the server is in trouble",
    5,
    ({ platform }) => platform.misbehave(slowToFail(5 * SECOND), { when: toEvents }),
  ],
  ["there is no network", 0, ({ phone }) => phone.setOnline(false)],
  ["nothing is answered", 15, ({ platform }) => platform.misbehave(faults.silent)],
  [
    "nothing is answered and an earlier step still waits",
    30,
    async ({ platform, enqueue, trip, stop }) => {
      platform.misbehave(faults.silent);
      await enqueue({ type: "stop.arrived", tripId: trip.id, stopId: stop.id });
    },
  ],
])("beside a photo, when %s, a driver who wants to leave may try again after %i s", async (...row) => {
  const [, seconds, happen] = row;
  const day = await openDay({ person: salem });
  const { clock, platform, runtime } = day;
  const departure = await loadTruck(day);
  platform.misbehave(faults.slow(MINUTE), { when: isUpload });
  await closeStop(day);
  await clock.advance(10 * SECOND);
  await happen(day);
  const askedAt = clock.now();
  await expect(clock.until(runtime.confirmDeparture(departure))).rejects.toThrow();
  expect(Math.round((clock.now() - askedAt) / SECOND)).toBe(seconds);
});

test.each([500, 422])("a trial's log names each address that answers with %i", async (status) => {
  const { clock, platform, subject, until, trips, openApp } = createWorkDay(salem);
  const { tracking, delivering, db } = await openApp();
  const { newId, enqueue, refresh } = delivering.driverRuntime(subject);
  delivering.retainDriverRuntime();
  await until(tracking.recordDutyNoticeChoice(subject, "en", "read"));
  const log = jest.spyOn(console, "log").mockImplementation();
  process.env.EXPO_PUBLIC_TRIAL = "1";
  platform.misbehave(faults.failing(status));

  const { id: tripId, stops } = trips[0]!;
  const stop = { tripId, stopId: stops[0]!.id };
  const place = { lat: 24.7, lng: 46.7, accuracyM: null, capturedAt: null };
  const photo = { clientId: newId(), uri: "1.jpg", bytes: 9, stage: "loading" as const, ...stop, ...place };
  await until(enqueue({ photos: [{ photo, holdUntil: null }], events: [] }));
  await until(refresh());
  const body = makeEvent({ type: "stop.arrived", ...stop }, null, clock.now(), newId);
  await until(enqueue({ events: [{ body, holdUntil: null }] }));
  const fix = { ...place, recordedAt: clock.now(), accuracyMeters: 8 };
  await queueTripPosition(db, { subject, tripId } as TrackingGrant, newId(), fix);
  await until(tracking.startDriverDuty(subject, tripId, clock.now()));
  await until(tracking.flushTripPositions(subject));

  const said = inspect(log.mock.calls, { depth: 5 });
  delete process.env.EXPO_PUBLIC_TRIAL;
  log.mockRestore();
  const failed = [...said.matchAll(/HTTP \d+ for ([^\s?]+)/g)].map(([, address]) => address);
  expect([...new Set(failed)].sort()).toEqual([
    "/v1/me/driver-duty",
    "/v1/me/photos/upload-url",
    "/v1/me/trip-events",
    "/v1/me/trip-positions",
    "/v1/me/trips",
  ]);
});
