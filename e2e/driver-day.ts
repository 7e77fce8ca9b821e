import assert from "node:assert/strict";
import { type StopFailureReason } from "@tarvo/domain/delivery/vocabulary";
import { type Locator, type Page } from "playwright-core";
import { customerLabel, driverDisplayText } from "../src/i18n/display";
import { type TranslationKey } from "../src/i18n/en";
import { isRtl } from "../src/i18n/locales";
import { type Translate, translate, type TranslationParams } from "../src/i18n/translate";
import { people } from "../standin/people";
import { type LiveTrip } from "../standin/trip-record";
import { type OpenApp, signIn } from "./app";

export type Stop = LiveTrip["stops"][number];
type Language = "ar" | "en";

/** A driver with the app in his hand, and the trip that he drives, as the platform has it. */
export interface DriverDay {
  app: OpenApp;
  page: Page;
  trip: LiveTrip;
  language: Language;
  t: Translate;
}

/** Signs a driver in on the morning of a trip. */
export async function startDay(app: OpenApp, name: string, language: Language): Promise<DriverDay> {
  const { page, context, platform } = app;
  await context.grantPermissions(["geolocation"]);
  await context.setGeolocation({ latitude: 24.7, longitude: 46.7, accuracy: 8 });
  const driver = people.find(({ nameEn }) => nameEn === name)?.employeeCode;
  const trip = platform.data.trips.find((one) => one.driver?.code === driver && one.status === "planned");
  assert.ok(trip);
  await signIn(app, name);
  return { app, page, trip, language, t: (key, params) => translate(language, key, params) };
}

/** A text as the screens show it. */
function shown({ t, language }: DriverDay, key: TranslationKey, params?: TranslationParams): string {
  return driverDisplayText(t(key, params), isRtl(language));
}

export function customerOf({ t, language }: DriverDay, stop: Stop): string {
  return customerLabel(stop, t, language);
}

/** What a screen reader calls a button is its text, unless it was given a better name. */
function button(day: DriverDay, key: TranslationKey, params?: TranslationParams): Locator {
  const named = (name: string) => day.page.getByRole("button", { name, exact: true });
  return named(shown(day, key, params))
    .or(named(day.t(key, params)))
    .first();
}

export async function press(day: DriverDay, key: TranslationKey, params?: TranslationParams): Promise<void> {
  await button(day, key, params).click();
}

/** Answers the question that an action has put. */
export async function confirm(day: DriverDay, key: TranslationKey): Promise<void> {
  await day.page
    .getByRole("alert")
    .getByRole("button", { name: day.t(key), exact: true })
    .click();
}

/** Waits for a visible text, since screens below the open one may have the same text. */
async function seesText({ page }: DriverDay, text: string): Promise<void> {
  await page.getByText(text, { exact: true }).filter({ visible: true }).first().waitFor();
}

export async function sees(day: DriverDay, key: TranslationKey, params?: TranslationParams): Promise<void> {
  await seesText(day, shown(day, key, params));
}

export async function seesAllSent(day: DriverDay): Promise<void> {
  await seesText(day, `✓ ${day.t("driver.sync.allSent")}`);
}

/** The stops of the trip, which dispatch may still change. */
export function stopsOf({ trip }: DriverDay): [Stop, Stop, Stop, Stop] {
  return trip.stops as [Stop, Stop, Stop, Stop];
}

/** Takes the network away. Only the app's own files still load, since a real phone has them stored. */
export async function loseNetwork({ app }: Pick<DriverDay, "app">): Promise<void> {
  const { context, platform } = app;
  await context.route("**", async (route) => {
    const { origin, pathname } = new URL(route.request().url());
    const isPartOfApp = origin === platform.address && !/^\/(v1|storage|oauth2)\//.test(pathname);
    if (isPartOfApp) await route.fulfill({ response: await route.fetch() });
    else await route.abort("internetdisconnected");
  });
  await context.setOffline(true);
}

/** The system ends the app, and the driver opens it again. */
export async function reopenOffline({ app }: Pick<DriverDay, "app">): Promise<void> {
  await app.page.goto(app.platform.address);
  // Goes online for a moment, since the browser takes a new page to be online until the next change.
  await app.context.setOffline(false);
  await app.context.setOffline(true);
}

export async function findNetwork({ app }: Pick<DriverDay, "app">): Promise<void> {
  // Waits for files of the app that are still being answered, so that none is answered twice.
  await app.context.unrouteAll({ behavior: "wait" });
  await app.context.setOffline(false);
}

export async function readNotice(day: DriverDay): Promise<void> {
  await press(day, "driver.profile.notice");
  await press(day, "driver.duty.read");
}

export async function loadTruck(day: DriverDay): Promise<void> {
  await press(day, "driver.load.check");
  for (const stop of day.trip.stops.filter(({ status, loadedAt }) => status === "pending" && !loadedAt)) {
    const goods = day.t("driver.load.photoRow", { customer: customerOf(day, stop) });
    await photograph(day, goods);
    await day.page.getByRole("button", { name: goods }).waitFor({ state: "detached" });
  }
  await sees(day, "driver.load.allLoaded");
}

