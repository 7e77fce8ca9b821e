/*
 * Runs a representative's day on a simulated phone with scripted answers, then checks the state,
 * the stored entries and the requests. createField builds one phone, and each call of its startApp
 * makes a new day over the same database, so a second call stands for the app having ended and
 * begun again. Tests steer a run by changing shared objects (answers, place, signedIn, storage)
 * and by moving the simulated clock, which begins at 2026-03-02T05:00Z. Promises that must wait
 * for the clock are left without await until it has moved. One table of cases uses the whole app
 * instead, because its sign-in has to run out.
 */
import { type VisitPlan } from "@tarvo/domain/sales/visits/visit-plan";
import { people } from "../../standin/people";
import { createWholeApp } from "../core/testing/whole-app";
import { type LocationFix } from "../device/location";
import { createSimulatedPhone } from "../device/simulated/phone";
import { createApiClient } from "../services/platform/api-client";
import { createSqliteKv, KV_TABLE_SQL } from "../services/sql/key-value";
import { openVisitDay } from "./create";
import { emptyForm } from "./visit-capture";
import { createVisitDay, type VisitDayState } from "./visit-day";
import { visitStorage } from "./visit-storage";

/**
 * The date is the Saudi day on which the simulated clock begins, and the only item is C-1, the
 * customer for whom a preparation is answered too. Tests that expect this plan back compare
 * against this very object, so a change here changes their expectations as well.
 */
const plan: VisitPlan = {
  date: "2026-03-02",
  counts: { total: 1, overdue: 0, followUp: 1, neverVisited: 0 },
  items: [
    {
      customerNo: "C-1",
      name: "مؤسسة السقيا",
      nameEn: "Suqya Est.",
      district: "العزيزية",
      reason: "follow_up",
      dueDate: "2026-03-02",
      overdueDays: 0,
      nextAction: "Bring the price list",
      lat: null,
      lng: null,
      known: { sells: null, branches: null, rating: null },
    },
  ],
};
const preparation = {
  customer: { customerNo: "C-1", nameAr: "مؤسسة السقيا", nameEn: "Suqya Est.", district: null, mobile: null },
  visits: [],
  nearby: [],
};
/**
 * The least that buildCapture accepts here: with noFollowUp set, the next action is sent as "none"
 * and its date as null, so the outcome is the only text to fill in.
 */
const complete = { outcome: "Took the price list", noFollowUp: true };

/**
 * Only the accuracy varies between tests. Zero is a valid accuracy and gives a position, whereas
 * null makes the visit begin without one.
 */
const fixWith = (accuracy: number | null): LocationFix => ({
  timestamp: 0,
  coords: { latitude: 24.6, longitude: 46.7, accuracy, altitude: null, speed: null, heading: null },
});

/** One representative's phone; `answers` may be replaced while a test runs. */
function createField() {
  // Keyed by path and looked up at each request, so a test can change the server's behaviour under
  // a running app. Deleting a key gives status 500, a promise that never settles gives silence,
  // and an ordinary value gives a normal answer.
  const answers: Record<string, () => unknown> = {
    "/v1/me/visit-plan": () => plan,
    "/v1/sales/big-quotes": () => ({ rows: [] }),
    "/v1/customers/C-1/visit-preparation": () => preparation,
    "/v1/visits": () => ({}),
  };
  // The bodies of visits that were answered. A visit that meets silence or a 500 is not added, so
  // the length tells how many the server has accepted.
  const visits: { clientId: string; startedAt: string; endedAt: string; noLocationReason: string | null }[] =
    [];
  // Paths are noted before the answer is awaited, so requests that get no answer count as well.
  const requests: string[] = [];
  const simulated = createSimulatedPhone({
    fetch: async (address, init) => {
      const { pathname } = new URL(String(address));
      requests.push(pathname);
      const body = await answers[pathname]?.();
      // Reached when the path has no entry, or its entry yields undefined. Returning before the
      // push below keeps a refused visit out of `visits`.
      if (body === undefined) return new Response("{}", { status: 500 });
      if (pathname === "/v1/visits") visits.push(JSON.parse(String(init?.body)));
      return Response.json(body);
    },
  });
  // An object instead of a bare function, since the day calls `place.current` anew for each
  // position; a test may therefore replace it before or after the app has started.
  const place = { current: async () => fixWith(0) };
  // The user to whom the tokens belong, read when the day asks. Null stands for a sign-out.
  const signedIn: { as: string | null } = { as: "rep" };
  const storage = { opens: true };

  async function startApp() {
    const phone = simulated.restart();
    const db = await phone.openDatabase("field.db");
    // Runs at every start, also on a database that already has the table, so the statement has to
    // bear being repeated.
    await db.script(KV_TABLE_SQL);
    const client = createApiClient({
      baseUrl: "https://api.test",
      getToken: async () => "rep",
      clock: phone.clock,
      fetchImpl: phone.fetch,
    });
    const day = createVisitDay({
      subject: "rep",
      client,
      phone: { ...phone, location: { ...phone.location, current: () => place.current() } },
      openStorage: async () => {
        // The flag is read at each attempt. While it is false, opening rejects, which the day
        // shows as a storage error and tries again at its next refresh.
        if (!storage.opens) throw new Error("unable to open database file");
        return visitStorage(async () => db);
      },
      currentIdentity: async () => signedIn.as,
    });
    // Every state in the order in which it was shown. The subscription comes before mount, so that
    // the first changes are not missed.
    const shown: VisitDayState[] = [];
    day.subscribe(() => shown.push(day.getState()));
    const leave = day.mount();
    // mount returns while the storage is still being opened. Without this wait, tests would look
    // at the initial state.
    await simulated.clock.settle();
    return { day, leave, kv: createSqliteKv(db), state: day.getState, shown };
  }

  return { simulated, clock: simulated.clock, answers, visits, requests, place, signedIn, storage, startApp };
}

