import assert from "node:assert/strict";
import { type StopFailureReason } from "@tarvo/domain/delivery/vocabulary";
import { isInReach } from "./app";
import { confirm, depart, driveTo, press, startDay, stopsOf } from "./driver-day";
import { play } from "./play";

play("what the load check and a failed stop ask for is in sight without scrolling", async (app) => {
  const day = await startDay(app, "Imran Khan", "en");
  const { page, t } = day;
  await press(day, "driver.load.check");
  await isInReach(page.getByText(t("driver.load.armed")));
  await depart(day);
  await confirm(day, "driver.load.goAnyway");
  await driveTo(day, stopsOf(day)[0]);
  await press(day, "driver.stop.fail");

  const reason = (one: StopFailureReason) =>
    page.getByRole("radio", { name: t(`driver.failure.${one}`), exact: true });
  const photo = page.getByRole("button", { name: t("driver.handover.addPhoto") });
  const place = () => reason("customer_absent").boundingBox();
  // The form has come to a stop.
  await reason("customer_absent").tap({ trial: true });
  const before = await place();
  await reason("customer_absent").tap();
  await photo.waitFor();
  assert.deepEqual(await place(), before);

  const note = page.getByRole("textbox", { name: t("driver.failure.note") });
  for (const [one, needed] of [
    ["site_closed", photo],
    ["other", note],
    ["damaged", photo],
  ] as const) {
    await reason(one).tap();
    await isInReach(needed);
    await isInReach(reason(one));
  }
});
