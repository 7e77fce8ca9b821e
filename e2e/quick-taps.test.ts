import assert from "node:assert/strict";
import { signIn } from "./app";
import { crash, departUnchecked, readNotice, sees, startDay } from "./driver-day";
import { play } from "./play";

play("a double tap that opens the end of a trip doesn't end it", async (app) => {
  const { page, platform } = app;
  const button = (name: string | RegExp) => page.getByRole("button", { name });
  const trip = platform.books.tripsOf("E1002").find(({ status }) => status === "planned")!;
  trip.status = "in_progress";
  trip.startedAt = new Date().toISOString();
  for (const stop of trip.stops) stop.status = "delivered";
  await signIn(app, "Imran Khan");
  await button(/^All stops/).click();
  await page.getByRole("heading", { name: "Trip", exact: true }).waitFor();

  const finish = button("Finish trip").last();
  await finish.click({ trial: true });
  const { x, y, width, height } = (await finish.boundingBox())!;
  const tap = () => page.touchscreen.tap(x + width / 2, y + height / 2);
  await tap();
  await page.getByRole("heading", { name: "Trip summary" }).waitFor();
  await tap();
  // Longer than the end of a trip takes to be saved and sent.
  await page.waitForTimeout(1_500);
  assert.equal(trip.status, "in_progress");
});

play("a double tap on \"I'm OK\" doesn't call for help", async (app) => {
  const { page, platform } = app;
  const day = await startDay(app, "Trial Driver", "en");
  await readNotice(day);
  await departUnchecked(day);
  await sees(day, "driver.duty.on");
  await crash(day);

  const ok = page.getByRole("button", { name: day.t("driver.safety.ok"), exact: true });
  await ok.click({ trial: true });
  const { x, y, width, height } = (await ok.boundingBox())!;
  const tap = () => page.touchscreen.tap(x + width / 2, y + height / 2);
  await tap();
  await sees(day, "driver.safety.answeredOk");
  await tap();
  // Longer than a second answer takes to be saved and sent.
  await page.waitForTimeout(1_500);
  assert.deepEqual(
    [...platform.books.crashes.values()].map(({ answer, responses }) => [answer, responses]),
    [["ok", []]],
  );
});