type Field = ReturnType<typeof createField>;

/**
 * The customer has to be opened first, because start does nothing without a preparation on show.
 * The visit then begins at the clock's present time, with the position that `place` gives.
 */
async function startVisit({ startApp }: Field) {
  const app = await startApp();
  await app.day.openCustomer("C-1");
  await app.day.start({ withLocation: true });
  return app;
}

// The first start is online, only to leave a copy of the plan on the phone. The second is offline
// and has to live on that copy.
test("a visit without a network is saved on the phone and sent once after a restart", async () => {
  const field = createField();
  await field.startApp();
  field.simulated.setOnline(false);
  const { day, state } = await startVisit(field);
  expect(state()).toMatchObject({
    plan: { date: "2026-03-02" },
    cached: true,
    visit: { arrival: { lat: 24.6, accuracyM: 0 }, customer: { nameEn: "Suqya Est." } },
  });
  // Twenty minutes after a start at 05:00 give the 05:20 that is expected as `endedAt` below,
  // although the visit is sent much later.
  await field.clock.advance(20 * 60_000);
  day.edit(complete);
  await day.save();
  expect(state()).toMatchObject({ visit: null, preparation: null, saved: true });
  expect(state()).toMatchObject({ pendingCount: 1, pendingCustomers: ["C-1"] });

  field.simulated.setOnline(true);
  const next = await field.startApp();
  // Long enough for two more refreshes at 30 s each. The expected list has one element and an
  // array must match in length, so a second sending would fail the test.
  await field.clock.advance(60_000);
  expect(next.state()).toMatchObject({ visit: null, cached: false, error: null });
  expect(next.state()).toMatchObject({ pendingCount: 0, pendingCustomers: [] });
  expect(field.visits).toMatchObject([
    { startedAt: "2026-03-02T05:00:00.000Z", endedAt: "2026-03-02T05:20:00.000Z", noLocationReason: null },
  ]);
});

// A reason that the schema doesn't know is read as null instead of costing the whole item. The
// second start is offline and checks that the copy on the phone survives reading in the same way.
test("a visit stays in the plan and its saved copy when this build doesn't know its reason", async () => {
  const field = createField();
  const [item] = plan.items;
  field.answers["/v1/me/visit-plan"] = () => ({ ...plan, items: [{ ...item, reason: "stock_count" }] });
  const seen = { plan: { items: [{ customerNo: "C-1", reason: null }] } };
  expect((await field.startApp()).state()).toMatchObject({ ...seen, error: null });
  field.simulated.setOnline(false);
  expect((await field.startApp()).state()).toMatchObject({ ...seen, cached: true });
});

// The first start has already filled the plan, so an empty list here shows that null was taken as
// an answer and not as a reason to keep the old items.
test("null for the day's visits or follow-ups is an empty list, and no failure", async () => {
  const field = createField();
  const { day, state } = await field.startApp();
  field.answers["/v1/me/visit-plan"] = () => ({ ...plan, items: null });
  field.answers["/v1/sales/big-quotes"] = () => ({ rows: null });
  await day.refresh();
  expect(state()).toMatchObject({
    plan: { items: [] },
    cached: false,
    quoteRows: [],
    quoteRefreshFailed: false,
  });
});

