import { act, fireEvent, screen } from "@testing-library/react-native";
import { imran, trial } from "../../../../standin/testing/open-platform";
import { type Phone } from "../../../device/phone";
import { createAppOnScreen } from "../../testing/app-on-screen";
import { TodayScreen } from "./today";

const slowToForget = (phone: Phone): Phone => ({
  ...phone,
  secureStore: { ...phone.secureStore, delete: () => new Promise(() => undefined) },
});

test("a driver reads that his sign-out takes its time, and is asked nothing about a day that is gone", async () => {
  const { open, pass } = createAppOnScreen(imran);
  // The first start signs the driver in, since signing in also clears the key store.
  await open(TodayScreen);
  await open(TodayScreen, { changed: slowToForget });
  await pass(2_000);
  screen.getByText("Today's deliveries");
  for (const name of ["Profile", "Sign out", "Sign out"]) {
    await act(async () => fireEvent.press(screen.getAllByRole("button", { name }).at(-1)!));
    await pass(500);
  }
  screen.getByText("Loading…");
  expect(screen.queryByText(/No saved copy|Available for deliveries/)).toBeNull();
});

test("a driver's own answer is marked, and nobody is available for deliveries once his shift has ended", async () => {
  const { open, pass, phone } = createAppOnScreen(trial);
  await open(TodayScreen);
  await pass(2_000);
  const answer = (name: string) => screen.getByRole("radio", { name });
  fireEvent.press(answer("Unavailable"));
  await pass(2_000);
  expect(answer("Unavailable")).toBeChecked();
  expect(answer("Available")).toBeEnabled();
  // The line below the page asks to read the notice, too.
  const button = (name: string) => screen.getAllByRole("button", { name })[0]!;
  for (const name of [
    "Tracking notice",
    "I have read the notice",
    "Start shift",
    "Use buttons instead",
    "End shift",
  ]) {
    fireEvent.press(button(name));
    await pass(2_000);
  }
  for (const active of [false, true]) {
    act(() => phone.setActive(active));
    await pass(2_000);
  }
  expect(answer("Available")).toBeDisabled();
});

test("a driver closes the message that his stops have another order, until they change again", async () => {
  const { open, pass, phone, platform } = createAppOnScreen(imran);
  const trip = platform.data.tripsOf(imran.employeeCode!).find(({ status }) => status === "planned")!;
  trip.loadOrderChanged = true;
  await open(TodayScreen);
  await pass(2_000);
  const message = "Stop order changed · check the truck";
  screen.getByText(message);
  fireEvent.press(screen.getByRole("button", { name: "Close" }));
  expect(screen.queryByText(message)).toBeNull();
  await pass(500);
  // The system ends the app while he follows the map, and he opens it again.
  await open(TodayScreen);
  await pass(2_000);
  expect(screen.queryByText(message)).toBeNull();
  trip.stops.reverse();
  for (const active of [false, true]) {
    act(() => phone.setActive(active));
    await pass(2_000);
  }
  screen.getByText(message);
});
