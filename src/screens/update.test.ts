import { readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { type PlatformData } from "../../standin/platform-data";
import { salesman, trial } from "../../standin/testing/open-platform";
import { createWholeApp, type WholeApp } from "../core/testing/whole-app";
import { pendingEvents, viewTrips, waiting } from "../driver/days";
import { createWorkingDriver } from "../driver/testing/working-driver";
import { openVisitDay } from "../visits/create";
import { createCrashPrompt, currentCrash } from "./driver/safety/crash-prompt";
import { openMyDay } from "./employee/tasks/open-my-day";
import { type World } from "./testing/person-at-work";
import { restorePhone, type StoredPhone, storePhone } from "./testing/stored-phone";

const SECOND = 1_000;
const MINUTE = 60 * SECOND;

/** What the last release has left on a phone in the middle of a day, and what became of it under that release. */
const LAST_RELEASE = join(__dirname, "testing/last-release.json");

/** They share one phone. The driver has it last, since the next sign-in would end the shift. */
const staff = {
  representative: { person: salesman, open: openVisits },
  driver: { person: trial, open: openTrip },
};
type Worker = (typeof staff)[keyof typeof staff];

test("an update of the app loses nothing that people have on their phones", async () => {
  const { phone, ...before } = JSON.parse(readFileSync(LAST_RELEASE, "utf8")) as { phone: StoredPhone };
  // A new column must be in `addedTrackingColumns` as well, or updated phones can't write to its table any more.
  expect(await misfits(phone)).toEqual([]);
  // What is missing here is lost on updated phones: the app must still read it as the last release has stored it.
  // Only what a change drops on purpose may go from the file, by hand.
  expect(await goOn(phone)).toMatchObject(before);
  if (process.env.RECORD_PHONES) await record();
});

async function record(): Promise<void> {
  const phone = await workOffline();
  const text = JSON.stringify({ phone, ...(await goOn(phone)) }, null, 1);
  // Each row and each record gets one line.
  writeFileSync(LAST_RELEASE, `${text.replace(/\n {4,}|\n {3}(?=[}\]])/g, "")}\n`);
}

/** A morning on which everybody works without a network, once the day is loaded. */
async function workOffline(): Promise<StoredPhone> {
  const world = createWholeApp();
  const { clock, phone } = world;
  const app = world.startApp();
  for (const { person, open } of Object.values(staff)) {
    phone.setOnline(true);
    await world.signIn(app, person);
    const screens = open(world, app);
    await clock.advance(SECOND);
    phone.setOnline(false);
    await screens.work();
  }
  return storePhone(phone, (await app.services.secure.readTokens())!);
}

const goOn = async (phone: StoredPhone) => ({
  representative: await goOnAs(staff.representative, phone),
  driver: await goOnAs(staff.driver, phone),
});

/** What somebody sees when the app starts on the stored phone, and what the platform gets of the work on it. */
async function goOnAs({ person, open }: Worker, stored: StoredPhone) {
  // The sign-in must be renewed, as after hours without a network. With the same seed, new records would get old ids.
  const world = createWholeApp({ seed: 2, tokenLifetimeMs: 5 * MINUTE });
  const { clock, phone, platform } = world;
  await restorePhone(phone, stored, world.identity.signIn(person));
  phone.setOnline(false);
  const app = world.startApp();
  await clock.advance(SECOND);
  expect(app.session.getState().status).toBe("signedIn");
  const screens = open(world, app);
  await clock.advance(SECOND);
  const shown = await screens.look();
  phone.setOnline(true);
  await clock.advance(MINUTE);
  await screens.saveForm();
  await clock.advance(5 * MINUTE);
  const text = JSON.stringify(stored);
  const sent = received(platform.data).filter(({ clientId }) => text.includes(clientId));
  return { shown, sent: Object.fromEntries(sent.map((record) => [record.clientId, record])) };
}

/** All that the platform has got from phones. */
function received({ events, photos, sales, duties, ...data }: PlatformData): { clientId: string }[] {
  return [
    ...[...events.values()].map(({ event }) => event),
    ...[...photos.values()].filter(({ confirmedAt }) => confirmedAt).map(({ request }) => request),
    // A visit that was under way ends only now.
    ...[...sales.visits.values()].map(({ visit }) => ({ ...visit, endedAt: undefined })),
    ...[...duties.values()].flatMap(({ transitions, positions }) => [...transitions, ...positions]),
    ...[data.noticeChoices, data.drivingEvents, data.distances, data.crashes].flatMap((shelf) => [
      ...shelf.values(),
    ]),
  ];
}

/** What the tables of an updated phone lack, or demand although the app doesn't write it any more. */
async function misfits(stored: StoredPhone): Promise<string[]> {
  const updated = createWholeApp();
  await restorePhone(updated.phone, stored, updated.identity.signIn(trial));
  const old = new Map(await readTables(updated));
  return (await readTables(createWholeApp())).flatMap(([name, parts]) => {
    const present = old.get(name) ?? [];
    const missing = parts.filter((part) => !present.includes(part));
    const demanded = present.filter((part) => !parts.includes(part) && /NOT NULL(?!.* DEFAULT)/.test(part));
    return [
      ...missing.map((part) => `${name} lacks "${part}"`),
      ...demanded.map((part) => `${name} still demands "${part}"`),
    ];
  });
}

/** The columns and constraints of each table, and what its indexes and triggers say. */
async function readTables({ startApp }: World): Promise<[name: string, parts: string[]][]> {
  const db = await startApp().services.getDb();
  const made = await db.all<{ name: string; sql: string }>(
    "SELECT name, sql FROM sqlite_master WHERE sql IS NOT NULL",
  );
  const partsOf = (sql: string) => sql.replace(/\)$/, "").replace(/\s+/g, " ").split(",");
  return made.map(({ name, sql }) => [name, partsOf(sql).map((part) => part.trim())]);
}