test("a planned visit or a follow-up that can't be read costs only itself", async () => {
  const field = createField();
  const followUp = {
    source: "tarvo",
    id: "0b9f7c1e-3a52-4c8e-9d57-2f6a1b3c4d5e",
    number: "Q-5",
    nextFollowUp: plan.date,
    overdue: false,
  };
  const [item] = plan.items;
  // Of three items, one lacks its name and one isn't an object, so only the middle one remains and
  // the result equals `plan` again.
  field.answers["/v1/me/visit-plan"] = () => ({ ...plan, items: [{ ...item, name: null }, item, "odd"] });
  field.answers["/v1/sales/big-quotes"] = () => ({ rows: [{ ...followUp, number: null }, followUp] });
  const { day, state } = await field.startApp();
  expect(state()).toMatchObject({ plan, quoteRows: [followUp], error: null, quoteRefreshFailed: false });
  // A list without a single readable row doesn't pass for an empty one.
  field.answers["/v1/me/visit-plan"] = () => ({ ...plan, items: ["odd"] });
  // Both lists were read before. When no row is readable the former rows stay, and the plan is
  // marked as a copy and the quotes as failed, so that the representative doesn't take the day for
  // an empty one.
  field.answers["/v1/sales/big-quotes"] = () => ({ rows: ["odd"] });
  await day.refresh();
  expect(state()).toMatchObject({ plan, cached: true, quoteRows: [followUp], quoteRefreshFailed: true });
});

test("a visit saved in a dead zone leaves soon after it", async () => {
  const field = createField();
  const { day } = await startVisit(field);
  field.simulated.setDeadZone(true);
  day.edit(complete);
  await day.save();
  // The refreshes every 30 s go on throughout these 13 minutes and come to nothing. The 20 s
  // allowed afterwards are shorter than that interval, so the delay between attempts must not have
  // grown with the failures.
  await field.clock.advance(13 * 60_000);
  field.simulated.setDeadZone(false);
  await field.clock.advance(20_000);
  expect(field.visits).toHaveLength(1);
});

// The numbers are seconds after the last half-minute mark: when the phone reports a new
// connection, and when requests get through again. In the first case both come at 2 s; in the
// second the connection comes at 5 s and the internet 19 s later.
test.each([
  ["at once", 2, 2],
  ["long before the internet", 5, 24],
])(
  "a visit leaves within 10 s after a dead zone in which the sign-in ran out, with a cell %s",
  async (_, cellAt, endsAt) => {
    const { startApp, signIn, clock, phone, platform } = createWholeApp();
    const app = startApp();
    await signIn(
      app,
      people.find(({ nameEn }) => nameEn === "Fahad Alqahtani")!,
    );
    const day = openVisitDay(app.services, app.session.getState().session!.accessToken);
    day.mount();
    // Brings the sign-in close to its end, so that it runs out inside the dead zone, where it
    // can't be renewed. Sending the visit afterwards takes a renewal first, and both have to fit
    // into the 10 s.
    await clock.advance(55 * 60_000);
    await day.openCustomer(day.getState().plan!.items[0]!.customerNo);
    await day.start({ withLocation: false });
    phone.setDeadZone(true);
    await clock.advance(10 * 60_000);
    day.edit(complete);
    await day.save();
    // The app tries every half minute, and has just begun to.
    await clock.advance(20 * 60_000 + cellAt * 1_000);
    // Off and on at once is how a change of cell looks to the app. The return to a connection
    // forces a refresh, here while the dead zone still lasts in the second case.
    phone.setOnline(false);
    phone.setOnline(true);
    await clock.advance((endsAt - cellAt) * 1_000);
    phone.setDeadZone(false);
    await clock.advance(10_000);
    expect(platform.data.sales.visits.size).toBe(1);
  },
);

