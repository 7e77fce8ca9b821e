/*
 * Runs the trip screen in a simulated app and checks what is recorded when a driver sets out for a
 * stop or arrives there. One helper opens the trip and returns the tools to press buttons, reopen
 * the screen and read the recorded events. Tests let simulated time pass before they read those
 * events, so that the app can deliver them, and so that an empty list really means that nothing
 * was sent.
 */
import { type TripStop } from "@tarvo/domain/delivery/trips";
import { act, fireEvent, screen } from "@testing-library/react-native";
import { Linking } from "react-native";
import { type ReactTestInstance } from "react-test-renderer";
import { imran } from "../../../../standin/testing/open-platform";
import { accessibility } from "../../../device/accessibility";
import { DOUBLE_TAP_MS } from "../../../ui/double-tap";
import { createAppOnScreen } from "../../testing/app-on-screen";
import { TripScreen } from "../trip/trip";

/**
 * Keeps the tests from opening real links. Clearing the mock before each test drops the counted
 * calls but keeps success as its default result.
 */
const openMap = jest.spyOn(Linking, "openURL").mockResolvedValue(true);
beforeEach(() => void openMap.mockClear());

/** Opens a trip on the road, whose driver doesn't allow the app his position. */
async function openTrip(nextStop: Partial<TripStop> = {}) {
  const app = createAppOnScreen(imran);
  const { data } = app.platform;
  // Refused before the screen opens, so a departure carries no position; the first test expects
  // lat to be null.
  app.phone.permissions.location = "refused";
  const trip = data.tripsOf(imran.employeeCode!).find(({ status }) => status === "planned")!;
  // Changes the platform's data before the app loads it, so the screen starts with a trip that has
  // already left.
  Object.assign(trip, { status: "in_progress", startedAt: new Date(app.serverNow()).toISOString() });
  Object.assign(trip.stops[0]!, nextStop);
  // Can be called again on the same app, to see what outlived the first screen.
  const open = () => app.open(TripScreen, { params: { trip: trip.id } });
  await open();
  const press = async (name: string) => {
    fireEvent.press(screen.getByRole("button", { name }));
    // Lets the work behind a press finish, yet is short enough for the next press to count as the
    // second of a double tap, which one test relies on.
    await app.pass(50);
  };
  const recorded = () => [...data.events.values()].map(({ event }) => event);
  return { ...app, trip, openAgain: open, press, recorded };
}

test("the departure is stored before the map opens, for which Android may end the app", async () => {
  const { phone, pass, press, openAgain, recorded } = await openTrip();
  // The app ends at the moment the map opens, so only a departure stored earlier can turn up after
  // reopening.
  openMap.mockImplementationOnce(async () => phone.kill());
  await press("Navigate");
  expect(openMap).toHaveBeenCalledTimes(1);
  await openAgain();
  await pass(10_000);
  expect(recorded()).toMatchObject([{ type: "stop.en_route", lat: null }]);
});

test("a departure that could not be stored opens no map", async () => {
  const { phone, press } = await openTrip();
  phone.setDiskFull(true);
  await press("Navigate");
  screen.getByText("Not saved · free up space and retry");
  expect(openMap).not.toHaveBeenCalled();
});

test("a map that no app opens is told, and the departure counts all the same", async () => {
  const { pass, press, recorded } = await openTrip();
  // Only the opening fails here; the departure has been saved by then.
  openMap.mockRejectedValueOnce(new Error("No app"));
  await press("Navigate");
  screen.getByText("Map didn't open · check the maps app");
  await pass(10_000);
  expect(recorded()).toMatchObject([{ type: "stop.en_route" }]);
});

test("without an exact position the saved pin stays, and the arrival can be recorded all the same", async () => {
  const { pass, press, recorded } = await openTrip({ status: "en_route" });
  await press("I have arrived");
  // The second of two quick taps on "I have arrived" hits this button, which ignores it.
  await press("Record arrival only");
  await pass(10_000);
  // The quick second tap has recorded nothing, so the question is still open.
  expect(recorded()).toEqual([]);
  await press("Use my position at the door");
  screen.getByText(/^Stand at the door/);
  await pass(10_000);
  // Without permission no position can be read, so the correction isn't made, and the arrival
  // waits for another answer.
  expect(recorded()).toEqual([]);
  await press("Record arrival only");
  screen.getByRole("button", { name: "Hand over at curb" });
  await pass(10_000);
  expect(recorded()).toMatchObject([{ type: "stop.arrived" }]);
  // An arrival without an answer about the pin lacks the property altogether, rather than holding
  // a null.
  expect(recorded()[0]).not.toHaveProperty("siteCheck");
});

test("the screen reader goes to the question about the pin", async () => {
  const focusOn = jest.spyOn(accessibility, "focusOn");
  const { press } = await openTrip({ status: "en_route" });
  await press("I have arrived");
  // The first argument of the first call is the element that received the focus.
  const [[question]] = focusOn.mock.calls as unknown as [[ReactTestInstance]];
  expect(question.props).toMatchObject({ accessible: true });
});

test("a stop without a site has no pin to ask about", async () => {
  const { pass, press, recorded } = await openTrip({ site: null, navigationUrl: null });
  expect(screen.queryByText("Navigate")).toBeNull();
  // Without a site there is no question in between, so this single press records the arrival.
  await press("I have arrived");
  await pass(10_000);
  expect(recorded()).toMatchObject([{ type: "stop.arrived" }]);
});

test("an arrival counts when the phone is put away while it looks for the door", async () => {
  const { phone, pass, press, openAgain, recorded } = await openTrip({ status: "en_route" });
  phone.permissions.location = "granted";
  // The position never comes, so the app is still waiting for it when it is put away.
  phone.faults.set("current", "hang");
  await press("I have arrived");
  // Waits until the next press no longer counts as the second of a double tap, which would be
  // ignored.
  await pass(DOUBLE_TAP_MS);
  await press("Use my position at the door");
  act(() => phone.setActive(false));
  await pass(1_000);
  act(() => phone.setActive(true));
  await openAgain();
  await pass(10_000);
  expect(recorded()).toMatchObject([{ type: "stop.arrived" }]);
  expect(recorded()[0]).not.toHaveProperty("siteCheck");
});

test("nobody sets out for a stop of a trip that hasn't left, since its load is to be checked first", async () => {
  const { trip, pass, openAgain } = await openTrip();
  // Undoes the departure that the helper has set, so the trip must be opened again to show it.
  Object.assign(trip, { status: "planned", startedAt: null });
  await openAgain();
  await pass(2_000);
  screen.getByText("Load check, then Go");
  expect(screen.queryByText("Navigate")).toBeNull();
});
