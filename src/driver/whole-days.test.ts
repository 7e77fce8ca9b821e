import { type TripEvent } from "@tarvo/domain/delivery/events";
import { faults } from "../../standin/misbehaviour";
import { createSeededRandom } from "../device/simulated/seeded-random";
import { pendingEvents, viewTrips } from "./days";
import { type DriverRuntime } from "./runtime";
import { type App, createField, type Field, imran, salem } from "./testing/field";
import { createWorkingDriver } from "./testing/working-driver";
import { isOpenStop, isOpenTrip } from "./trips";

const MINUTE = 60_000;

type Worker = ReturnType<typeof createWorkingDriver>;
const microtasks = async (count: number) => {
  for (let left = count; left > 0; left -= 1) await Promise.resolve();
};
const nextTurn = () => new Promise((resolve) => setImmediate(resolve));

/** `DAYS=300 FIRST_DAY=1000 npx jest whole-days` looks for more. */
const days = Number(process.env.DAYS ?? 12);
const firstDay = Number(process.env.FIRST_DAY ?? 1);

test("whatever happens to phone and network, the platform's books say what the driver was told", async () => {
  for (let seed = firstDay; seed < firstDay + days; seed += 1) {
    const story: string[] = [];
    try {
      await playDay(seed, story);
    } catch (error) {
      const reason = error instanceof Error ? error.stack : String(error);
      throw new Error(`Day ${seed}: ${reason}\n${story.join("\n")}`);
    }
  }
}, 3_600_000);