describe("on a silent network that keeps changing", () => {
  /** Three visits wait, and each takes its time limit. */
  async function fallSilent(field: Field) {
    const { answers, simulated, clock } = field;
    // A copy, because the entries are overwritten in place below; the simulated server reads the
    // `answers` object itself, so that object can't be exchanged.
    const answering = { ...answers };
    const silence = () => new Promise(() => undefined);
    // Only the sending of visits is silent at first. Opening a customer still needs an answer, and
    // the three visits could not be made otherwise.
    answers["/v1/visits"] = silence;
    const app = await field.startApp();
    for (let visit = 0; visit < 3; visit += 1) {
      await app.day.openCustomer("C-1");
      await app.day.start({ withLocation: false });
      app.day.edit(complete);
      await app.day.save();
    }
    for (const path of Object.keys(answers)) answers[path] = silence;
    // Ten changes of 30 s make the five minutes. Even rounds enter the dead zone and odd ones
    // leave it, so the last round ends outside it, and what remains is the silence of the answers.
    for (let change = 0; change < 10; change += 1) {
      simulated.setDeadZone(change % 2 === 0);
      await clock.advance(30_000);
    }
    // Puts the former answers back into the same object. Requests that are already waiting stay
    // without an answer; only new ones get one.
    return { ...app, speakAgain: () => void Object.assign(answers, answering) };
  }

  // The numbers are the seconds within which the forced refresh must be over, and the most
  // requests that it may cost.
  test.each([
    ["stays silent", 120, 20],
    ["is back", 15, 10],
  ])(
    "forced refreshes don't pile up: when it %s after five minutes, one takes %i s",
    async (then, seconds, most) => {
      const field = createField();
      const { day, speakAgain } = await fallSilent(field);
      if (then === "is back") speakAgain();
      const asked = field.requests.length;
      let isOver = false;
      // Not awaited, since the time limits on which it depends pass only as the clock is moved.
      void day.refresh({ force: true }).then(() => (isOver = true));
      await field.clock.advance(seconds * 1_000);
      expect(isOver).toBe(true);
      expect(field.requests.length - asked).toBeLessThanOrEqual(most);
    },
  );

  test("none follows once the page has closed", async () => {
    const field = createField();
    const { day, leave } = await fallSilent(field);
    void day.refresh({ force: true });
    leave();
    // Gives the requests under way time to run out. The two minutes after it span four refresh
    // intervals, in which a timer or a chain of attempts left running would show itself.
    await field.clock.advance(45_000);
    const asked = field.requests.length;
    await field.clock.advance(120_000);
    expect(field.requests).toHaveLength(asked);
  });
});

test("wherever the app ends while a visit is being saved, the visit is either open or on its way", async () => {
  const found = new Set<string>();
  // Thirty runs, each on a new phone, end the app 0, 4, 8 and so on up to 116 turns of the promise
  // queue after the save began.
  for (let steps = 0; steps < 120; steps += 4) {
    const field = createField();
    const { day } = await startVisit(field);
    // Without a network the finished visit can't leave, so it still counts as pending after the
    // restart.
    field.simulated.setOnline(false);
    day.edit(complete);
    void day.save();
    for (let step = 0; step < steps; step += 1) await Promise.resolve();
    const { visit, pendingCount } = (await field.startApp()).state();
    found.add(`${visit ? "open" : "finished"}, ${pendingCount} on the way`);
  }
  // A set keeps the order of first appearance, so this proves that both outcomes occurred and that
  // the open one came first. A lost visit ("finished, 0") or a doubled one ("open, 1") would add a
  // third entry.
  expect([...found]).toEqual(["open, 0 on the way", "finished, 1 on the way"]);
});

test("at whatever moment of a save the phone is put away, no draft stays behind", async () => {
  const { startApp, simulated, clock } = createField();
  const { day, state, kv } = await startApp();
  const withDraft: number[] = [];
  let isOver = false;
  // Each round puts the phone away one promise turn later than the last, until the save is over
  // before that happens.
  for (let moment = 0; !isOver; moment += 1) {
    await day.openCustomer("C-1");
    await day.start({ withLocation: false });
    day.edit(complete);
    const saved = day.save();
    for (let step = 0; step < moment; step += 1) await Promise.resolve();
    // save sets busy before its first await, so round 0 can't end the loop. The round in which
    // busy is already false is the last, and it is still checked.
    isOver = !state().busy;
    simulated.setActive(false);
    await saved;
    // Longer than the 500 ms of the autosave that edit has set off, so a late timer would also
    // have had its chance to write the draft back.
    await clock.advance(1_000);
    // Moments are collected instead of failing at once, so that a failure names each of them. An
    // emptied entry counts as no draft, like a missing one.
    if (await kv.get("salesman:rep:draft")) withDraft.push(moment);
    simulated.setActive(true);
    await clock.settle();
  }
  expect(withDraft).toEqual([]);
});

test("a visit saved with two taps before the phone is put away is one visit, and the next begins empty", async () => {
  const field = createField();
  const { day, state, kv } = await startVisit(field);
  day.edit(complete);
  // The second call finds the day busy and is dropped. Putting the phone away then queues a draft
  // behind the save in the same chain, and by its turn there is no visit left to keep.
  const saved = [day.save(), day.save()];
  field.simulated.setActive(false);
  await Promise.all(saved);
  await field.clock.settle();
  expect([state().pendingCount, await kv.get("salesman:rep:draft")]).toEqual([1, ""]);
  field.simulated.setActive(true);
  await field.clock.settle();
  expect(field.visits).toHaveLength(1);
  await day.openCustomer("C-1");
  await day.start({ withLocation: false });
  // The skipped position comes from `withLocation: false`. The form must not carry over the
  // outcome of the visit just saved.
  expect(state()).toMatchObject({ form: emptyForm, visit: { arrival: { noLocationReason: "skipped" } } });
});

