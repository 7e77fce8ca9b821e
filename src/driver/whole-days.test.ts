import { rmSync } from "node:fs";
import { type TripEvent } from "@tarvo/domain/delivery/events";
import { mulberry32 } from "@tarvo/domain/purchasing/demand/statistics";
import { faults } from "../../standin/misbehaviour";
import {
  choose,
  type Happening,
  microtasks,
  playDays,
  troubles,
  turns,
} from "../../standin/testing/random-day";
import { pendingEvents, viewTrips } from "./days";
import { type DriverRuntime } from "./runtime";
import { type App, createField, type Field, imran, salem } from "./testing/field";
import { narrowUplink } from "./testing/narrow-uplink";
import { createWorkingDriver } from "./testing/working-driver";
import { isOpenStop, isOpenTrip } from "./trips";

const MINUTE = 60_000;

type Worker = ReturnType<typeof createWorkingDriver>;

/** `DAYS=300 FIRST_DAY=1000 npx jest whole-days` looks for more. */
test("whatever happens to phone and network, the platform's data says what the driver was told", async () => {
  await playDays(12, playDay);
}, 3_600_000);

/** How far somebody sets the clock; some of these jumps bring a hold back to life. */
const JUMPS = [20_000, MINUTE, 90_000, 60 * MINUTE, 26 * 60 * MINUTE];

/** Makes a step unreadable, as if a new release asked more of a step than the old one stored. */
const MAKE_UNREADABLE = `UPDATE driver_outbox SET payload = replace(payload, '"type":"', '"type":"former ')
  WHERE id = (SELECT min(id) FROM driver_outbox WHERE kind = 'driver.event')`;
const MAKE_READABLE = `UPDATE driver_outbox SET payload = replace(payload, 'former ', '')`;

