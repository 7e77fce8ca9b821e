/*
 * Walks through the app at the size of a small phone and, at chosen pages, compares the browser's
 * layout with the one that a phone would make. The comparison is bundled once into a script, which
 * looksRight runs inside the app's page. The first play covers a driver's day up to a crash, a
 * refused delivery and an ended session, the second a visit. Each check sees only what is on the
 * page at that moment, so the plays wait for a page's text or button before most checks.
 */
import assert from "node:assert/strict";
import { buildSync } from "esbuild";
import { comeBack, endSession, type OpenApp, sees as seesText, signIn } from "./app";
import {
  beforeDelivery,
  confirmHandover,
  crash,
  departUnchecked,
  driveTo,
  fillHandover,
  press,
  readNotice,
  sees,
  startDay,
  stopsOf,
} from "./driver-day";
import { forgive, play } from "./play";

/**
 * Kept in memory as text and never written to disk. The `iife` format with a global name makes the
 * exports reachable as `phoneLayout` for code that is evaluated in the page.
 */
const { outputFiles } = buildSync({
  entryPoints: ["e2e/phone-layout.ts"],
  bundle: true,
  write: false,
  format: "iife",
  globalName: "phoneLayout",
});

async function looksRight({ page }: OpenApp, name: string): Promise<void> {
  // The value of the last expression is a promise, which Playwright awaits. The whole bundle goes
  // along with each call, so a check also works after the page has been loaded anew.
  const found = await page.evaluate<string[]>(`${outputFiles[0]!.text}; phoneLayout.findFaults()`);
  assert.ok(found.length === 0, `On a phone, but not in a browser, ${name} has faults:\n${found.join("\n")}`);
}

/** The narrowest phone, where most rows wrap. */
const SMALL = { width: 320, height: 568 };

play(
  "a driver's pages look on a phone as they do in a browser",
  async (app) => {
    // Set before the day starts, so that its pages are laid out narrow from the beginning.
    await app.page.setViewportSize(SMALL);
    const day = await startDay(app, "Trial Driver", "ar");
    await sees(day, "driver.load.check");
    await looksRight(app, "the home page");
    await readNotice(day);
    await press(day, "driver.load.check");
    await sees(day, "driver.load.armed");
    await looksRight(app, "the load check");
    await press(day, "driver.back");
    await departUnchecked(day);
    const [stop] = stopsOf(day);
    await driveTo(day, stop);
    await fillHandover(day);
    await looksRight(app, "the handover");
    // Has to be arranged before the handover is confirmed. The stop then counts as skipped when
    // the delivery arrives, which leads to the one rejected entry that is awaited further down.
    await beforeDelivery(day, () => (stop.status = "skipped"));
    await confirmHandover(day);

    await sees(day, "driver.duty.on");
    await crash(day);
    await sees(day, "driver.safety.question");
    await looksRight(app, "the question after a crash");
    await press(day, "driver.safety.ok");
    await sees(day, "driver.safety.sent");
    await looksRight(app, "the answered question after a crash");
    await press(day, "driver.safety.close");

    await seesText(app, day.t("driver.sync.rejectedCount", { count: 1 }));
    await endSession(app);
    await comeBack(app);
    await seesText(app, day.t("driver.signedOut"));
    await looksRight(app, "the home page with a refusal in an ended session");
    // Matches the browser's messages about answers with a status from 400 to 409, which this play
    // brings about on purpose.
    forgive(app, "status of 40");
  },
  { locale: "ar" },
);

play("a visit looks on a phone as it does in a browser", async (app) => {
  await app.page.setViewportSize(SMALL);
  await signIn(app, "Fahad Alqahtani");
  const prepare = app.page.getByRole("button", { name: /^Prepare visit/ }).first();
  await prepare.waitFor();
  await looksRight(app, "the plan of visits");
  await prepare.click();
  await app.page.getByRole("button", { name: /^Start without location/ }).click();
  await seesText(app, "Save visit");
  await looksRight(app, "a visit");
});