test("the plan goes on at the customer who was opened from it, and at its top after a saved visit", async () => {
  const { day, state } = await startVisit(createField());
  expect(state().openedFromPlan).toBe("C-1");
  day.edit(complete);
  await day.save();
  expect(state().openedFromPlan).toBeNull();
});

test("a visit in progress outlives the process with what was typed, for twelve hours", async () => {
  const field = createField();
  const { day, state } = await startVisit(field);
  const { visit } = state();
  // The beginning is saved by now, so that only the words themselves can have them saved.
  await field.clock.advance(1_000);
  day.edit({ outcome: "Wants" });
  // Each edit restarts the delay of 500 ms. The first timer would fire at 500 ms but is cancelled
  // at 499, and the second fires at 999, which is exactly when the clock stops below.
  await field.clock.advance(499);
  day.edit({ outcome: "Wants a quote" });
  await field.clock.advance(500);
  const next = await field.startApp();
  expect(next.state()).toMatchObject({ visit, form: { outcome: "Wants a quote" }, draftRestored: true });
  next.day.edit({ deal: true });
  // No time passes after the edit, so it is leaving the screen that saves `deal`, not the
  // autosave.
  field.simulated.setActive(false);
  await field.clock.settle();
  field.simulated.setActive(true);
  expect((await field.startApp()).state().form).toMatchObject({ outcome: "Wants a quote", deal: true });
  // setBy takes a difference. This one puts the clock exactly twelve hours after the beginning,
  // where the draft still counts; one millisecond more and it is dropped.
  field.clock.setBy(Date.parse(visit!.arrival.startedAt) + 12 * 3_600_000 - field.clock.now());
  expect((await field.startApp()).state().visit).toEqual(visit);
  field.clock.setBy(1);
  expect((await field.startApp()).state().visit).toBeNull();
});

test("a restart in the middle of a visit opens that visit, without drawing the plan first", async () => {
  const field = createField();
  await startVisit(field);
  const { shown } = await field.startApp();
  // Looks at the first state that has a plan. If the day were to show the plan before the restored
  // visit, that state would have no visit and the page would flash the plan.
  expect(shown.find(({ plan }) => plan)?.visit).toBeTruthy();
});

test("a visit in progress outlives an update that brings a field of its form", async () => {
  const field = createField();
  const { day, kv } = await startVisit(field);
  day.edit({ outcome: "Wants a quote" });
  await field.clock.advance(500);
  const { form, ...draft } = JSON.parse((await kv.get("salesman:rep:draft"))!);
  // Takes `notes` out of the stored form, as a draft from before that field would look. The
  // schema's default has to fill it in again, or the whole draft would be refused.
  const { notes: _new, ...older } = form;
  await kv.set("salesman:rep:draft", JSON.stringify({ ...draft, form: older }));
  expect((await field.startApp()).state().form).toEqual({ ...emptyForm, outcome: "Wants a quote" });
});

test("a visit whose position is still being found when the app ends has begun all the same", async () => {
  const field = createField();
  field.place.current = () => new Promise(() => undefined);
  const { day } = await field.startApp();
  await day.openCustomer("C-1");
  void day.start({ withLocation: true });
  await field.clock.advance(1_000);
  // What start keeps before it looks for a position: the time of the tap, and "unavailable" until
  // something better is known.
  const arrival = { startedAt: "2026-03-02T05:00:00.000Z", lat: null, noLocationReason: "unavailable" };
  expect((await field.startApp()).state()).toMatchObject({ visit: { arrival }, draftRestored: true });
});

test("a phone that can't open its storage at first does so without a restart", async () => {
  const field = createField();
  field.storage.opens = false;
  const { state } = await field.startApp();
  expect(state()).toMatchObject({ ready: false, error: "salesman.storageError" });
  field.storage.opens = true;
  // One refresh interval. The timer runs even though the storage failed, and its turn opens the
  // storage instead of refreshing.
  await field.clock.advance(30_000);
  expect(state()).toMatchObject({ ready: true, error: null, plan });
});

