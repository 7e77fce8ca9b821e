import assert from "node:assert/strict";
import { type Locator } from "playwright-core";
import { type TranslationKey } from "../src/i18n/en";
import { DOUBLE_TAP_MS } from "../src/ui/double-tap";
import { comeBack, endSession, signIn, slowDown } from "./app";
import { crash, departUnchecked, fail, press, readNotice, sees, startDay, takeTime } from "./driver-day";
import { forgive, play } from "./play";

/** Returns a function that taps where the button is now, whatever is there by then. */
async function tapOn(button: Locator): Promise<() => Promise<void>> {
  await button.click({ trial: true });
  const { x, y, width, height } = (await button.boundingBox())!;
  return () => button.page().touchscreen.tap(x + width / 2, y + height / 2);
}

/** Taps a second time where the button was, once the first tap has taken effect. */
async function tapTwice(button: Locator, effect: () => Promise<void>): Promise<void> {
  const page = button.page();
  const tap = await tapOn(button);
  // Lengthens the time of a double tap, since a busy machine may be slow to tap again.
  const speedUp = await slowDown(page, DOUBLE_TAP_MS);
  await tap();
  await effect();
  await tap();
  await speedUp();
  // Waits longer than a step takes to be saved and sent.
  await page.waitForTimeout(1_500);
}

play("a double tap that opens the end of a trip doesn't end it", async (app) => {
  const { page, platform } = app;
  const button = (name: string | RegExp) => page.getByRole("button", { name });
  const trip = platform.data.tripsOf("E1002").find(({ status }) => status === "planned")!;
  trip.status = "in_progress";
  trip.startedAt = new Date().toISOString();
  for (const stop of trip.stops) stop.status = "delivered";
  await signIn(app, "Imran Khan");
  await button(/^All stops/).click();
  await page.getByRole("heading", { name: "Trip", exact: true }).waitFor();

  await tapTwice(button("Finish trip").last(), () =>
    page.getByRole("heading", { name: "Trip summary" }).waitFor(),
  );
  assert.equal(trip.status, "in_progress");
});

play("a double tap that closes an explanation doesn't send the truck off", async (app) => {
  const { page, platform } = app;
  const trip = platform.data.tripsOf("E1002").find(({ status }) => status === "planned")!;
  for (const stop of trip.stops) stop.loadedAt = new Date().toISOString();
  await signIn(app, "Imran Khan");
  await page.getByRole("button", { name: "Check the load" }).click();
  await page.getByRole("button", { name: "Go", exact: true }).waitFor();
  await page.getByRole("button", { name: "More: Load order" }).click();

  const close = page.getByRole("dialog").getByRole("button", { name: "Close" });
  await tapTwice(close, () => close.waitFor({ state: "detached" }));
  assert.equal(trip.status, "planned");
});

play("a double tap on why goods have no photo doesn't open the camera for the next ones", async (app) => {
  const day = await startDay(app, "Imran Khan", "en");
  await press(day, "driver.load.check");
  await app.page
    .getByRole("button", { name: day.t("driver.load.more") })
    .first()
    .click();
  await press(day, "driver.load.noPhoto");
  let pictures = 0;
  app.page.on("filechooser", () => (pictures += 1));
  const reason = app.page.getByRole("button", { name: day.t("driver.loadWaiver.loaded_by_others") });
  await tapTwice(reason, () => sees(day, "driver.load.title", { loaded: 1, total: 4 }));
  assert.equal(pictures, 0);
});

play("a double tap that records an arrival doesn't open the handover", async (app) => {
  const day = await startDay(app, "Imran Khan", "en");
  await departUnchecked(day);
  const map = app.context.waitForEvent("page");
  await press(day, "driver.stop.navigate");
  await (await map).close();
  const button = (key: TranslationKey) => app.page.getByRole("button", { name: day.t(key), exact: true });
  await tapTwice(button("driver.stop.arrived"), () => button("driver.stop.skipPin").waitFor());
  assert.ok(await button("driver.stop.skipPin").isVisible());
  await tapTwice(button("driver.stop.skipPin"), () => button("driver.stop.deliver").first().waitFor());
  const handover = app.page.getByRole("heading", { name: day.t("driver.handover.title"), exact: true });
  assert.equal(await handover.count(), 0);
});

