import { type OpenApp } from "./app";
import { press, sees, startDay } from "./driver-day";
import { play } from "./play";

const BARS = { top: 24, bottom: 48 };

/** Has the browser take its page for a phone's whole screen, with bars over its edges. */
async function coverEdges({ page, context }: OpenApp): Promise<void> {
  const browser = await context.newCDPSession(page);
  await browser.send("Emulation.setSafeAreaInsetsOverride", { insets: BARS });
}

/** Waits until the page has the same colour behind a bar and beside it. */
async function goesOn({ page }: OpenApp, edge: keyof typeof BARS): Promise<void> {
  // Before the page is laid out between the bars, both are the same.
  await page.waitForTimeout(500);
  const { height } = page.viewportSize()!;
  const places = edge === "top" ? [1, BARS.top + 2] : [height - 1, height - BARS.bottom - 2];
  await page.waitForFunction((heights) => {
    const [behind, beside] = heights.map((y) =>
      document
        .elementsFromPoint(innerWidth / 2, y)
        .map((element) => getComputedStyle(element).backgroundColor)
        .find((color) => color !== "rgba(0, 0, 0, 0)"),
    );
    return behind === beside;
  }, places);
}

play("the colours of a driver's pages and sheets go on behind the phone's bars", async (app) => {
  const day = await startDay(app, "Imran Khan", "en");
  await coverEdges(app);
  await sees(day, "deliveries.title");
  await goesOn(app, "top");
  await press(day, "driver.profile");
  await goesOn(app, "bottom");
  await press(day, "common.close");
  await press(day, "driver.load.check");
  await sees(day, "driver.load.go");
  await goesOn(app, "top");
  await goesOn(app, "bottom");
});
