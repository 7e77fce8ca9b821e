/*
 * Plays two parts of a driver's day and checks that what the driver needs next is within reach on
 * the screen, not merely present in the page. The first fails a stop and goes through reasons that
 * ask for a photo or a note. The second follows a new driver from loading, through the notice and
 * the start of duty, to the list of all stops. Each step depends on the state that the one before
 * it left in the app.
 */
import assert from "node:assert/strict";
import { type StopFailureReason } from "@tarvo/domain/delivery/vocabulary";
import { type TranslationKey } from "../src/i18n/en";
import { isInReach } from "./app";
import {
  customerOf,
  depart,
  departUnchecked,
  driveTo,
  loadTruck,
  press,
  sees,
  startDay,
  stopsOf,
} from "./driver-day";
import { play } from "./play";

play("what a failed stop asks for comes into sight, with its reason", async (app) => {
  const day = await startDay(app, "Imran Khan", "en");
  const { page, t } = day;
  await departUnchecked(day);
  await driveTo(day, stopsOf(day)[0]);
  await press(day, "driver.stop.fail");

  const reason = (one: StopFailureReason) =>
    page.getByRole("radio", { name: t(`driver.failure.${one}`), exact: true });
  const photo = page.getByRole("button", { name: t("driver.handover.addPhoto") });
  const place = () => reason("customer_absent").boundingBox();
  // Waits until the form has stopped moving.
  await reason("customer_absent").tap({ trial: true });
  const before = await place();
  await reason("customer_absent").tap();
  await photo.waitFor();
  // Choosing this reason brings up the photo button. The choice must keep its exact position and
  // size, so that nothing shifts under the driver's finger.
  assert.deepEqual(await place(), before);

  const note = page.getByRole("textbox", { name: t("driver.failure.note") });
  // Goes from photo to note and back to photo, so each turn has to bring its own need into reach
  // after another was shown.
  for (const [one, needed] of [
    ["site_closed", photo],
    ["other", note],
    ["damaged", photo],
  ] as const) {
    await reason(one).tap();
    await isInReach(needed);
    // The reason has to stay in reach together with its need, so that the driver still sees what
    // was chosen.
    await isInReach(reason(one));
  }
});

play("a new driver sees how to load, that he isn't tracked yet, and all stops at once", async (app) => {
  const day = await startDay(app, "Salem Alharbi", "en");
  const { page, t } = day;
  const [first] = stopsOf(day);
  await press(day, "driver.load.check");
  await isInReach(page.getByText(t("driver.load.armed")));
  await press(day, "driver.back");
  await loadTruck(day);
  await depart(day);

  // The shift's card has the same buttons as the line below the page.
  const inLine = (key: TranslationKey) => page.getByRole("button", { name: t(key), exact: true }).last();
  // A locator searches anew at each use, so this one still works after the reload below.
  const notice = inLine("driver.profile.notice");
  await sees(day, "driver.stop.navigate");
  await isInReach(notice);
  // After a reload, the line with the notice appears only once the page has begun at the stop.
  await page.reload();
  await isInReach(notice);
  await isInReach(page.getByRole("button", { name: t("driver.stop.call"), exact: true }));
  await notice.tap();
  await press(day, "driver.duty.read");
  const start = inLine("driver.duty.start");
  await isInReach(start);
  await start.tap();
  await sees(day, "driver.duty.on");
  // Once duty is on, the button must leave the page altogether, not just be hidden.
  await start.waitFor({ state: "detached" });

  await press(day, "driver.trip.all", { count: 4 });
  await isInReach(page.locator("[aria-expanded]", { hasText: customerOf(day, first) }));
});