async function playDay(seed: number, story: string[]): Promise<void> {
  const random = createSeededRandom(seed * 7919);
  const field = createField({ seed });
  const { clock, phone, platform } = field;
  const drivers = [imran, salem].map((person) => createWorkingDriver(field, person, random));
  const below = (limit: number) => Math.floor(random() * limit);
  const pick = <Item>(items: readonly Item[]) => items[below(items.length)]!;
  let worker = drivers[below(2)]!;
  let app: App;
  let runtime: DriverRuntime;
  let busy: Promise<void> | null = null;

  async function start(): Promise<void> {
    busy = null;
    app = field.startApp();
    await app.signIn(worker.driver);
    openScreens();
  }
  function openScreens(): void {
    runtime = app.driverRuntime(worker.driver.sub);
    app.retainDriverRuntime();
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
  function skipStop(): void {
    const trips = platform.books.tripsOf(worker.driver.employeeCode!).filter(isOpenTrip);
    const stop = trips.flatMap(({ stops }) => stops).find(isOpenStop);
    if (stop) stop.status = "skipped";
  }

  const ends: (() => void)[] = [];
  const troubles = [
    faults.failing(),
    faults.failing(502),
    faults.cutOff,
    faults.unreachable,
    faults.silent,
    faults.slow(20_000),
    faults.signedOut,
    faults.busy(40),
    faults.waking(7),
    faults.blocked,
  ];
  const happenings: [weight: number, name: string, happen: () => unknown][] = [
    [60, "work", () => act(() => worker.work(app, runtime))],
    [8, "undo", () => act(() => worker.undo(app, runtime))],
    [8, "offline", () => phone.setOnline(false)],
    [12, "online", () => phone.setOnline(true)],
    [10, "trouble", () => ends.push(platform.misbehave(pick(troubles), { times: 1 + below(4) }))],
    [4, "disk full", () => phone.setDiskFull(true)],
    [8, "disk free", () => phone.setDiskFull(false)],
    [2, "clock set", () => clock.setBy((below(5) - 2) * 7 * MINUTE)],
    [4, "background", () => phone.setActive(false)],
    [8, "foreground", () => phone.setActive(true)],
    [2, "dispatch skips a stop", skipStop],
    [4, "refused steps", () => act(() => worker.settleRefused(runtime))],
    [4, "killed", start],
    [4, "killed while saving", () => killDuring(() => worker.work(app, runtime))],
    [1, "killed while taking back", () => killDuring(() => worker.undo(app, runtime))],
    [
      2,
      "other driver",
      async () => {
        await app.signOut();
        worker = drivers.find((driver) => driver !== worker)!;
        await app.signIn(worker.driver);
        openScreens();
      },
    ],
  ];
  const weights = happenings.reduce((sum, [weight]) => sum + weight, 0);
  const nextHappening = () => {
    let left = random() * weights;
    return happenings.find(([weight]) => (left -= weight) < 0)!;
  };

  await start();
  await clock.advance(100);
  for (let turn = 0; turn < 120; turn += 1) {
    const [, name, happen] = nextHappening();
    story.push(`${new Date(clock.now()).toISOString()} ${name}`);

    await happen();
    // Some things happen between two steps of a save or of an exchange.
    const pause = random();
    if (pause < 0.2) await microtasks(below(150));
    else if (pause < 0.4) for (let turns = below(8); turns > 0; turns -= 1) await nextTurn();
    else await clock.advance(pause < 0.9 ? below(8_000) : below(20 * MINUTE));
    if (!busy) expectNothingLost(field, runtime!, worker);
  }

  phone.setOnline(true);
  phone.setDiskFull(false);
  phone.setActive(true);
  for (const end of ends) end();
  for (worker of drivers) {
    await start();
    await clock.advance(10 * MINUTE);
    await worker.settleRefused(runtime!, 0);
    await clock.advance(10 * MINUTE);
    expectAgreement(field, runtime!, worker);
  }
}

/** Every saved step that the platform lacks still stands on the phone, where the driver can see it. */
function expectNothingLost({ platform }: Field, runtime: DriverRuntime, { deeds, givenUp }: Worker): void {
  const { ready, storageOk, pending, rejected, days } = runtime.getSnapshot();
  if (!ready || !storageOk) return;
  const shown = new Set(
    [...pendingEvents(pending), ...pendingEvents(rejected)].map(({ clientId }) => clientId),
  );
  const lost = deeds
    .filter(({ told }) => told === "saved")
    .flatMap(({ events }) => events)
    .filter(({ clientId }) => !shown.has(clientId) && !platform.books.events.has(clientId));
  expect(lost.map(label)).toEqual([]);

  const refused = new Set(pendingEvents(rejected).map(({ clientId }) => clientId));
  const trips = Object.values(days).flatMap((day) => viewTrips(day, pendingEvents(pending)) ?? []);
  const openStops = new Set(trips.flatMap(({ stops }) => stops.filter(isOpenStop)).map(({ id }) => id));
  const reopened = deeds
    .filter(({ told }) => told === "saved")
    .flatMap(({ events }) => events)
    .filter((event) => event.type === "stop.delivered" || event.type === "stop.failed")
    .filter(({ clientId }) => !refused.has(clientId) && !givenUp.has(clientId))
    .filter(({ stopId }) => openStops.has(stopId));
  expect(reopened.map(label)).toEqual([]);
}

function expectAgreement(field: Field, runtime: DriverRuntime, { driver, deeds, givenUp }: Worker): void {
  const { books } = field.platform;
  const { pending, rejected, days, loadError } = runtime.getSnapshot();
  expect(pending.map(({ id, lastError }) => `${id}: ${lastError}`)).toEqual([]);
  expect(loadError).toBeNull();
  expect(rejected).toEqual([]);

  const known = new Set<string>();
  for (const { told, events, photos } of deeds) {
    const stored = events.filter(({ clientId }) => books.events.has(clientId));
    const confirmed = photos.filter(({ clientId }) => books.photos.get(clientId)?.confirmedAt);
    for (const { clientId } of stored) known.add(clientId);
    if (told === "saved") {
      expect(stored.map(label)).toEqual(events.map(label));
      expect(confirmed.map(({ clientId }) => clientId)).toEqual(photos.map(({ clientId }) => clientId));
    }
    if (told === "not saved" || told === "taken back") expect(stored.map(label)).toEqual([]);
    if (told === "unknown") expect([0, events.length]).toContain(stored.length);
    for (const event of stored) {
      expect(books.events.get(event.clientId)).toMatchObject({ driver: driver.employeeCode, event });
    }
  }
  const ofDriver = [...books.events.values()].filter((entry) => entry.driver === driver.employeeCode);
  expect(
    ofDriver
      .map(({ event }) => event)
      .filter(({ clientId }) => !known.has(clientId))
      .map(label),
  ).toEqual([]);

  const saved = deeds.flatMap(({ events }) => events).filter(({ clientId }) => known.has(clientId));
  // A finish that waits for a refused step lets the next trip go ahead.
  for (const { id } of books.tripsOf(driver.employeeCode!)) {
    const ofTrip = ({ tripId }: TripEvent) => tripId === id;
    const arrived = ofDriver.map(({ event }) => event).filter(ofTrip);
    expect(arrived.map(label)).toEqual(saved.filter(ofTrip).map(label));
  }

  for (const event of saved) {
    if (event.type !== "stop.delivered" && event.type !== "stop.failed") continue;
    const status = books.findStop(event.stopId)?.stop.status;
    if (!givenUp.has(event.clientId)) expect(`stop.${status}`).toBe(event.type);
  }
  for (const day of Object.values(days)) {
    for (const trip of viewTrips(day, [])!) {
      const kept = books.trips.find(({ id }) => id === trip.id)!;
      expect(trip.stops.map(({ status }) => status)).toEqual(kept.stops.map(({ status }) => status));
    }
  }
}

function label({ type, clientId }: TripEvent): string {
  return `${type} ${clientId.slice(0, 8)}`;
}