test("a page that goes and comes back while its storage is being opened shows the day, read once", async () => {
  const { storage, startApp, clock, requests } = createField();
  storage.opens = false;
  const { day, leave, state } = await startApp();
  leave();
  storage.opens = true;
  // Mounts and closes again at once, while the storage is being opened. The mount after it joins
  // that same opening, so the exact list of requests below holds each path once.
  day.mount()();
  day.mount();
  await clock.settle();
  expect(state()).toMatchObject({ ready: true, error: null, plan });
  expect(requests).toEqual(["/v1/me/visit-plan", "/v1/sales/big-quotes"]);
});

test("a page that closes over a visit keeps its last words, unless a sign-out has closed it", async () => {
  const field = createField();
  const { day, leave } = await startVisit(field);
  day.edit({ outcome: "Wants a quote" });
  // The draft is written after the page has gone. The day then asks whose tokens are on the phone
  // and keeps the words only if they are still this representative's.
  leave();
  await field.clock.settle();
  const next = await field.startApp();
  expect(next.state().form.outcome).toBe("Wants a quote");

  next.day.edit({ outcome: "Wants two" });
  // The order of a sign-out: the identity goes, the draft is emptied, and only then does the page
  // close. The words typed just before must not be written back.
  field.signedIn.as = null;
  await next.kv.set("salesman:rep:draft", "");
  next.leave();
  await field.clock.settle();
  expect(await next.kv.get("salesman:rep:draft")).toBe("");
});

test("a plan that arrives after a sign-out does not bring the customers back to the phone", async () => {
  const field = createField();
  const { day, leave, kv } = await field.startApp();
  // Replaced once the request arrives, hence the wait for the clock to settle before it is called;
  // earlier, the call would reach this empty function and the refresh would hang.
  let answer = (_plan: VisitPlan) => {};
  field.answers["/v1/me/visit-plan"] = () => new Promise((resolve) => (answer = resolve));
  const refresh = day.refresh();
  await field.clock.settle();
  await kv.set("salesman:rep:plan", "");
  leave();
  answer(plan);
  await refresh;
  expect(await kv.get("salesman:rep:plan")).toBe("");
});

test("a page that closes before the storage is open asks for nothing any more", async () => {
  const field = createField();
  const { day, leave } = await field.startApp();
  leave();
  const asked = field.requests.length;
  // Closing at once leaves a refresh that has begun but may no longer ask for anything. The minute
  // after it would also reveal a timer that wasn't stopped.
  day.mount()();
  await field.clock.advance(60_000);
  expect(field.requests).toHaveLength(asked);
});

test("a position that is found after a sign-out does not bring the visit back to the phone", async () => {
  const field = createField();
  let find = (_fix: LocationFix) => {};
  field.place.current = () => new Promise((resolve) => (find = resolve));
  const { day, leave, kv } = await field.startApp();
  await day.openCustomer("C-1");
  const start = day.start({ withLocation: true });
  // By now the first draft, without a position, has been written. Emptying it here means that only
  // a second write, once the position is found, could bring it back.
  await field.clock.settle();
  await kv.set("salesman:rep:draft", "");
  leave();
  find(fixWith(0));
  await start;
  expect(await kv.get("salesman:rep:draft")).toBe("");
});

test("a clock set back during the visit does not keep it from being saved", async () => {
  const field = createField();
  const { day, state } = await startVisit(field);
  // The clock now shows 04:00 for a visit that began at 05:00. The end is taken as the later of
  // the two, so both times are 05:00.
  field.clock.setBy(-3_600_000);
  day.edit(complete);
  await day.save();
  await field.clock.settle();
  expect(state().error).toBeNull();
  expect(field.visits[0]?.endedAt).toBe(field.visits[0]?.startedAt);
});

test("what can't be saved stays open, with its draft", async () => {
  const field = createField();
  const { day, state, kv } = await startVisit(field);
  // The form is complete, but its next date lies one day before the visit, which the schema
  // refuses. The visit's own day, used further down, is accepted.
  day.edit({ outcome: "Order", nextAction: "Call", nextActionDate: "2026-03-01" });
  await day.save();
  expect(state()).toMatchObject({ invalid: true, visit: {} });
  await day.refresh();
  expect(state().invalid).toBe(true);
  field.simulated.setDiskFull(true);
  day.edit({ nextActionDate: "2026-03-02" });
  expect(state().invalid).toBe(false);
  await day.save();
  expect(state()).toMatchObject({ error: "salesman.storageError", visit: {}, busy: false });
  field.simulated.setDiskFull(false);
  // The autosave set off by the last edit is still due, and writes the draft now that there is
  // room.
  await field.clock.advance(500);
  expect(await kv.get("salesman:rep:draft")).toContain('"nextActionDate":"2026-03-02"');
  await day.save();
  expect(state()).toMatchObject({ error: null, visit: null });
  expect(await kv.get("salesman:rep:draft")).toBe("");
});