export async function depart(day: DriverDay): Promise<void> {
  await press(day, day.trip.loading ? "driver.load.confirmGo" : "driver.load.go");
}

/** Departs without having checked the goods, as a driver does who loaded before opening the app. */
export async function departUnchecked(day: DriverDay): Promise<void> {
  await press(day, "driver.load.check");
  await depart(day);
  await confirm(day, "driver.load.goAnyway");
}

/** Follows the map to the next stop, and comes back to the app at the door. */
export async function driveTo(day: DriverDay, { site }: Stop): Promise<void> {
  if (!site) return press(day, "driver.stop.arrived");
  const map = day.app.context.waitForEvent("page");
  await press(day, "driver.stop.navigate");
  await (await map).close();
  await press(day, "driver.stop.arrived");
  await press(day, site.lat === null ? "driver.stop.correctPin" : "driver.stop.confirmPin");
  // Returns only once the arrival is saved, since the next step of a test may end the app.
  await sees(day, "driver.stop.deliver");
}

export async function deliver(day: DriverDay, newReceiver?: string): Promise<void> {
  await fillHandover(day, newReceiver);
  await confirmHandover(day);
}

export async function fillHandover(day: DriverDay, newReceiver?: string): Promise<void> {
  await press(day, "driver.stop.deliver");
  await photograph(day, day.t("driver.handover.addPhoto"));
  // Waits for the photo, since it pushes down the signature pad.
  await day.page.getByRole("button", { name: day.t("driver.handover.removePhoto") }).waitFor();
  if (newReceiver) await day.page.getByLabel(day.t("driver.handover.receiverName")).fill(newReceiver);
  const pad = day.page.getByRole("img", { name: day.t("driver.handover.signature") });
  await slide(day, pad, [0.2, 0.7], [0.4, 0.2], [0.5, 0.7], [0.8, 0.4]);
}

export async function confirmHandover(day: DriverDay): Promise<void> {
  const [from, to] = isRtl(day.language) ? [0.9, 0.05] : [0.1, 0.95];
  await slide(day, button(day, "driver.handover.submit"), [from, 0.5], [to, 0.5]);
}

/** Changes something on the platform just before the next delivery arrives there, so that the app can't know earlier. */
export async function beforeDelivery({ app }: DriverDay, change: () => void): Promise<void> {
  const steps = "**/v1/me/trip-events";
  await app.context.route(steps, async (route) => {
    const isDelivery = route.request().postDataJSON().type === "stop.delivered";
    if (isDelivery) change();
    await route.continue();
    if (isDelivery) await app.context.unroute(steps);
  });
}

export async function fail(day: DriverDay, reason: StopFailureReason): Promise<void> {
  await press(day, "driver.stop.fail");
  await day.page.getByRole("radio", { name: day.t(`driver.failure.${reason}`), exact: true }).click();
  await photograph(day, day.t("driver.handover.addPhoto"));
  await press(day, "driver.failure.submit");
}

/** A stop can be taken back for as long as the phone's settings say, also on a machine that is slow to do so. */
export async function takeTime({ page }: DriverDay, ms: number): Promise<void> {
  await page.evaluate(`simulatedPhone.accessibility.recommendedTimeoutMs = async () => ${ms}`);
}

/** Looks at what the trip has come to, and ends it there. */
export async function finish(day: DriverDay): Promise<void> {
  await press(day, "driver.trip.finish");
  await sees(day, "driver.finish.summary");
  await press(day, "driver.trip.finish");
  await sees(day, "deliveries.title");
}

export async function signOut(day: DriverDay): Promise<void> {
  await press(day, "driver.profile");
  await day.page
    .getByRole("dialog")
    .getByRole("button", { name: day.t("signOut") })
    .click();
  const service = day.app.context.waitForEvent("page");
  await confirm(day, "signOut");
  await sees(day, "signIn.title");
  const page = await service;
  if (!page.isClosed()) await page.waitForEvent("close");
}

/** The simulated truck gets up speed, and stops dead. */
export async function crash({ page }: DriverDay): Promise<void> {
  await page.evaluate(
    "simulatedPhone.truck.drive([{ to: { lat: 24.7, lng: 46.7 }, kmh: 60, accelerationMps2: 2 }])",
  );
  await page.waitForFunction("simulatedPhone.truck.state().speedMps > 16");
  await page.evaluate("simulatedPhone.crash()");
}

/** Presses what opens the camera, and takes a picture. */
async function photograph({ page }: DriverDay, name: string): Promise<void> {
  const [camera] = await Promise.all([
    page.waitForEvent("filechooser"),
    page.getByRole("button", { name }).click(),
  ]);
  await camera.setFiles("assets/icon.png");
}

/** Moves a finger over something, by points that are shares of its width and height. */
async function slide({ page }: DriverDay, over: Locator, ...way: [x: number, y: number][]): Promise<void> {
  await over.click({ trial: true });
  const box = await over.boundingBox();
  assert.ok(box);
  for (const [index, [x, y]] of way.entries()) {
    await page.mouse.move(box.x + x * box.width, box.y + y * box.height, { steps: 4 });
    if (index === 0) await page.mouse.down();
  }
  await page.mouse.up();
}