play("a double tap on \"I'm OK\" doesn't call for help", async (app) => {
  const day = await startDay(app, "Trial Driver", "en");
  await readNotice(day);
  await departUnchecked(day);
  await sees(day, "driver.duty.on");
  await crash(day);

  const ok = app.page.getByRole("button", { name: day.t("driver.safety.ok"), exact: true });
  await tapTwice(ok, () => sees(day, "driver.safety.answeredOk"));
  await sees(day, "driver.safety.sent");
  assert.deepEqual(
    [...app.platform.data.crashes.values()].map(({ answer, responses }) => [answer, responses]),
    [["ok", []]],
  );
});

play("a double tap that closes a stop leads home, not on to another tab", async (app) => {
  const day = await startDay(app, "Imran Khan", "en");
  await departUnchecked(day);
  await takeTime(day, 20_000);
  await press(day, "driver.stop.fail");
  await app.page.getByRole("radio", { name: day.t("driver.failure.refused") }).click();
  const record = app.page.getByRole("button", { name: day.t("driver.failure.submit") });
  await tapTwice(record, () => sees(day, "driver.undo.action"));
  assert.ok(await app.page.getByRole("tab", { name: day.t("tabs.driver"), selected: true }).isVisible());
});

play("a tap that comes too late to undo the last stop opens nothing else", async (app) => {
  const { page, platform } = app;
  const trip = platform.data.tripsOf("E1002").find(({ status }) => status === "planned")!;
  for (const stop of trip.stops.slice(1)) stop.status = "skipped";
  const day = await startDay(app, "Imran Khan", "en");
  await departUnchecked(day);
  await takeTime(day, 20_000);
  await fail(day, "site_closed");
  const button = (key: TranslationKey) => page.getByRole("button", { name: day.t(key), exact: true });
  const tapUndo = await tapOn(page.getByRole("button", { name: day.t("driver.undo.action") }));
  await slowDown(page, DOUBLE_TAP_MS);
  await button("driver.trip.finish").waitFor();
  await tapUndo();
  // Waits longer than a page takes to open.
  await page.waitForTimeout(1_000);
  assert.ok(await page.getByRole("heading", { name: day.t("deliveries.title"), exact: true }).isVisible());
});

play("a double tap that closes a message doesn't sign the driver out", async (app) => {
  const { page } = app;
  const day = await startDay(app, "Imran Khan", "en");
  await sees(day, "deliveries.title");
  day.trip.loadOrderChanged = true;
  await comeBack(app);
  await sees(day, "driver.trip.reordered");
  await endSession(app);
  await comeBack(app);
  await sees(day, "driver.signedOut");
  const close = page.getByRole("button", { name: day.t("common.close"), exact: true });
  await tapTwice(close, () => close.waitFor({ state: "detached" }));
  assert.ok(await page.getByRole("heading", { name: day.t("deliveries.title"), exact: true }).isVisible());
  forgive(app, "status of 40");
});

play("a double tap that signs out leaves the next person the language", async (app) => {
  const { page } = app;
  const signInPage = page.getByRole("heading", { name: "Sign in", exact: true });
  await signIn(app, "Fahad Alqahtani");
  // Waits until the phone knows that no visit is in progress, since the app would otherwise ask before the sign-out.
  await page.getByText("Pending sync: 0").waitFor();
  await tapTwice(page.getByRole("button", { name: "Sign out" }), () => signInPage.waitFor());
  assert.ok(await signInPage.isVisible());
});

play("a step that is ticked with a double tap stays ticked", async (app) => {
  const { page } = app;
  await signIn(app, "Fahad Alqahtani");
  await page.getByRole("tab", { name: "My day" }).click();
  const details = page.getByRole("button", { name: "Details" }).first();
  const steps = page.getByRole("checkbox");
  await tapTwice(details, () => steps.first().waitFor());
  await tapTwice(steps.first(), () => page.getByRole("checkbox", { checked: true }).waitFor());
  assert.equal(await page.getByRole("checkbox", { checked: true }).count(), 1);
});
