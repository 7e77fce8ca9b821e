import { fireEvent, screen } from "@testing-library/react-native";
import { imran } from "../../../../standin/testing/open-platform";
import { createAppOnScreen } from "../../testing/app-on-screen";
import { LoadScreen } from "./load";

async function openLoad() {
  const app = createAppOnScreen(imran);
  const { data } = app.platform;
  const trip = data.tripsOf(imran.employeeCode!).find(({ status }) => status === "planned")!;
  const open = () => app.open(LoadScreen, { params: { trip: trip.id } });
  const recorded = () => [...data.events.values()].map(({ event }) => event);
  return { ...app, ...(await open()), openAgain: open, trip, recorded };
}

const press = (name: string | RegExp) => fireEvent.press(screen.getAllByRole("button", { name })[0]!);

test("a truck that leaves leads home, and begins the trip", async () => {
  const { pass, getPathname, trip, recorded } = await openLoad();
  press("Go");
  await pass(500);
  press("Go anyway");
  await pass(10_000);
  expect(recorded()).toMatchObject([{ type: "trip.started", tripId: trip.id }]);
  expect(getPathname()).toBe("/");
});

test("a departure that doesn't fit on the phone says what helps", async () => {
  const { pass, getPathname, phone } = await openLoad();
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
  expect(recorded()).toEqual([]);

  await openAgain();
  await pass(20_000);
  expect(recorded()).toMatchObject([{ type: "stop.loaded", tripId: trip.id }]);
});

test("a loaded truck may leave soon after the loader has confirmed, without the driver's doing", async () => {
  const { openAgain, pass, trip, recorded } = await openLoad();
  for (const stop of trip.stops) stop.loadedAt = "2026-03-02T04:00:00Z";
  trip.loadingGate = "awaiting_loader";
  await openAgain();
  await pass(10_000);
  press("I checked the truck. Depart");
  trip.loadingGate = "ready";
  await pass(31_000);
  expect(recorded()).toEqual([]);
  press("I checked the truck. Depart");
  await pass(10_000);
  expect(recorded()).toMatchObject([{ type: "trip.started", tripId: trip.id }]);
});
