import { type TripEvent } from "@tarvo/domain/delivery/events";
import { faults } from "../../standin/misbehaviour";
import { type Person } from "../../standin/people";
import { createSeededRandom } from "../device/simulated/seeded-random";
import { pendingEvents, viewTrips } from "./days";
import { type DriverRuntime } from "./runtime";
import { type App, createField, type Field, imran, salem } from "./testing/field";
import { createWorkingDriver, type Deed } from "./testing/working-driver";

const MINUTE = 60_000;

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
    const doing = start().finally(() => {
      if (busy === doing) busy = null;
    });
    busy = doing;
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
    [5, "killed", start],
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
    if (random() < 0.4) for (let pause = below(120); pause > 0; pause -= 1) await Promise.resolve();
    else await clock.advance(random() < 0.8 ? below(8_000) : below(20 * MINUTE));
    if (!busy) expectNothingLost(field, runtime!, worker.deeds);
  }

  phone.setOnline(true);
  phone.setDiskFull(false);
  phone.setActive(true);
  for (const end of ends) end();
  for (worker of drivers) {
    await start();
    await clock.advance(30 * MINUTE);
    expectAgreement(field, runtime!, worker.driver, worker.deeds);
  }
}

/** Every saved step that the platform lacks still stands on the phone, where the driver can see it. */
function expectNothingLost({ platform }: Field, runtime: DriverRuntime, deeds: readonly Deed[]): void {
  const { ready, storageOk, pending, rejected } = runtime.getSnapshot();
  if (!ready || !storageOk) return;
  const shown = new Set(
    [...pendingEvents(pending), ...pendingEvents(rejected)].map(({ clientId }) => clientId),
  );
  const lost = deeds
    .filter(({ told }) => told === "saved")
    .flatMap(({ events }) => events)
    .filter(({ clientId }) => !shown.has(clientId) && !platform.books.events.has(clientId));
  expect(lost.map(label)).toEqual([]);
}

function expectAgreement(field: Field, runtime: DriverRuntime, driver: Person, deeds: readonly Deed[]): void {
  const { books } = field.platform;
  const { pending, rejected, days, loadError } = runtime.getSnapshot();
  expect(pending.map(({ id, lastError }) => `${id}: ${lastError}`)).toEqual([]);
  expect(loadError).toBeNull();
  const refused = new Set(pendingEvents(rejected).map(({ clientId }) => clientId));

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
  expect(ofDriver.map(({ event }) => label(event))).toEqual(saved.map(label));

  for (const event of saved) {
    if (event.type !== "stop.delivered" && event.type !== "stop.failed") continue;
    const status = books.findStop(event.stopId)?.stop.status;
    if (!refused.has(event.clientId)) expect(`stop.${status}`).toBe(event.type);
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
