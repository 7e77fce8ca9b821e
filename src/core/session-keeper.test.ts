import { readdirSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { faults } from "../../standin/misbehaviour";
import { people, type Person } from "../../standin/people";
import { createPhotoFiles } from "../driver/photo-files";
import { writeTrips } from "../services/platform/trips-cache";
import { createSqliteKv } from "../services/sql/key-value";
import { createWholeApp, type WholeApp } from "./testing/whole-app";

const named = (name: string): Person => ({ ...people.find(({ nameEn }) => nameEn === name)! });
const HOUR = 3_600_000;
type World = ReturnType<typeof createWholeApp>;

/** The app of a driver who has just signed in, with the day's trips. */
async function openDay(name: string) {
  const world = createWholeApp();
  const app = world.startApp();
  const driver = named(name);
  await world.signIn(app, driver);
  const runtime = app.driver.driverRuntime(driver.sub);
  await world.clock.advance(5_000);
  return { world, app, driver, runtime };
}

test("a sign-in outlives a restart but not a new installation", async () => {
  const world = createWholeApp();
  const first = world.startApp();
  await world.clock.advance(1_000);
  expect(first.session.getState()).toMatchObject({ status: "signedOut", session: null, signInEnded: false });
  await world.signIn(first, named("Salem Alharbi"));

  const second = world.startApp();
  expect(second.session.getState().status).toBe("loading");
  await world.clock.advance(1_000);
  expect(second.session.getState()).toMatchObject({ status: "signedIn", session: { roles: ["driver"] } });

  await createSqliteKv(await second.services.getDb()).set("app:installed", "");
  const reinstalled = world.startApp();
  await world.clock.advance(1_000);
  expect(reinstalled.session.getState().status).toBe("signedOut");
  expect(await reinstalled.services.secure.readTokens()).toBeNull();
});

test("a sign-in that fails half way leaves nobody signed in, also after a restart", async () => {
  const world = createWholeApp();
  const app = world.startApp();
  await world.clock.advance(1_000);
  await world.signIn(app, named("Salem Alharbi"));
  await world.until(app.session.signOut());
  world.phone.setDiskFull(true);
  await expect(world.signIn(app, named("Salem Alharbi"))).rejects.toThrow();
  world.phone.setDiskFull(false);
  expect(app.session.getState().status).toBe("signedOut");
  const next = world.startApp();
  await world.clock.advance(1_000);
  expect(next.session.getState().status).toBe("signedOut");
});

test("a driver whose role comes back with a renewed token may start duties again", async () => {
  const world = createWholeApp();
  const app = world.startApp();
  await world.clock.advance(1_000);
  const salem = named("Salem Alharbi");
  await world.signIn(app, salem);
  const mayTrack = () => app.tracking.sessionAllowsDuty(salem.sub);
  const renew = async (role: Person["role"]) => {
    salem.role = role;
    await world.clock.advance(HOUR);
    await world.until(app.services.accessToken());
    await world.clock.advance(10_000);
    expect(app.session.getState().session?.roles).toEqual([role]);
  };
  expect(await mayTrack()).toBe(true);
  await renew("salesman");
  expect(await mayTrack()).toBe(false);
  await renew("driver");
  expect(await mayTrack()).toBe(true);
});

test("a driver who closes the app in the middle of signing out is still signed in, and may work", async () => {
  const world = createWholeApp();
  const app = world.startApp();
  const salem = named("Salem Alharbi");
  await world.signIn(app, salem);
  await world.clock.advance(5_000);
  await world.until(app.tracking.recordDutyNoticeChoice(salem.sub, "en", "read"));
  world.phone.location.notice = 600;
  await world.until(app.tracking.startDriverDuty(salem.sub));

  world.platform.misbehave(faults.silent);
  void app.session.signOut();
  await world.clock.advance(500);
  const next = world.startApp();
  await world.clock.advance(20_000);
  expect(next.session.getState().status).toBe("signedIn");
  expect(await next.tracking.sessionAllowsDuty(salem.sub)).toBe(true);
});

test.each([
  ["ended by itself", true, "the visit"],
  ["is still good", false, null],
])("a sales representative whose sign-in %s and who signs out", async (_case, ended, kept) => {
  const world = createWholeApp();
  const app = world.startApp();
  await world.clock.advance(1_000);
  const fahad = named("Fahad Alqahtani");
  await world.signIn(app, fahad);
  const kv = createSqliteKv(await app.services.getDb());
  const draft = `salesman:${fahad.sub}:draft`;
  await kv.set(draft, "the visit");
  await kv.set(`salesman:${fahad.sub}:plan`, "names");
  if (ended) {
    const { refreshToken } = (await app.services.secure.readTokens())!;
    await app.services.renewal.revoke(refreshToken!);
    await world.clock.advance(2 * HOUR);
    await world.until(app.services.accessToken());
    expect(app.session.getState()).toMatchObject({ status: "signedIn", signInEnded: true });
  }
  await world.until(app.session.signOut());
  expect(app.session.getState()).toMatchObject({ status: "signedOut", session: null, signInEnded: false });
  expect(await kv.get(draft)).toBe(kept);
  expect(await kv.get(`salesman:${fahad.sub}:plan`)).toBeNull();
  expect(await app.services.secure.readTokens()).toBeNull();
});

test("a sales representative whom a full phone can't sign out keeps the visit in progress", async () => {
  const world = createWholeApp();
  const app = world.startApp();
  const fahad = named("Fahad Alqahtani");
  await world.signIn(app, fahad);
  const kv = createSqliteKv(await app.services.getDb());
  await kv.set(`salesman:${fahad.sub}:draft`, "the visit");
  world.phone.setKeyStoreFull(true);
  await world.until(app.session.signOut());
  expect(app.session.getState().status).toBe("signedIn");
  expect(await kv.get(`salesman:${fahad.sub}:draft`)).toBe("the visit");
});

test("a visit in progress that an unfinished sign-out has left goes a week after it began", async () => {
  const world = createWholeApp();
  const app = world.startApp();
  await world.signIn(app, named("Fahad Alqahtani"));
  const draft = "salesman:fahad:draft";
  const startedAt = new Date(world.clock.now()).toISOString();
  await createSqliteKv(await app.services.getDb()).set(draft, JSON.stringify({ arrival: { startedAt } }));
  await app.services.secure.clearTokens();
  const isLeft = async (days: number) => {
    await world.clock.advance(days * 24 * HOUR);
    const { services, session } = world.startApp();
    await world.clock.advance(1_000);
    expect(session.getState().status).toBe("signedOut");
    return (await createSqliteKv(await services.getDb()).get(draft)) !== null;
  };
  expect(await isLeft(6)).toBe(true);
  expect(await isLeft(1)).toBe(false);
});

test("a driver's customers stand in no file of the phone after the sign-out", async () => {
  const { world, app, driver: salem } = await openDay("Salem Alharbi");
  const files = () => readdirSync(world.phone.folder).map((name) => join(world.phone.folder, name));
  const customer = world.platform.data.tripsOf(salem.employeeCode!)[0]!.stops[0]!.customerName!;
  const naming = () => files().filter((file) => readFileSync(file).includes(customer));
  expect(naming()).not.toEqual([]);
  await world.until(app.session.signOut());
  expect(naming()).toEqual([]);
});

function takePhoto({ phone }: World, { services }: WholeApp, clientId: string) {
  return createPhotoFiles(services.phone).storePhoto(phone.files.capture(new Uint8Array(9)), clientId);
}

test("a day after the sign-out nothing is left of an open form, but all of what waits to be sent", async () => {
  const { world, app, runtime } = await openDay("Imran Khan");
  world.phone.setOnline(false);
  const ids = { tripId: "trip", stopId: "stop" };
  const capturedAt = new Date(world.clock.now()).toISOString();
  const photo = async (clientId: string) => ({
    clientId,
    ...(await takePhoto(world, app, clientId)),
    capturedAt,
  });
  const shots = [await photo("form")];
  const form = { reason: "" as const, note: "Saad" };
  await runtime.drafts.write({ kind: "fail", ...ids, updatedAt: "", form, shots, strokes: null });
  const place = { lat: null, lng: null, accuracyM: null };
  const waiting = { ...(await photo("waiting")), ...ids, ...place, stage: "failure" as const };
  await runtime.enqueue({ photos: [{ photo: waiting, holdUntil: null }], events: [] });
  await world.until(app.session.signOut());

  const left = async (hours: number) => {
    await world.clock.advance(hours * HOUR);
    const { services } = world.startApp();
    await world.clock.advance(1_000);
    const forms = await (await services.getDb()).all("SELECT 1 FROM kv WHERE value LIKE '%Saad%'");
    return [forms.length, ...world.phone.files.names("driver")];
  };
  expect(await left(23)).toEqual([1, "form.jpg", "waiting.jpg"]);
  expect(await left(2)).toEqual([0, "waiting.jpg"]);
});

test.each([
  ["behind", -48],
  ["ahead", 48],
])(
  "a form begun without a network on a phone two days %s stays, also when its clock is set right",
  async (_where, hours) => {
    const { world, driver } = await openDay("Imran Khan");
    const { clock, phone } = world;
    phone.setOnline(false);
    clock.setBy(hours * HOUR);
    const runtime = world.startApp().driver.driverRuntime(driver.sub);
    await clock.advance(5_000);
    const form = { reason: "" as const, note: "Saad" };
    const draft = { tripId: "trip", stopId: "stop", updatedAt: "", form, shots: [], strokes: null };
    await runtime.drafts.write({ kind: "fail", ...draft });
    phone.setOnline(true);
    await clock.advance(60_000);
    expect(await runtime.drafts.read("stop", "fail")).toMatchObject({ form });
    clock.setBy(-hours * HOUR);
    const next = world.startApp().driver.driverRuntime(driver.sub);
    await clock.advance(60_000);
    expect(await next.drafts.read("stop", "fail")).toMatchObject({ form });
  },
);

test("pictures that no form took over go with the next start, the one that a form waits for with the sign-out", async () => {
  const world = createWholeApp();
  const { camera, files } = world.phone;
  const app = world.startApp();
  await world.signIn(app, named("Imran Khan"));
  const dropped = await app.phone.camera.takePicture("photo 1", "stop 1");
  camera.endsApp = true;
  void app.phone.camera.takePicture("photo 2", "stop 2");
  const next = world.startApp();
  await world.clock.advance(1_000);
  const awaited = await next.phone.camera.leftPicture("stop 2");
  expect([await files.port.size(dropped!), await files.port.size(awaited!.uri)]).toEqual([null, 1]);
  await world.until(next.session.signOut());
  expect(await files.port.size(awaited!.uri)).toBeNull();
});

test("a damaged database signs no driver out, costs no photo, and goes with the sign-out", async () => {
  const { world, app, driver: salem } = await openDay("Salem Alharbi");
  await takePhoto(world, app, "of-a-step");
  world.phone.kill();
  world.phone.setActive(true);
  const files = () => readdirSync(world.phone.folder);
  for (const name of files()) writeFileSync(join(world.phone.folder, name), "x".repeat(50_000));

  const next = world.startApp();
  await world.clock.advance(5_000);
  expect(next.session.getState().status).toBe("signedIn");
  const runtime = next.driver.driverRuntime(salem.sub);
  expect(runtime.getSnapshot()).toMatchObject({ storageOk: true, loadError: null, damaged: true });
  await runtime.closeDamage();
  await world.clock.advance(2 * HOUR);
  await runtime.refresh();
  const last = world.startApp();
  await world.clock.advance(5_000);
  expect(last.driver.driverRuntime(salem.sub).getSnapshot().damaged).toBe(false);
  expect(world.phone.files.names("driver")).toHaveLength(1);
  expect(files()).toContainEqual(expect.stringContaining("damaged"));
  await world.until(last.session.signOut());
  expect(files()).not.toContainEqual(expect.stringContaining("damaged"));
});

test("a driver can't leave a phone that is too full to forget the sign-in, and goes on until it can", async () => {
  const { world, app, driver: salem, runtime } = await openDay("Salem Alharbi");
  app.driver.retainDriverRuntime();
  const tokens = (await app.services.secure.readTokens())!;
  world.phone.setDiskFull(true);
  world.phone.setKeyStoreFull(true);
  await world.until(app.session.signOut());
  await world.clock.advance(5_000);
  expect(app.session.getState()).toMatchObject({ status: "signedIn", failedSignOuts: 1 });
  const { days, today, loadError } = runtime.getSnapshot();
  expect([days[today]?.data.trips.length, loadError]).toEqual([2, null]);
  expect(world.requests.filter(({ path }) => path === "/oauth2/revoke")).toMatchObject([
    { body: expect.stringContaining(tokens.refreshToken!) },
  ]);

  world.phone.setActive(false);
  world.phone.setDiskFull(false);
  world.phone.setActive(true);
  await world.clock.advance(1_000);
  expect(await app.tracking.sessionAllowsDuty(salem.sub)).toBe(true);
  await world.until(app.session.signOut());
  expect(app.session.getState()).toMatchObject({ status: "signedIn", failedSignOuts: 2 });
  expect(await app.tracking.sessionAllowsDuty(salem.sub)).toBe(true);
  expect(world.logoutPages.opened).toBe(0);

  world.phone.setKeyStoreFull(false);
  await world.until(app.session.signOut());
  expect(app.session.getState().status).toBe("signedOut");
  expect(await world.startApp().services.secure.readTokens()).toBeNull();
});

test("what a full disk kept at the sign-out goes with the next start that knows of nobody", async () => {
  const { world, app } = await openDay("Salem Alharbi");
  const kv = createSqliteKv(await app.services.getDb());
  const left = ["salesman:a:plan", "salesman:a:draft", "app:damage"];
  for (const key of left) await kv.set(key, "{}");
  world.phone.setDiskFull(true);
  await world.until(app.session.signOut());
  world.phone.setDiskFull(false);
  const setAside = join(world.phone.folder, "damaged-read.db");
  writeFileSync(setAside, "customers");

  const kept = async ({ services }: WholeApp) => {
    const db = await services.getDb();
    const rows = await db.all<{ key: string }>(
      "SELECT key FROM kv WHERE value = '{}' OR key LIKE '%:trips:%'",
    );
    const files = readdirSync(world.phone.folder).filter((name) => name.includes("damaged"));
    return [...rows.map(({ key }) => key), ...files];
  };
  const process = world.phone.restart();
  const get = () => Promise.reject(new Error("The key store is busy"));
  const blind = world.loadApp({ ...process, secureStore: { ...process.secureStore, get } });
  blind.session.start();
  await world.clock.advance(1_000);
  expect(blind.session.getState().status).toBe("signedOut");
  expect((await kept(blind)).length).toBeGreaterThan(left.length + 1);

  const next = world.startApp();
  await world.clock.advance(1_000);
  expect((await kept(next)).sort()).toEqual(left.slice(1).sort());
});

test.each<[string, (world: World, app: WholeApp) => Promise<unknown>]>([
  ["signs out", (_world, app) => app.session.signOut()],
  ["leaves the phone to the next driver", (world, app) => world.signIn(app, named("Salem Alharbi"))],
])("a driver who %s shares no position any more, though the app is put away", async (_how, leave) => {
  const { world, app, driver, runtime } = await openDay("Imran Khan");
  const { phone, platform, until } = world;
  const trip = platform.data.tripsOn(driver.employeeCode!, "2026-03-02")[0]!;
  Object.assign(trip, { status: "in_progress", startedAt: new Date(world.clock.now()).toISOString() });
  await until(runtime.refresh());
  const texts = { notificationTitle: "Sharing", notificationBody: "Open the trip to stop" };
  expect(await until(app.tracking.startTripTracking({ subject: driver.sub, trip, ...texts }))).toBe(
    "started",
  );
  const leaving = leave(world, app);
  phone.setActive(false);
  await until(leaving);
  expect(phone.location.updates()).toBeNull();
});

test("a location service that hangs keeps nobody from signing in or out", async () => {
  const world = createWholeApp();
  const app = world.startApp();
  world.phone.faults.set("stopUpdates", "hang");
  await world.signIn(app, named("Salem Alharbi"));
  expect(app.session.getState().status).toBe("signedIn");
  await world.until(app.session.signOut());
  expect(app.session.getState().status).toBe("signedOut");
});

test("a double tap on the way out signs out once", async () => {
  const world = createWholeApp();
  const app = world.startApp();
  await world.signIn(app, named("Salem Alharbi"));
  await world.until(Promise.all([app.session.signOut(), app.session.signOut()]));
  expect(app.session.getState().status).toBe("signedOut");
  expect(world.logoutPages.opened).toBe(1);
});

test("tokens of an earlier installation don't end a sign-in that comes before the database is open", async () => {
  const world = createWholeApp();
  const app = world.startApp();
  await world.signIn(app, named("Fahad Alqahtani"));
  await world.clock.advance(1_000);
  expect(app.session.getState().status).toBe("signedIn");
  expect(await app.services.secure.readTokens()).not.toBeNull();
});

test("a driver whose sign-in ended while the app was closed is told so at the next start", async () => {
  const world = createWholeApp();
  const before = world.startApp();
  await world.clock.advance(1_000);
  await world.signIn(before, named("Salem Alharbi"));
  const tokens = (await before.services.secure.readTokens())!;
  await before.services.secure.writeTokens({ ...tokens, refreshToken: "revoked" });
  world.phone.restart();
  await world.clock.advance(2 * HOUR);
  const after = world.startApp();
  await world.clock.advance(10_000);
  expect(after.session.getState()).toMatchObject({ status: "signedIn", signInEnded: true });
});

describe("what a phone has kept for too long", () => {
  const DAY = 24 * HOUR;
  const salem = named("Salem Alharbi");
  const fahad = named("Fahad Alqahtani");
  const everything = ["shift", "crash", "trips"];

  /** Stores work of three kinds, which the phone keeps for a month, a year and three days. */
  async function store(app: WholeApp, at: number): Promise<void> {
    const db = await app.services.getDb();
    const recordedAt = new Date(at).toISOString();
    await db.script(`
      INSERT INTO driver_duty_queue (subject, duty, started, client, kind, payload)
        VALUES ('other', 'shift', ${at}, 'a', 'position', '{}');
      INSERT INTO driver_crashes (id, subject, trip, payload, deadline)
        VALUES ('crash', 'other', 't', '{"recordedAt":"${recordedAt}"}', ${at})`);
    const trips = { date: "2026-01-01", trips: [], dispatchPhone: null };
    await writeTrips(createSqliteKv(db), salem.sub, trips.date, trips, at);
  }

  async function kept(app: WholeApp): Promise<string[]> {
    const db = await app.services.getDb();
    const rows = await db.all<{ what: string }>(`
      SELECT duty AS what FROM driver_duty_queue UNION ALL SELECT id FROM driver_crashes
      UNION ALL SELECT 'trips' FROM kv WHERE key LIKE '%:trips:2026-01-01'`);
    return rows.map(({ what }) => what);
  }

  test("goes with a return to an app that never ends, too", async () => {
    const { startApp, signIn, clock, phone } = createWholeApp({ tokenLifetimeMs: 1000 * DAY });
    const app = startApp();
    await signIn(app, salem);
    app.driver.driverRuntime(salem.sub);
    app.driver.retainDriverRuntime();
    await clock.advance(10_000);
    await store(app, clock.now());
    for (let day = 0; day < 5; day += 1) {
      phone.setActive(false);
      await clock.advance(DAY);
      phone.setActive(true);
      await clock.advance(60_000);
    }
    expect(await kept(app)).toEqual(["shift", "crash"]);
  });

  test("stays after a sign-out when somebody returns to the app with a wrong date", async () => {
    const { startApp, signIn, clock, phone, until } = createWholeApp();
    const app = startApp();
    await signIn(app, salem);
    await clock.advance(10_000);
    await until(app.session.signOut());
    await store(app, clock.now());
    phone.setActive(false);
    clock.setBy(400 * DAY);
    phone.setActive(true);
    await clock.advance(60_000);
    expect(await kept(app)).toEqual(everything);
  });

  test.each([
    { who: salem, phone: "whose date is ahead", ahead: 400, online: false, left: everything },
    { who: salem, phone: "whose date is ahead", ahead: 400, online: true, left: everything },
    { who: salem, phone: "whose date is far behind", ahead: -800, online: true, left: everything },
    { who: salem, phone: "not used for long", later: 400, online: false, left: everything },
    { who: salem, phone: "not used for long", later: 400, online: true, left: [] },
    { who: fahad, phone: "whose date is ahead", ahead: 400, online: false, left: [] },
  ])("$who.nameEn with a phone $phone, online: $online", async ({ who, ahead = 0, later = 0, ...then }) => {
    const world = createWholeApp({ tokenLifetimeMs: 1000 * DAY });
    const first = world.startApp();
    await world.signIn(first, who);
    await world.clock.advance(10_000);
    if (ahead < 0) world.clock.setBy(ahead * DAY);
    await store(first, world.clock.now());
    world.phone.kill();
    world.phone.setOnline(then.online);
    if (ahead > 0) world.clock.setBy(ahead * DAY);
    await world.clock.advance(later * DAY);
    world.phone.setActive(true);
    const next = world.startApp();
    await world.clock.advance(60_000);
    expect(next.session.getState().status).toBe("signedIn");
    expect(await kept(next)).toEqual(then.left);
  });
});