async function playDay(seed: number, story: string[]): Promise<void> {
  const random = mulberry32(seed * 7919);
  const field = createField({ seed });
  const { clock, phone, platform } = field;
  const drivers = [imran, salem].map((person) => createWorkingDriver(field, person, random));
  const below = (limit: number) => Math.floor(random() * limit);
  const pick = <Item>(items: readonly Item[]) => items[below(items.length)]!;
  let worker = drivers[below(2)]!;
  let app: App;
  let runtime: DriverRuntime;
  let closeScreens = () => {};
  let busy: Promise<void> | null = null;
  /** Ends all trouble that still goes on. */
  const ends: (() => void)[] = [];

  async function start(): Promise<void> {
    busy = null;
    app = field.startApp();
    await app.signIn(worker.driver);
    openScreens();
  }
  function openScreens(): void {
    closeScreens();
    runtime = app.driverRuntime(worker.driver.sub);
    closeScreens = app.retainDriverRuntime();
  }
  function act(start: () => Promise<void>): void {
    if (busy) return;
    const doing = start()
      .catch(() => undefined)
      .finally(() => {
        if (busy === doing) busy = null;
      });
    busy = doing;
  }

  async function killDuring(doing: () => Promise<void>): Promise<void> {
    act(doing);
    await microtasks(below(400));
    await start();
  }
  /** Something is on its way to the server, and its answer takes long. */
  async function startSending(): Promise<void> {
    ends.push(platform.misbehave(faults.slow(below(20_000)), { times: 1 }));
    void runtime.sync(true);
    await turns(below(30));
  }
  async function lookAway(): Promise<void> {
    if (random() < 0.5) await startSending();
    closeScreens();
    await clock.advance(below(8_000));
    openScreens();
  }
  async function signInAgain(next: Worker): Promise<void> {
    if (random() < 0.5) await startSending();
    await app.signOut();
    worker = next;
    await app.signIn(worker.driver);
    openScreens();
  }

  const openTrips = () => platform.data.tripsOf(worker.driver.employeeCode!).filter(isOpenTrip);
  function skipStop(): void {
    const stop = openTrips()
      .flatMap(({ stops }) => stops)
      .find(isOpenStop);
    if (stop) stop.status = "skipped";
  }
  function withdrawTrip(): void {
    const [trip] = openTrips();
    if (!trip) return;
    const { publishedAt } = trip;
    const giveBack = () => void (trip.publishedAt = publishedAt);
    trip.publishedAt = null;
    ends.push(giveBack);
    clock.after(below(60) * MINUTE, giveBack);
  }

  const change = (sql: string) =>
    app
      .getDb()
      .then((db) => db.run(sql))
      .catch(() => undefined);
  async function update(sql: string): Promise<void> {
    await change(sql);
    await start();
    // Nobody closes a stop again in the millisecond in which he closed it before the update.
    await clock.advance(1);
  }

  const isUpload = ({ method }: Request) => method === "PUT";
  const isDeparture = () => field.requests.at(-1)!.body.includes("trip.started");
  const happenings: Happening[] = [
    [60, "work", () => act(() => worker.work(app, runtime))],
    [8, "undo", () => act(() => worker.undo(app, runtime))],
    [8, "offline", () => phone.setOnline(false)],
    [12, "online", () => phone.setOnline(true)],
    [4, "dead zone", () => phone.setDeadZone(true)],
    [8, "out of it", () => phone.setDeadZone(false)],
    [10, "trouble", () => ends.push(platform.misbehave(pick(troubles), { times: 1 + below(4) }))],
    [4, "disk full", () => phone.setDiskFull(true)],
    [8, "disk free", () => phone.setDiskFull(false)],
    [2, "clock set", () => clock.setBy((below(5) - 2) * 7 * MINUTE)],
    [2, "clock jumps", () => clock.setBy((random() < 0.5 ? -1 : 1) * pick(JUMPS))],
    [
      4,
      "slow uploads",
      () => ends.push(platform.misbehave(faults.slow(60_000), { when: isUpload, times: 4 })),
    ],
    [4, "no room beside a photo", () => ends.push(narrowUplink(field))],
    [4, "background", () => phone.setActive(false)],
    [8, "foreground", () => phone.setActive(true)],
    [
      4,
      "departure unheard",
      () => ends.push(platform.misbehave(faults.cutOff, { when: isDeparture, times: 2 })),
    ],
    [2, "dispatch skips a stop", skipStop],
    [2, "dispatch withdraws a trip", withdrawTrip],
    [4, "refused steps", () => act(() => worker.settleRefused(runtime))],
    [4, "killed", start],
    [4, "killed while saving", () => killDuring(() => worker.work(app, runtime))],
    [1, "killed while taking back", () => killDuring(() => worker.undo(app, runtime))],
    [4, "screens closed", lookAway],
    [1, "signed in again", () => signInAgain(worker)],
    [3, "other driver", () => signInAgain(drivers.find((driver) => driver !== worker)!)],
    [2, "an update can't read a step", () => update(MAKE_UNREADABLE)],
    [2, "an update reads all steps", () => update(MAKE_READABLE)],
  ];
  await start();
  await clock.advance(100);
  for (let turn = 0; turn < 120; turn += 1) {
    const [, name, happen] = choose(happenings, random);
    story.push(`${new Date(clock.now()).toISOString()} ${name}`);

    await happen();
    // Some things happen between two steps of a save or of an exchange.
    const pause = random();
    if (pause < 0.2) await microtasks(below(150));
    else if (pause < 0.4) await turns(below(8));
    else await clock.advance(pause < 0.9 ? below(8_000) : below(20 * MINUTE));
    if (!busy) expectNothingLost(field, runtime!, worker);
  }

  phone.setOnline(true);
  phone.setDeadZone(false);
  phone.setDiskFull(false);
  phone.setActive(true);
  for (const end of ends) end();
  await clock.settle();
  await change(MAKE_READABLE);
  for (worker of drivers) {
    await start();
    await clock.advance(10 * MINUTE);
    await worker.settleRefused(runtime!, 1);
    await clock.advance(10 * MINUTE);
    await worker.settleRefused(runtime!, 0);
    await clock.advance(10 * MINUTE);
    expectAgreement(field, runtime!, worker);
  }
  phone.kill();
  rmSync(phone.folder, { recursive: true });
}

/** Checks that every saved step which the platform lacks is still on the phone, where the driver can see it. */
function expectNothingLost({ platform }: Field, runtime: DriverRuntime, { deeds, givenUp }: Worker): void {
  const { ready, storageOk, pending, rejected, unreadable, days } = runtime.getSnapshot();
  if (!ready || !storageOk) return;
  expect(rejected.filter(({ lastError }) => lastError?.startsWith("photo_missing"))).toEqual([]);
  const shown = new Set(
    [...pendingEvents(pending), ...pendingEvents(rejected)].map(({ clientId }) => clientId),
  );
  const lost = deeds
    .filter(({ told }) => told === "saved")
    .flatMap(({ events }) => events)
    .filter(({ clientId }) => !shown.has(clientId) && !givenUp.has(clientId))
    .filter(({ clientId }) => !platform.data.events.has(clientId));
  if (lost.length > unreadable) expect(lost.map(label)).toEqual([]);
  if (unreadable > 0) return;

  const refused = new Set(pendingEvents(rejected).map(({ clientId }) => clientId));
  const trips = Object.values(days).flatMap((day) => viewTrips(day, pendingEvents(pending)) ?? []);
  const served = trips.filter(isOpenTrip).flatMap(({ stops }) => stops);
  const openStops = new Set(served.filter(isOpenStop).map(({ id }) => id));
  const reopened = deeds
    .filter(({ told }) => told === "saved")
    .flatMap(({ events }) => events)
    .filter((event) => event.type === "stop.delivered" || event.type === "stop.failed")
    .filter(({ clientId }) => !refused.has(clientId) && !givenUp.has(clientId))
    .filter(({ stopId }) => openStops.has(stopId));
  expect(reopened.map(label)).toEqual([]);
}

