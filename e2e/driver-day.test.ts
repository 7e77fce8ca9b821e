/*
 * Plays a driver's working day in the browser build and checks that the platform ends up with what
 * was recorded on the phone. Each story acts through the page, while its `trip` is the platform's
 * own live record: a story reads it to know what to expect, and writes to it to change things
 * behind the app's back. Steps and photos leave the phone on their own time, so a story waits for
 * `seesAllSent` before it reads what the platform has stored. The stories cover the plain day, a
 * day without network, taking a delivery back, a restored draft, refused steps and a crash.
 */
import assert from "node:assert/strict";
import { availableParallelism } from "node:os";
import { describe } from "node:test";
import { failureLabel } from "../src/screens/driver/stop/stop-view";
import { END_FLUSH_MS } from "../src/tracking/runtime/upload/duty";
import { isInReach, slowDown } from "./app";
import {
  beforeDelivery,
  confirm,
  confirmHandover,
  crash,
  customerOf,
  deliver,
  depart,
  departUnchecked,
  type DriverDay,
  driveTo,
  fail,
  fillHandover,
  findNetwork,
  finish,
  loadTruck,
  loseNetwork,
  press,
  readNotice,
  reopenOffline,
  sees,
  seesAllSent,
  signOut,
  startDay,
  type Stop,
  stopsOf,
  takeTime,
} from "./driver-day";
import { forgive, play } from "./play";

interface Start {
  /**
   * The English name under which the person is listed. `startDay` needs a planned trip for him, or
   * the story fails before it begins.
   */
  driver: string;
  language?: "ar" | "en";
}

/**
 * The language goes to two places that must agree: the browser's locale, which the app sees, and
 * the `DriverDay`, by which the story looks up the texts it waits for.
 */
function playDay(name: string, { driver, language = "en" }: Start, story: (day: DriverDay) => Promise<void>) {
  play(name, async (app) => story(await startDay(app, driver, language)), { locale: language });
}

/** The steps that took effect, in the order in which they were taken. */
function stepsOf({ app, trip }: DriverDay): string[] {
  // Asks the platform, not the app, so steps that still wait on the phone are missing until all is
  // sent.
  return app.platform.data.applied(trip.id).map(({ type }) => type);
}

/** Compares what the app tells of a finished trip, item by item, with what the platform has stored. */
async function compareWithPlatform(day: DriverDay): Promise<void> {
  const { page, trip } = day;
  const { data } = day.app.platform;
  await seesAllSent(day);
  // A photo counts only if its upload was confirmed and as many bytes came as its request had
  // announced.
  for (const { request, bytes, confirmedAt } of data.photos.values()) {
    assert.ok(confirmedAt);
    assert.equal(bytes?.length, request.bytes);
  }
  assert.equal(trip.status, "completed");

  await page.getByRole("tab", { name: day.t("driver.trip.number", { n: 1 }) }).click();
  // Skipped stops are in neither count. With two delivered, one failed and one skipped, the
  // summary tells 2 and 1, and the button below it 3, though the loop still opens all four rows.
  const count = (status: string) => trip.stops.filter((stop) => stop.status === status).length;
  const [delivered, failed] = [count("delivered"), count("failed")];
  await sees(day, "driver.trip.summary", { delivered, failed });
  await press(day, "driver.trip.all", { count: delivered + failed });
  for (const stop of trip.stops) {
    const row = page.getByRole("button", { name: customerOf(day, stop) });
    assert.ok((await row.innerText()).includes(day.t(`driver.stopStatus.${stop.status}`)));
    // By the keyboard, since a browser loses a click if the page grows above the row meanwhile, as it may while it loads.
    await row.press("Enter");
    const reason = failureLabel(day.t, stop.failureReason);
    if (stop.status === "delivered") await sees(day, "driver.stop.done", { name: stop.receivedBy });
    if (stop.status === "failed") await sees(day, "driver.stop.failed", { reason });
  }
  await press(day, "driver.back");
}

/** Follows the notice that something was not accepted. */
async function openRefused(day: DriverDay, count = 1): Promise<void> {
  // The notice must be uncovered before it is followed. `count` is part of its text, so a wrong
  // number of refused items fails here.
  await isInReach(day.page.getByText(day.t("driver.sync.rejectedCount", { count })));
  await day.page
    .getByRole("button", { name: `${day.t("driver.sync.open")}: ${day.t("driver.sync.title")}` })
    .click();
}