test.each<[string, string, (field: Field) => void]>([
  ["permission_denied", "a refusal", ({ simulated }) => (simulated.permissions.location = "refusedForGood")],
  ["unavailable", "silence", ({ place }) => (place.current = () => new Promise(() => undefined))],
  ["unavailable", "a fix of unknown accuracy", ({ place }) => (place.current = async () => fixWith(null))],
])("a visit without a position says why: %s after %s", async (reason, _case, arrange) => {
  const field = createField();
  arrange(field);
  const { day, state } = await field.startApp();
  await day.openCustomer("C-1");
  const starting = day.start({ withLocation: true });
  // Silence ends only at a time limit, which must lie within these 15 s. The expected `startedAt`
  // stays at the tap and doesn't move with the wait.
  await field.clock.advance(15_000);
  await starting;
  expect(state().visit?.arrival).toMatchObject({
    startedAt: "2026-03-02T05:00:00.000Z",
    lat: null,
    accuracyM: null,
    noLocationReason: reason,
  });
});

test.each([
  ["granted", []],
  ["approximate", ["location"]],
] as const)("a visit asks for the precise position only if it is missing: %s", async (consent, asked) => {
  const field = createField();
  const { permissions } = field.simulated;
  permissions.location = consent;
  // Taken out before the port's function is replaced, since the replacement calls it and would
  // otherwise call itself.
  const { request } = permissions.port;
  // Some phones never answer when asked for a permission that the app has.
  permissions.port.request = async (name) =>
    permissions.location === "granted" ? new Promise(() => undefined) : request(name);
  const { day, state } = await field.startApp();
  await day.openCustomer("C-1");
  void day.start({ withLocation: true });
  // With consent already given, a needless question would hang, the visit would not open, and the
  // expectation below would fail.
  await field.clock.settle();
  expect(state().visit?.arrival.lat).toBe(24.6);
  expect(permissions.asked).toEqual(asked);
});

test("the day refreshes every 30 seconds while the app is in front, and past the back-off on return", async () => {
  const field = createField();
  const { day, state } = await startVisit(field);
  // Without an entry the server answers 500, so the visit stays pending and its next attempt is
  // put off.
  delete field.answers["/v1/visits"];
  day.edit(complete);
  await day.save();
  await field.clock.settle();
  expect(state()).toMatchObject({ syncRetry: true, pendingCount: 1 });
  field.simulated.setActive(false);
  const asked = field.requests.length;
  await field.clock.advance(60_000);
  expect(field.requests).toHaveLength(asked);
  field.answers["/v1/visits"] = () => ({});
  // Nothing but the return to the front happens here, and no time passes, so the visit can leave
  // only if the forced refresh ignores the delay.
  field.simulated.setActive(true);
  await field.clock.settle();
  expect(state()).toMatchObject({ syncRetry: false, pendingCount: 0 });
  const plans = () => field.requests.filter((path) => path === "/v1/me/visit-plan").length;
  const plansBefore = plans();
  await field.clock.advance(60_000);
  expect(plans() - plansBefore).toBe(2);
});

test("a page that opens sends visits past the back-off, since somebody may have signed in again for them", async () => {
  const field = createField();
  const { day, state, leave } = await startVisit(field);
  delete field.answers["/v1/visits"];
  day.edit(complete);
  await day.save();
  await field.clock.settle();
  expect(state()).toMatchObject({ syncRetry: true, pendingCount: 1 });
  leave();
  field.answers["/v1/visits"] = () => ({});
  expect((await field.startApp()).state()).toMatchObject({ syncRetry: false, pendingCount: 0 });
});

test("a refresh that brings nothing new changes only the time", async () => {
  const { clock, startApp } = createField();
  const { day, state } = await startApp();
  const changed = new Set<string>();
  let former = new Set<unknown>(Object.values(state()));
  day.subscribe(() => {
    // Compares by identity, so a list that was read again with equal content counts as changed if
    // it is a new object. A refresh therefore has to keep the former objects when nothing differs,
    // or the page would be drawn anew every 30 s.
    for (const [field, value] of Object.entries(state())) if (!former.has(value)) changed.add(field);
    former = new Set(Object.values(state()));
  });
  await clock.advance(60_000);
  expect([...changed]).toEqual(["now"]);
});