function expectAgreement(field: Field, runtime: DriverRuntime, worker: Worker): void {
  const { driver, deeds, refused, givenUp } = worker;
  const { data } = field.platform;
  const { storageOk, pending, rejected, unreadable, days, loadError } = runtime.getSnapshot();
  expect(storageOk).toBe(true);
  expect(pending.map(({ id, lastError }) => `${id}: ${lastError}`)).toEqual([]);
  expect(loadError).toBeNull();
  expect([rejected, unreadable]).toEqual([[], 0]);

  // A photo of a closing that was taken back may leave all the same, if the reopened form was saved with it.
  const mayLeave = new Set(
    deeds
      .filter(({ told }) => told === "saved" || told === "unknown")
      .flatMap(({ photos }) => photos.map(({ clientId }) => clientId)),
  );
  const strays = deeds
    .flatMap(({ photos }) => photos.map(({ clientId }) => clientId))
    .filter((id) => !mayLeave.has(id) && data.photos.has(id));
  expect(strays).toEqual([]);

  const known = new Set<string>();
  for (const { told, events, photos } of deeds) {
    const stored = events.filter(({ clientId }) => data.events.has(clientId));
    for (const { clientId } of stored) known.add(clientId);
    const missing = events.filter((event) => !stored.includes(event) && !givenUp.has(event.clientId));
    const unconfirmed = photos.filter(
      ({ clientId }) => !data.photos.get(clientId)?.confirmedAt && !givenUp.has(clientId),
    );
    // An arrival that goes ahead of a closing may have left before that was taken back.
    const core = events.length === 1 ? events : events.filter(({ type }) => type !== "stop.arrived");
    const gone = core.filter((event) => missing.includes(event));
    if (told === "saved") expect([missing.map(label), unconfirmed]).toEqual([[], []]);
    if (told === "not saved") expect(stored.map(label)).toEqual([]);
    if (told === "taken back") expect(gone.map(label)).toEqual(core.map(label));
    if (told === "unknown") expect([0, core.length]).toContain(gone.length);
    for (const event of stored) {
      const entry = data.events.get(event.clientId)!;
      // A clock that is far too fast doesn't date a departure.
      const { occurredAt } = event.type === "trip.started" ? entry.event : event;
      expect([entry.driver, entry.event]).toEqual([driver.employeeCode, { ...event, occurredAt }]);
    }
  }
  const ofDriver = [...data.events.values()].filter((entry) => entry.driver === driver.employeeCode);
  expect(
    ofDriver
      .map(({ event }) => event)
      .filter(({ clientId }) => !known.has(clientId))
      .map(label),
  ).toEqual([]);

  const saved = deeds.flatMap(({ events }) => events).filter(({ clientId }) => known.has(clientId));
  // A finish that waits for a refused step lets the next trip go ahead, and steps tried again come late.
  for (const { id } of data.tripsOf(driver.employeeCode!)) {
    const ofTrip = ({ tripId, clientId }: TripEvent) => tripId === id && !refused.has(clientId);
    const arrived = ofDriver.map(({ event }) => event).filter(ofTrip);
    expect(arrived.map(label)).toEqual(saved.filter(ofTrip).map(label));
  }

  for (const event of saved) {
    if (event.type !== "stop.delivered" && event.type !== "stop.failed") continue;
    const status = data.findStop(event.stopId)?.stop.status;
    if (!givenUp.has(event.clientId)) expect(`stop.${status}`).toBe(event.type);
  }
  for (const day of Object.values(days)) {
    for (const trip of viewTrips(day, [])!) {
      const kept = data.trips.find(({ id }) => id === trip.id)!;
      expect(trip.stops.map(({ status }) => status)).toEqual(kept.stops.map(({ status }) => status));
    }
  }
}

function label({ type, clientId }: TripEvent): string {
  return `${type} ${clientId.slice(0, 8)}`;
}