function openTrip({ clock, phone, until }: World, app: WholeApp) {
  const { sub } = trial;
  const { driver, tracking, phone: device } = app;
  const runtime = driver.driverRuntime(sub);
  driver.retainDriverRuntime();
  const prompt = createCrashPrompt({ subject: sub, tracking, ...device });
  prompt.start();
  const delivering = createWorkingDriver({ phone }, trial, () => 0);
  const deliver = () => until(delivering.work({ device }, runtime));
  return {
    /** Loads the truck, delivers to one customer, half fills the form of the next one and has an accident. */
    async work() {
      await until(tracking.recordDutyNoticeChoice(sub, "en", "read"));
      for (let step = 0; step < 8; step += 1) {
        await clock.advance(10 * SECOND);
        await deliver();
      }
      await until(delivering.undo({ device }, runtime));
      const { lat, lng } = phone.truck.state();
      phone.truck.drive([{ to: { lat: lat + 0.1, lng }, kmh: 60 }]);
      await clock.advance(30 * SECOND);
      phone.crash();
      await clock.advance(SECOND);
    },
    async look() {
      const { days, today, pending } = runtime.getSnapshot();
      const stops = viewTrips(days[today], pendingEvents(pending))?.flatMap((trip) => trip.stops) ?? [];
      const drafts = await Promise.all(stops.map(({ id }) => runtime.drafts.read(id, "deliver")));
      return {
        stops: stops.map(({ customerNameEn, status }) => `${customerNameEn}: ${status}`),
        waiting: waiting(pending),
        forms: drafts.map((draft) => draft && { ...draft.form, signature: draft.strokes }),
        shift: await until(tracking.dutyStatus(sub)),
        crash: currentCrash(prompt.getState())?.id,
      };
    },
    saveForm: deliver,
  };
}

function openVisits({ clock }: World, app: WholeApp) {
  const day = openVisitDay(app.services, app.session.getState().session!.accessToken);
  const tasks = openMyDay(app.services, salesman.sub);
  const leave = [day.mount(), tasks.mount()];
  void tasks.load();
  const saveForm = async () => {
    day.edit({ noFollowUp: true });
    await day.save();
  };
  return {
    /** Visits two customers, half fills the form of a third one and a reply to the manager. */
    async work() {
      for (const { customerNo, nameEn } of day.getState().plan!.items.slice(0, 3)) {
        if (day.getState().visit) await saveForm();
        await day.openCustomer(customerNo);
        await day.start({ withLocation: false });
        day.edit({ outcome: `${nameEn} wants a price list` });
        await clock.advance(10 * MINUTE);
      }
      tasks.editDraft(tasks.getState().list!.tasks[0]!.id, "On my way");
      await clock.advance(SECOND);
      leave.forEach((close) => close());
    },
    async look() {
      const { plan, pendingCount, visit, form } = day.getState();
      return {
        plan: plan?.items.map(({ customerNo }) => customerNo),
        waiting: pendingCount,
        visit: visit && { customer: visit.customer.customerNo, ...form },
        replies: tasks.getState().drafts,
      };
    },
    saveForm,
  };
}
