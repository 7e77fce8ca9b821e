/*
 * Runs the loading page inside the app against a simulated platform and phone, and judges it by
 * the recorded events, the current path and the text on screen. `openLoad` opens the page for one
 * person's planned trip. Tests then change that trip directly on the platform and call
 * `openAgain`, so that the page starts from the new data. Time moves only through `pass`, which
 * gives requests, timers and redraws their chance to finish between a press and a check.
 */
import { act, fireEvent, screen } from "@testing-library/react-native";
import { faults } from "../../../../standin/misbehaviour";
import { imran, salem } from "../../../../standin/testing/open-platform";
import { toEvents } from "../../../driver/testing/open-day";
import { createAppOnScreen } from "../../testing/app-on-screen";
import { LoadScreen } from "./load";

/**
 * The person needs an employee code and a planned trip, or opening fails. `recorded` is a function
 * so that each call reads the events as they are at that moment.
 */
async function openLoad(person = imran) {
  const app = createAppOnScreen(person);
  const { data } = app.platform;
  const trip = data.tripsOf(person.employeeCode!).find(({ status }) => status === "planned")!;
  const open = () => app.open(LoadScreen, { params: { trip: trip.id } });
  const recorded = () => [...data.events.values()].map(({ event }) => event);
  return { ...app, ...(await open()), openAgain: open, trip, recorded };
}

/**
 * Several rows can have a button of the same name, so this takes the first. It throws if there is
 * none.
 */
const press = (name: string | RegExp) => fireEvent.press(screen.getAllByRole("button", { name })[0]!);

// Nothing is loaded yet, so the first press only brings up the question and the second one
// departs.
test("a truck that leaves leads home, and begins the trip", async () => {
  const { pass, getPathname, trip, recorded } = await openLoad();
  press("Go");
  await pass(500);
  press("Go anyway");
  await pass(10_000);
  expect(recorded()).toMatchObject([{ type: "trip.started", tripId: trip.id }]);
  expect(getPathname()).toBe("/");
});

test("an invoice number reads in Arabic as it does on paper", async () => {
  const { openAgain, phone } = await openLoad(salem);
  phone.secure.set("kelto.locale", "ar");
  await openAgain();
  // U+2068 and U+2069 isolate the number from the right-to-left text around it, so that its parts
  // keep their order.
  screen.getByText("\u2068INV/R2/25/052291\u2069");
});

test("a departure that doesn't fit on the phone says what helps", async () => {
  const { pass, getPathname, phone } = await openLoad();
  // The departure can't be queued now, so the page shows two lines: one about trying again, one
  // about space.
  phone.setDiskFull(true);
  press("Go");
  await pass(500);
  press("Go anyway");
  await pass(10_000);
  screen.getByText(/^Connect and sync/);
  screen.getByText(/free up space/);
  expect(getPathname()).toBe("/page");
});

test("a photo that was taken while Android ended the app is recorded when the driver comes back", async () => {
  const { pass, openAgain, phone, trip, recorded } = await openLoad();
  phone.camera.endsApp = true;
  press(/^Photograph/);
  await pass(10_000);
  // Nothing is recorded before the page opens again, so the event below can only come from the
  // photo that was left behind.
  expect(recorded()).toEqual([]);

  await openAgain();
  await pass(20_000);
  expect(recorded()).toMatchObject([{ type: "stop.loaded", tripId: trip.id }]);
});

test("a loaded truck may leave soon after the loader has confirmed, without the driver's doing", async () => {
  const { openAgain, pass, trip, recorded } = await openLoad();
  // With every stop loaded, the page has no reason to ask about unloaded goods, and the gate alone
  // decides.
  for (const stop of trip.stops) stop.loadedAt = "2026-03-02T04:00:00Z";
  trip.loadingGate = "awaiting_loader";
  await openAgain();
  await pass(10_000);
  press("I checked the truck. Depart");
  trip.loadingGate = "ready";
  // Just over the page's 30 seconds between two reads, so the new gate arrives without a refresh
  // by the driver. The trip must still wait for a second press.
  await pass(31_000);
  expect(recorded()).toEqual([]);
  press("I checked the truck. Depart");
  await pass(10_000);
  expect(recorded()).toMatchObject([{ type: "trip.started", tripId: trip.id }]);
});

test("a driver whose departure is refused stays on the page", async () => {
  const { openAgain, pass, trip } = await openLoad();
  for (const stop of trip.stops) stop.loadedAt = "2026-03-02T04:00:00Z";
  trip.loadingGate = "ready";
  const { getPathname } = await openAgain();
  await pass(10_000);
  // The gate changes after the page has read it, so the page still offers the departure and the
  // platform is the one to refuse.
  trip.loadingGate = "discrepancy";
  press("I checked the truck. Depart");
  await pass(10_000);
  screen.getByText(/confirm departure again/);
  expect(getPathname()).toBe("/page");
  expect(trip.status).toBe("planned");
});

test("a driver whose session has ended reads that, since no other try would help", async () => {
  const { openAgain, pass, platform, identity, trip } = await openLoad(salem);
  for (const stop of trip.stops) stop.loadedAt = "2026-03-02T04:00:00Z";
  trip.loadingGate = "ready";
  await openAgain();
  await pass(10_000);
  platform.misbehave(faults.signedOut);
  press("I checked the truck. Depart");
  await pass(10_000);
  screen.getByText(/confirm departure again/);
  // Until here the app could still hope for a new sign-in, so the advice was to try again. From
  // now on that advice would be useless.
  identity.endSignIns();
  await pass(30_000);
  press("I checked the truck. Depart");
  await pass(10_000);
  screen.getByText(/^Session ended/);
  expect(screen.queryByText(/confirm departure again/)).toBeNull();
});

test("a driver whose departure went through unheard isn't asked for it any more once the app knows", async () => {
  const { openAgain, pass, phone, platform, trip } = await openLoad(salem);
  for (const stop of trip.stops) stop.loadedAt = "2026-03-02T04:00:00Z";
  trip.loadingGate = "ready";
  await openAgain();
  await pass(10_000);
  // Only the first request that carries events is cut off, so the later reads get through and can
  // show that the trip has left.
  platform.misbehave(faults.cutOff, { times: 1, when: toEvents });
  press("I checked the truck. Depart");
  await pass(10_000);
  screen.getByText(/confirm departure again/);
  // Leaving the app and coming back makes it read the trip again.
  for (const active of [false, true]) {
    act(() => phone.setActive(active));
    await pass(2_000);
  }
  screen.getByRole("button", { name: "Done" });
  expect(screen.queryByText(/confirm departure again/)).toBeNull();
});