/**
 * The steps of a stop with a known site: `served("failed")` gives `stop.en_route`, `stop.arrived`,
 * `stop.failed`.
 */
const served = (outcome: string) => ["stop.en_route", "stop.arrived", `stop.${outcome}`];

/** The stories wait a lot, but a browser keeps up to two processors busy, and other files play beside this one. */
const atOnce = Math.max(2, Math.floor(availableParallelism() / 2));

// With twelve processors six stories play at once, and with two or three still two.
describe("a driver's day", { concurrency: atOnce }, () => {
  for (const language of ["en", "ar"] as const) {
    playDay(
      `runs from sign-in to sign-out, in ${language}`,
      { driver: "Salem Alharbi", language },
      async (day) => {
        const [school, villa, house, plot] = stopsOf(day);
        // Set before loading, since `loadTruck` photographs the goods of pending stops only.
        plot.status = "skipped";
        await readNotice(day);
        await loadTruck(day);
        await depart(day);
        await sees(day, "driver.duty.on");
        await isInReach(day.page.getByRole("heading", { name: customerOf(day, school) }));
        await driveTo(day, school);
        await deliver(day);
        await driveTo(day, villa);
        await fail(day, "site_closed");
        await driveTo(day, house);
        await deliver(day, "أبو عمر");
        await finish(day);
        await compareWithPlatform(day);
        assert.deepEqual(stepsOf(day), [
          ...["stop.loaded", "stop.loaded", "trip.started"],
          ...[...served("delivered"), ...served("failed"), ...served("delivered")],
          "trip.completed",
        ]);
        // Must come before signing out, since it only affects timers that are set afterwards.
        await slowDown(day.page, END_FLUSH_MS);
        await signOut(day);
        // Nothing of the customers may stay on the page once the driver has signed out.
        assert.ok(!(await day.page.innerText("body")).includes(customerOf(day, house)));
        const [duty] = day.app.platform.data.duties.values();
        // Not always the last, since tracking may still begin or stop while the phone signs out.
        assert.ok(duty?.transitions.some(({ kind }) => kind === "end"));
      },
    );
  }

  playDay("needs no network, and outlasts the end of the app", { driver: "Imran Khan" }, async (day) => {
    const { data } = day.app.platform;
    const [shop, other, plot, unknown] = stopsOf(day);
    other.status = "skipped";
    await loadTruck(day);
    await press(day, "driver.back");
    await seesAllSent(day);
    const loading = stepsOf(day);
    const arrived = () => data.events.size + data.photos.size;
    // Counted after the loading is sent, so that whatever arrives later was recorded without
    // network.
    const before = arrived();

    await loseNetwork(day);
    await press(day, "driver.load.check");
    await depart(day);
    await driveTo(day, shop);
    await reopenOffline(day);
    // Comes after reopening, since a new page forgets what was set on the simulated phone.
    await takeTime(day, 20_000);
    await deliver(day);
    await sees(day, "driver.undo.action");
    // Ends the app while the delivery can still be undone: it must be kept and sent all the same.
    await reopenOffline(day);
    await driveTo(day, plot);
    await deliver(day, "Abu Omar");
    await driveTo(day, unknown);
    await fail(day, "customer_absent");
    await finish(day);
    // The last stop has no `stop.en_route`, since `driveTo` follows no map for a stop without a
    // site.
    const road = [...served("delivered"), ...served("delivered"), "stop.arrived", "stop.failed"];
    const steps = ["trip.started", ...road, "trip.completed"];
    // One for each of the two deliveries and one for the failure. With the ten steps, 13 items
    // wait.
    const photos = 3;
    const waiting = day.t("driver.sync.waitingCount", { count: steps.length + photos });
    await day.page.getByRole("button", { name: waiting }).waitFor();
    assert.equal(arrived(), before);

    await findNetwork(day);
    await compareWithPlatform(day);
    assert.deepEqual(stepsOf(day), [...loading, ...steps]);
    // An exact sum, so that an item stored twice fails as much as a lost one.
    assert.equal(arrived(), before + steps.length + photos);
    forgive(day.app, "ERR_INTERNET_DISCONNECTED");
  });

  playDay("lets the driver take back what he has just recorded", { driver: "Imran Khan" }, async (day) => {
    const [shop] = stopsOf(day);
    await departUnchecked(day);
    await driveTo(day, shop);
    // A minute to undo, so that a slow machine still finds the button.
    await takeTime(day, 60_000);
    await deliver(day);
    // Back to nothing before the second confirmation, so that it isn't held for a minute too.
    await takeTime(day, 0);
    await day.page.getByRole("button", { name: day.t("driver.undo.action") }).click();
    await day.page.getByRole("checkbox", { name: day.t("driver.handover.partial") }).click();
    // Confirms without filling in anything again, so the photo checked below must have outlasted
    // the undoing.
    await confirmHandover(day);
    await seesAllSent(day);
    const deliveries = day.app.platform.data.applied(shop.id).filter(({ type }) => type === "stop.delivered");
    // The delivery that was taken back must not have reached the platform as a step of its own.
    assert.equal(deliveries.length, 1);
    assert.ok(shop.partial);
    assert.equal(shop.evidence.items.delivery_photo, "done");
  });

  playDay("keeps a half-filled handover when the app ends", { driver: "Imran Khan" }, async (day) => {
    const [shop] = stopsOf(day);
    await departUnchecked(day);
    await driveTo(day, shop);
    await fillHandover(day);
    await day.page.getByRole("textbox", { name: day.t("driver.handover.notes") }).fill("Ten bags missing");
    await day.page.getByRole("checkbox", { name: day.t("driver.handover.partial") }).click();
    // Nothing on the screen tells that the last choice is written.
    await day.page.waitForTimeout(2_000);
    await day.page.reload();
    await sees(day, "driver.handover.draftRestored");
    // Photo, signature, notes and choice can only come from the draft, since nothing is filled in
    // after the reload.
    await confirmHandover(day);
    await seesAllSent(day);
    const delivery = day.app.platform.data.applied(shop.id).at(-1);
    assert.equal(delivery?.type, "stop.delivered");
    assert.deepEqual([delivery.notes, delivery.partial], ["Ten bags missing", true]);
    assert.ok(delivery.signature);
    assert.equal(shop.evidence.items.delivery_photo, "done");
  });

  playDay("shows the way out of a refused step", { driver: "Imran Khan" }, async (day) => {
    const { trip } = day;
    const [shop, other] = stopsOf(day);
    // `refuse` runs when the delivery is already on its way, so the app has offered the step in
    // good faith.
    const deliverRefused = async (stop: Stop, refuse: () => void) => {
      await driveTo(day, stop);
      // Otherwise the photo may go along with the arrival, and arrive before the delivery.
      await seesAllSent(day);
      await beforeDelivery(day, refuse);
      await deliver(day);
    };
    await departUnchecked(day);

    const driver = trip.driver;
    // Without a driver the trip is no longer his, so both the delivery and its photo are refused:
    // two items.
    await deliverRefused(shop, () => (trip.driver = null));
    await openRefused(day, 2);
    await sees(day, "driver.sync.reason.not_found");
    trip.driver = driver;
    // Once for each refused item, since `press` takes the first button of that name.
    await press(day, "driver.sync.retry");
    await press(day, "driver.sync.retry");
    await seesAllSent(day);
    assert.equal(shop.status, "delivered");
    await press(day, "sync.now");

    await press(day, "driver.back");
    // Here the trip stays his, but the stop no longer takes a delivery, so the way out is to
    // discard it.
    await deliverRefused(other, () => (other.status = "skipped"));
    await openRefused(day);
    await sees(day, "driver.sync.reason.not_applied");
    await press(day, "driver.sync.discard");
    await confirm(day, "driver.sync.discard");
    await press(day, "driver.back");
    await seesAllSent(day);
    assert.equal(other.status, "skipped");
    forgive(day.app, "404");
  });

  for (const answer of ["ok", "no_answer"] as const) {
    playDay(`asks after a crash, and tells dispatch: ${answer}`, { driver: "Trial Driver" }, async (day) => {
      const { crashes } = day.app.platform.data;
      await readNotice(day);
      await departUnchecked(day);
      await sees(day, "driver.duty.on");
      await crash(day);
      await sees(day, "driver.safety.question");
      if (answer === "ok") await press(day, "driver.safety.ok");
      // For `no_answer` nothing is pressed, so this waits until the countdown has run out, for
      // which the page's time limit leaves room.
      await sees(day, answer === "ok" ? "driver.safety.sent" : "driver.safety.alertSent");
      const [record] = crashes.values();
      // The size is compared too, so that one crash reported twice fails.
      assert.deepEqual([crashes.size, record?.answer], [1, answer]);
      await press(day, "driver.safety.close");
      await sees(day, "driver.safety.reopen");
    });
  }
});
