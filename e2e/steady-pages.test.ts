import assert from "node:assert/strict";
import { LOAD_WAIVER_REASONS } from "@tarvo/domain/delivery/vocabulary";
import { type Locator } from "playwright-core";
import { addressLine } from "../src/i18n/display";
import { type TranslationKey } from "../src/i18n/en";
import { faults } from "../standin/misbehaviour";
import { comeBack, endSession, isInReach, type OpenApp, sees as seesText, signIn } from "./app";
import {
  beforeDelivery,
  crash,
  customerOf,
  depart,
  departUnchecked,
  type DriverDay,
  driveTo,
  findNetwork,
  loadTruck,
  loseNetwork,
  press,
  readNotice,
  sees,
  startDay,
  type Stop,
  stopsOf,
} from "./driver-day";
import { forgive, play } from "./play";

/** Puts something in the middle of its page, or as near to the page's lower edge as told. */
async function bringUp(element: Locator, block: "center" | "end" = "center"): Promise<void> {
  await element.evaluate((node, to) => node.scrollIntoView({ block: to }), block);
  await isInReach(element);
}

/** Puts a finger on something where it is; a click would first scroll to it. */
async function touch(element: Locator): Promise<void> {
  await isInReach(element);
  const { x, y, width, height } = (await element.boundingBox())!;
  await element.page().touchscreen.tap(x + width / 2, y + height / 2);
}

/** Runs a change that could move an element, and checks that the element stays where it is. */
async function staysInPlace(element: Locator, change: () => Promise<unknown>): Promise<void> {
  const { y } = (await element.boundingBox())!;
  await change();
  // Waits until the page has been laid out again.
  await element.page().waitForTimeout(700);
  const moved = (await element.boundingBox())!.y - y;
  // Heights are measured in whole points.
  assert.ok(Math.abs(moved) <= 1, `moved by ${moved}`);
}

/** Draws a finger over something where it is, by points that are shares of its width and height. */
async function draw(element: Locator, ...way: [x: number, y: number][]): Promise<void> {
  await isInReach(element);
  const { x, y, width, height } = (await element.boundingBox())!;
  const browser = await element.page().context().newCDPSession(element.page());
  for (const [index, [across, down]] of way.entries()) {
    await browser.send("Input.dispatchTouchEvent", {
      type: index === 0 ? "touchStart" : "touchMove",
      touchPoints: [{ x: x + across * width, y: y + down * height }],
    });
  }
  await browser.send("Input.dispatchTouchEvent", { type: "touchEnd", touchPoints: [] });
}

const SMALL = { width: 360, height: 592 };

const button = ({ page }: OpenApp, name: string | RegExp) => page.getByRole("button", { name });

play("the steps of a task stay where they are when one is confirmed", async (app) => {
  const steps = app.page.getByRole("checkbox");
  await signIn(app, "Fahad Alqahtani");
  await app.page.getByRole("tab", { name: "My day" }).click();
  await button(app, "Details").first().click();
  await bringUp(steps.first());
  await staysInPlace(steps.nth(1), async () => {
    await touch(steps.first());
    await seesText(app, "Update confirmed");
  });
});