test("a plan that can't be read anew says so until it can, and names a copy only where there is one", async () => {
  const field = createField();
  field.simulated.setOnline(false);
  const { day, state } = await field.startApp();
  await day.refresh();
  // No plan has ever been stored on this phone, so there is an error but nothing that could be
  // called a copy.
  expect(state()).toMatchObject({ plan: null, cached: false, error: "salesman.connectionError" });
  field.simulated.setOnline(true);
  await day.refresh();
  field.simulated.setOnline(false);
  await day.refresh();
  expect(state()).toMatchObject({ plan, cached: true, error: "salesman.connectionError" });
  field.simulated.setOnline(true);
  await day.refresh();
  expect(state()).toMatchObject({ cached: false, error: null });
});

test("a customer who was opened without a network is read once there is one, if he is still on show", async () => {
  const path = "/v1/customers/C-1/visit-preparation";
  const field = createField();
  const { day, state } = await field.startApp();
  field.simulated.setOnline(false);
  await day.openCustomer("C-1");
  await day.refresh();
  expect(state()).toMatchObject({ cached: true, error: "salesman.connectionError" });
  // The server is reachable again but refuses this customer. That removes the connection error,
  // while what is on show is still the saved copy.
  delete field.answers[path];
  field.simulated.setOnline(true);
  await field.clock.settle();
  expect(state()).toMatchObject({ preparation: { visits: [] }, cached: true, error: null });

  const lastVisit = { at: "2026-03-01T22:30:00Z", notes: "Wants a quote" };
  let answer = () => {};
  field.answers[path] = () =>
    new Promise((resolve) => (answer = () => resolve({ ...preparation, visits: [lastVisit] })));
  const refresh = day.refresh();
  await field.clock.settle();
  answer();
  await refresh;
  expect(state()).toMatchObject({ preparation: { visits: [lastVisit] }, cached: false });

  field.simulated.setOnline(false);
  await day.refresh();
  field.simulated.setOnline(true);
  await field.clock.settle();
  // Closed while the request is still waiting. Its answer comes afterwards and must not open the
  // customer again.
  day.closePreparation();
  answer();
  await field.clock.settle();
  expect(state().preparation).toBeNull();
});

test("a customer who is still a saved copy is called one, although the plan has been read anew", async () => {
  const { answers, clock, startApp } = createField();
  const { day, state } = await startApp();
  answers["/v1/customers/C-1/visit-preparation"] = () => new Promise(() => undefined);
  void day.openCustomer("C-1");
  // Enough for the silent request to be given up and the saved copy shown. The refresh after it
  // reads the plan but meets the same silence for the customer, so `cached` must stay true.
  await clock.advance(15_000);
  void day.refresh();
  await clock.advance(15_000);
  expect(state()).toMatchObject({ preparation: { visits: [] }, cached: true, error: null });
});

test("a request that a short dead zone has swallowed says nothing against a plan that was read since", async () => {
  const { clock, simulated, startApp } = createField();
  const { state } = await startApp();
  simulated.setDeadZone(true);
  await clock.advance(5_000);
  simulated.setDeadZone(false);
  // With the 5 s before, 16 s have passed: the swallowed request may have run out, but the regular
  // refresh at 30 s hasn't come to cover up an error.
  await clock.advance(11_000);
  expect(state()).toMatchObject({ plan, cached: false, error: null });
});

test("nobody leaves a customer whose visit is about to begin, since it would open over the plan", async () => {
  const field = createField();
  field.place.current = () => new Promise(() => undefined);
  const { day, state } = await field.startApp();
  await day.openCustomer("C-1");
  void day.start({ withLocation: true });
  await field.clock.settle();
  // The position is never found here, so the day stays busy and closing has no effect.
  day.closePreparation();
  expect(state().preparation).not.toBeNull();
});

test("a plan that was just read isn't called a saved copy because the phone is too full to keep it", async () => {
  const field = createField();
  const { day, state } = await field.startApp();
  field.simulated.setDiskFull(true);
  await day.refresh();
  expect(state()).toMatchObject({ plan, cached: false, error: null });
});

test("a customer outside the plan can't be opened without an answer, and the quotes fail on their own", async () => {
  const field = createField();
  delete field.answers["/v1/sales/big-quotes"];
  const { day, state } = await field.startApp();
  expect(state()).toMatchObject({ quoteRefreshFailed: true, error: null, cached: false });
  // C-9 is neither answered by the server nor part of the plan, so there is nothing to fall back
  // on. The day must also be free again afterwards.
  await day.openCustomer("C-9");
  expect(state()).toMatchObject({ preparation: null, error: "salesman.connectionError", busy: false });
});
