/*
 * Plays a sales representative's customer visit in a browser: saved online, saved without a
 * network, kept through a tap on the sign-out, and kept when the session ends midway. Each story
 * starts through atTheDoor, which sets the position and signs in, and then calls startVisit, which
 * needs the shop in the day's plan. What reached the platform is read from its data through
 * visitsOf, after the page has shown a sync. Until then a visit exists only on the phone.
 */
import assert from "node:assert/strict";
import { clockTime } from "../src/i18n/saudi-time";
import { endSession, isInReach, type OpenApp, press, sees, seesAtOnce, signIn } from "./app";
import { findNetwork, loseNetwork, reopenOffline } from "./driver-day";
import { forgive, play } from "./play";

const shop = { no: "C-11046", name: "Star Plumbing Workshop" };
/**
 * startVisit waits for this accuracy on the page as 9 m, so the two have to change together.
 */
const door = { latitude: 24.5621, longitude: 46.7713, accuracy: 9 };

/** A sales representative at a customer's door, with the plan of the day on the phone. */
function atTheDoor(name: string, story: (app: OpenApp) => Promise<void>): void {
  play(name, async (app) => {
    // Permission and position are in place before the app is used, so a visit's start finds both.
    await app.context.grantPermissions(["geolocation"]);
    await app.context.setGeolocation(door);
    await signIn(app, "Fahad Alqahtani");
    await app.page.getByRole("heading", { name: shop.name }).waitFor();
    await story(app);
  });
}

/**
 * Reads the platform's data at the moment of the call, so a story has to wait for the sync before
 * it asks.
 */
const visitsOf = ({ platform }: OpenApp) =>
  [...platform.data.sales.visits.values()].map(({ visit }) => visit);

async function startVisit(app: OpenApp): Promise<void> {
  await press(app, `Prepare visit: ${shop.name}`);
  await press(app, "Start visit with location");
  await sees(app, "Recorded GPS accuracy: 9 m");
}

atTheDoor("a visit that is saved online is in the platform's data and no longer in the plan", async (app) => {
  const { page } = app;
  const prepares = page.getByRole("button", { name: /^Prepare visit: / });
  // The label holds the customer's name after a fixed prefix. Taking it from there spares the test
  // from knowing which customer the plan puts first.
  const first = (await prepares.first().getAttribute("aria-label"))!.replace("Prepare visit: ", "");
  await isInReach(page.getByRole("heading", { name: first }));
  await startVisit(app);
  // Read now because the visit's page is left after saving; the time is compared with the
  // platform's record further down.
  const checkedIn = await page.getByText(/^Checked in at/).innerText();
  await page.getByLabel("Outcome (required)").fill("طلبية مواسير");
  // The label tells the present state, so pressing "no" turns it to yes, and the record must say
  // deal: true.
  await press(app, "Deal: no");
  // Arabic digits and a trailing space go in; the platform must receive "7731".
  await page.getByLabel("Quotation reference (optional)").fill("٧٧٣١ ");
  await page.getByLabel("Next action (required)").fill("Bring the samples");
  // A past date has to be refused and the visit kept open, so that the next button can still
  // correct it.
  await page.getByLabel("Next action date (YYYY-MM-DD)").fill("2020-01-31");
  await press(app, "Save visit");
  await seesAtOnce(app, /The date cannot precede today/);
  await press(app, "In 3 days");
  // Takes the date that the app worked out, so the comparison needs no calendar of its own.
  const date = await page.getByLabel("Next action date (YYYY-MM-DD)").inputValue();
  await press(app, "Save visit");
  await sees(app, "Saved on this device. Pending visits sync when connected.");
  await page.getByText(/^Last sync/).waitFor();
  await page.getByRole("heading", { name: shop.name }).waitFor({ state: "detached" });
  await sees(app, "Pending sync: 0");

  // The rest must be empty, which shows that the two presses of Save made one visit.
  const [visit, ...others] = visitsOf(app);
  assert.deepEqual(others, []);
  assert.ok(visit);
  assert.match(checkedIn, new RegExp(clockTime(visit.startedAt)));
  const told = {
    customerNo: shop.no,
    lat: door.latitude,
    lng: door.longitude,
    accuracyM: door.accuracy,
    outcome: "طلبية مواسير",
    deal: true,
    quotationNo: "7731",
    nextAction: "Bring the samples",
    nextActionDate: date,
  };
  // Fields that told doesn't name are compared with themselves, so only the nine named ones can
  // fail.
  assert.deepEqual(visit, { ...visit, ...told });
});

atTheDoor("a visit without a network waits on the phone and is sent after a restart", async (app) => {
  const { page } = app;
  // The network goes before the visit starts, so the start, the position and the saving all have
  // to work without it.
  await loseNetwork({ app });
  await startVisit(app);
  await page.getByLabel("Outcome (required)").fill("Nobody there");
  await press(app, "No follow-up needed");
  await press(app, "Save visit");
  await sees(app, "Pending sync: 1");
  await reopenOffline({ app });
  await sees(app, "Pending sync: 1");
  // The count of one pending visit came back after the restart, while the platform still has none.
  assert.deepEqual(visitsOf(app), []);

  await findNetwork({ app });
  await page.getByText(/^Last sync/).waitFor();
  await sees(app, "Pending sync: 0");
  assert.deepEqual(
    visitsOf(app).map(({ customerNo, outcome, nextAction }) => [customerNo, outcome, nextAction]),
    [[shop.no, "Nobody there", "none"]],
  );
  forgive(app, "ERR_INTERNET_DISCONNECTED");
});

atTheDoor("a visit in progress isn't lost to a tap on the sign-out", async (app) => {
  await startVisit(app);
  await app.page.getByLabel("Outcome (required)").fill("Wants a price for 40 taps");
  await press(app, "Sign out");
  await sees(app, "Sign out?");
  await isInReach(app.page.getByRole("button", { name: "Stay" }));
  await press(app, "Stay");
  assert.equal(await app.page.getByLabel("Outcome (required)").inputValue(), "Wants a price for 40 taps");
  await press(app, "Sign out");
  // The page has a button of the same name, so the search is limited to the alert.
  await app.page.getByRole("alert").getByRole("button", { name: "Sign out" }).click();
  await sees(app, "Sign in");
});

atTheDoor("a sign-in that runs out in the middle of a visit costs nothing of it", async (app) => {
  const { page, context } = app;
  await startVisit(app);
  await page.getByLabel("Outcome (required)").fill("Wants a price for 40 taps");
  await page.waitForTimeout(1_000);

  const allowSignIn = await endSession(app);
  await press(app, "Sync now");
  await sees(app, "Session ended · saved, not sent");
  await allowSignIn();
  // Listening starts before the press, since the page could otherwise open unnoticed.
  const logoutPage = context.waitForEvent("page");
  await press(app, "Sign in again");
  // Signing in waits until the page that was opened has closed again.
  await (await logoutPage).waitForEvent("close");
  await signIn(app, "Fahad Alqahtani");

  await sees(app, "Your visit in progress was restored.");
  assert.equal(await page.getByLabel("Outcome (required)").inputValue(), "Wants a price for 40 taps");
  await press(app, "No follow-up needed");
  await press(app, "Save visit");
  await page.getByText(/^Last sync/).waitFor();
  // The latitude shows that the restored visit kept the position of its start, not only the typed
  // text.
  assert.deepEqual(
    visitsOf(app).map(({ outcome, lat }) => [outcome, lat]),
    [["Wants a price for 40 taps", door.latitude]],
  );
  forgive(app, "status of 40");
});