play("the end of a long task list answers in sight when the next page doesn't come", async (app) => {
  await signIn(app, "Fahad Alqahtani");
  await app.page.getByRole("tab", { name: "My day" }).click();
  const more = button(app, "Load more");
  await bringUp(more);
  app.platform.misbehave(faults.failing());
  await staysInPlace(more, async () => {
    await touch(more);
    await isInReach(app.page.getByText(/^Couldn't refresh/));
  });
  forgive(app, "status of 500");
});

play("a refresh that fails leaves the visit's buttons under the finger", async (app) => {
  const { page, platform } = app;
  await signIn(app, "Fahad Alqahtani");
  await button(app, "Prepare visit").first().click();
  await button(app, /^Start without location/).click();
  const save = button(app, "Save visit");
  await bringUp(save);
  await touch(button(app, "In a week"));
  await staysInPlace(save, async () => {
    platform.misbehave(faults.failing());
    await comeBack(app);
    await page.getByText("Could not connect. Retry when online.").waitFor();
  });
  forgive(app, "status of 500");
});

play(
  "the plan goes on at the customer who was opened from it, also after a look at a neighbour",
  async (app) => {
    await signIn(app, "Fahad Alqahtani");
    const far = button(app, "Prepare visit: North Electric");
    await far.click();
    await button(app, / km/).first().click();
    await button(app, "Back to today's plan").click();
    await isInReach(far);
  },
);

play(
  "in an ended session the answer to a tap is in sight, and the link to sign in stays in place",
  async (app) => {
    const { page } = app;
    await page.setViewportSize({ width: 320, height: 568 });
    await signIn(app, "Fahad Alqahtani");
    const prepare = button(app, /^Prepare visit/).first();
    await prepare.waitFor();
    // In an ended session a customer of the plan opens all the same, unless the platform refuses to tell of him.
    app.platform.misbehave(faults.failing(422), { when: ({ url }) => url.includes("/visit-preparation") });
    await endSession(app);
    await button(app, "Sync now").click();
    const again = button(app, "Sign in again");
    await again.waitFor();
    await bringUp(prepare);
    await staysInPlace(again, async () => {
      await touch(prepare);
      await isInReach(page.getByText(/^Could not connect/));
    });
    forgive(app, "status of 4");
  },
);

play("a stop that is opened on the trip's page stays in sight, and its name too", async (app) => {
  const day = await startDay(app, "Imran Khan", "en");
  await departUnchecked(day);
  await press(day, "driver.trip.all", { count: 4 });
  const row = (stop: Stop) => app.page.locator("[aria-expanded]", { hasText: customerOf(day, stop) });
  for (const stop of stopsOf(day).toReversed()) {
    await bringUp(row(stop));
    if ((await row(stop).getAttribute("aria-expanded")) === "true") continue;
    await touch(row(stop));
    await isInReach(row(stop));
    await isInReach(app.page.getByRole("heading", { name: customerOf(day, stop) }));
  }
});

play("the signal comes and goes without moving a driver's home, and says so in sight", async (app) => {
  const day = await startDay(app, "Imran Khan", "en");
  await departUnchecked(day);
  const details = button(app, day.t("driver.stop.details"));
  const line = app.page.getByText(/^No signal/);
  await bringUp(details, "end");
  await touch(app.page.getByRole("heading", { name: customerOf(day, stopsOf(day)[0]) }));
  await staysInPlace(details, async () => {
    await loseNetwork(day);
    await line.waitFor();
  });
  await staysInPlace(details, async () => {
    await findNetwork(day);
    await line.waitFor({ state: "detached" });
  });

  const today = app.page.getByRole("tab", { name: day.t("driver.day.today") });
  await bringUp(today);
  await touch(today);
  await loseNetwork(day);
  await isInReach(line);
  forgive(app, "ERR_INTERNET_DISCONNECTED");
});

play("what a tap opens comes out from behind the footer", async (app) => {
  const day = await startDay(app, "Salem Alharbi", "en");
  await press(day, "driver.load.check");
  await sees(day, "driver.load.armed");
  const openMenus = async (look: (menu: Locator) => Promise<void>) => {
    for (const menu of await button(app, new RegExp(`^${day.t("driver.load.more")}`)).all()) {
      await bringUp(menu, "end");
      await touch(menu);
      await isInReach(button(app, day.t("driver.load.notOnTruck")));
      await look(menu);
    }
  };
  await openMenus(isInReach);
  // On a small screen an open menu takes the whole page.
  await app.page.setViewportSize(SMALL);
  await openMenus(async () => {
    await touch(button(app, day.t("driver.load.noPhoto")));
    for (const reason of LOAD_WAIVER_REASONS)
      await isInReach(button(app, new RegExp(`${day.t(`driver.loadWaiver.${reason}`)}$`)));
  });
});

play("a call that fails says so under its button, with other numbers to call", async (app) => {
  const day = await startDay(app, "Trial Driver", "en");
  await readNotice(day);
  await departUnchecked(day);
  const call = button(app, /^Call /).last();
  await bringUp(call, "end");
  await app.page.evaluate("simulatedPhone.module.present = false");
  await touch(call);
  await isInReach(app.page.getByText(/^Phone app didn.t open/));
  await isInReach(button(app, day.t("driver.safety.ambulance997")));
});

play("no button of the question after a crash moves when it is answered", async (app) => {
  // A screen so high that the question is in its middle.
  await app.page.setViewportSize({ width: 412, height: 915 });
  const day = await startDay(app, "Trial Driver", "en");
  await readNotice(day);
  await departUnchecked(day);
  await sees(day, "driver.duty.on");
  await crash(day);
  const names = ["driver.safety.ok", "driver.safety.help", "driver.safety.emergency911"] as const;
  const [ok, help, emergency] = names.map((name) =>
    app.page.getByRole("button", { name: day.t(name), exact: true }),
  ) as [Locator, Locator, Locator];
  const answer = async (button: Locator, answered: TranslationKey) => {
    await touch(button);
    await seesText(app, day.t(answered));
  };
  await staysInPlace(help, () =>
    staysInPlace(emergency, () => staysInPlace(ok, () => answer(ok, "driver.safety.answeredOk"))),
  );
  await staysInPlace(emergency, () => staysInPlace(ok, () => answer(help, "driver.safety.answeredHelp")));
});

/** Where a stop is, the day's first one unless told otherwise, what to mind there and whom to call. */
function factsOf(day: DriverDay, { site } = stopsOf(day)[0]): [Locator, Locator, Locator] {
  const { app, t, language } = day;
  return [
    app.page.getByText(addressLine(site, language)),
    button(app, t("common.more", { title: t("driver.sheet.stopNotes.title") })),
    app.page.getByRole("button", { name: t("driver.stop.call"), exact: true }),
  ];
}

play("on a small phone the next stop comes first, and a question shows all of its answers", async (app) => {
  await app.page.setViewportSize({ width: 360, height: 560 });
  const day = await startDay(app, "Imran Khan", "en");
  await departUnchecked(day);
  const facts = factsOf(day);
  for (const fact of facts) await isInReach(fact);
  await staysInPlace(facts[0], async () => {
    await loseNetwork(day);
    await app.page.getByText(/^No signal/).waitFor();
  });
  await findNetwork(day);
  forgive(app, "ERR_INTERNET_DISCONNECTED");
  const map = app.context.waitForEvent("page");
  await press(day, "driver.stop.navigate");
  await (await map).close();
  await press(day, "driver.stop.arrived");
  for (const answer of ["driver.stop.confirmPin", "driver.stop.correctPin", "driver.stop.skipPin"] as const)
    await isInReach(button(app, day.t(answer)));
});

play("a driver loads, hands over and reads what was refused without scrolling", async (app) => {
  const day = await startDay(app, "Salem Alharbi", "en");
  const { page, t } = day;
  const photograph = async (name: Locator) => {
    const [camera] = await Promise.all([page.waitForEvent("filechooser"), touch(name)]);
    await camera.setFiles("assets/icon.png");
  };
  await readNotice(day);
  await press(day, "driver.load.check");
  const armed = page.getByText(t("driver.load.armed"));
  await isInReach(armed);
  // The goods of one stop are on the truck already. He begins with the last ones in the list, the first ones to deliver.
  const last = button(app, t("driver.load.photoRow", { customer: customerOf(day, stopsOf(day)[0]) }));
  await bringUp(last);
  for (const [index, goods] of [last, armed, armed].entries()) {
    await photograph(goods);
    await sees(day, "driver.load.title", { loaded: index + 2, total: 4 });
  }
  await depart(day);
  const [stop] = stopsOf(day);
  await driveTo(day, stop);

  await press(day, "driver.stop.deliver");
  await photograph(button(app, t("driver.handover.addPhoto")));
  await button(app, t("driver.handover.removePhoto")).waitFor();
  const pad = page.getByRole("img", { name: t("driver.handover.signature") });
  const swipe = page.getByTestId("swipe-track").last();
  await staysInPlace(swipe, () => draw(pad, [0.1, 0.9], [0.2, 0.1], [0.3, 0.9]));
  await draw(pad, [0.6, 0.9], [0.7, 0.1], [0.8, 0.9]);
  await pad.locator("path").nth(1).waitFor();

  await beforeDelivery(day, () => (stop.status = "skipped"));
  await draw(swipe, [0.1, 0.5], [0.5, 0.5], [0.95, 0.5]);
  const refused = page.getByText(t("driver.sync.rejectedCount", { count: 1 }));
  await refused.waitFor();
  // The page moves once more when the trip is there without the stop.
  await sees(day, "driver.stop.position", { n: 1, total: 3 });
  const next = stopsOf(day)[1];
  const seesRefusalAndStop = async () => {
    for (const needed of [refused, ...factsOf(day, next)]) await isInReach(needed);
  };
  await seesRefusalAndStop();
  await driveTo(day, next);
  await seesRefusalAndStop();
  await page.evaluate("simulatedPhone.location.enabled = false");
  await isInReach(page.getByRole("button", { name: t("driver.recovery.action.location") }).last());
  await seesRefusalAndStop();
});

/** A driver with shifts, whose first trip leaves. */
async function departOnShift(app: OpenApp): Promise<DriverDay> {
  await app.page.setViewportSize(SMALL);
  const day = await startDay(app, "Salem Alharbi", "en");
  await readNotice(day);
  await loadTruck(day);
  await depart(day);
  return day;
}

const allStops = ({ app, t }: DriverDay) => button(app, t("driver.trip.all", { count: 4 }));

/** Opens the app again on a phone with low letters, and lets its own font come only once the page is drawn. */
async function reopenBeforeFont({ page }: OpenApp, isDrawn: () => Promise<void>): Promise<void> {
  await page.addInitScript(`{
    // The app waits 12 s for a font, in which a busy machine may not draw the page.
    const { setTimeout } = window;
    window.setTimeout = (run, ms, ...rest) => setTimeout(run, ms === 12000 ? 1e9 : ms, ...rest);
    addEventListener("DOMContentLoaded", () => {
      const lowLetters = "[dir]:not([style*=IBMPlex]) { line-height: 1 }";
      document.head.append(Object.assign(document.createElement("style"), { textContent: lowLetters }));
    });
  }`);
  let letFontCome = () => {};
  const drawn = new Promise<void>((resolve) => (letFontCome = resolve));
  await page.route(/IBMPlex.*ttf$/, (route) => drawn.then(() => route.continue()));
  // Doesn't wait for the page to count as loaded, since it does so only with its font.
  await page.reload({ waitUntil: "commit" });
  await isDrawn();
  letFontCome();
  await page.locator("[style*=IBMPlex]").first().waitFor();
}

play("a driver with shifts has his stop before him from the departure to the door", async (app) => {
  const day = await departOnShift(app);
  const facts = factsOf(day);
  const seesStop = async () => {
    await sees(day, "driver.duty.on");
    for (const fact of facts) await isInReach(fact);
  };
  await seesStop();
  await bringUp(allStops(day));
  await driveTo(day, stopsOf(day)[0]);
  await seesStop();
  await staysInPlace(facts[0], async () => {
    await app.page.evaluate("simulatedPhone.module.settings.backgroundRestricted = true");
    await sees(day, "driver.blocker.title");
  });
  // The system ends the app, and the driver opens it again.
  await reopenBeforeFont(app, seesStop);
  await seesStop();
  await app.page.evaluate("simulatedPhone.location.enabled = false");
  await sees(day, "driver.duty.trackingOff");
  for (const fact of facts) await isInReach(fact);
});

play("a driver whose location is off has his stop before him, and the button that helps", async (app) => {
  await app.page.evaluate("simulatedPhone.location.enabled = false");
  // Keeps it off when the app is opened again.
  await app.page.addInitScript(`Object.defineProperty(globalThis, "simulatedPhone", {
    set(phone) {
      phone.location.enabled = false;
      Object.defineProperty(globalThis, "simulatedPhone", { value: phone });
    },
    configurable: true,
  })`);
  const day = await departOnShift(app);
  const seesBoth = async () => {
    // The shift's card has such a button, too.
    await isInReach(button(app, day.t("driver.recovery.action.location")).last());
    for (const fact of factsOf(day)) await isInReach(fact);
  };
  await seesBoth();
  await bringUp(allStops(day));
  await driveTo(day, stopsOf(day)[0]);
  await seesBoth();
  await app.page.reload();
  await seesBoth();
});
