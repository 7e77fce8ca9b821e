/*
 * Opens a list, presses one of its items, puts another page above that, and then sends Android's
 * back press three times. Each press must uncover just the page beneath: the item, the list, and
 * at last home.
 */
import { act, fireEvent, screen } from "@testing-library/react-native";
import { router } from "expo-router";
import { DeviceEventEmitter } from "react-native";
import { salesman, trial } from "../../standin/testing/open-platform";
import { GalleryRoute } from "./driver/gallery/gallery";
import { TodayScreen } from "./employee/visits/visits";
import { createAppOnScreen } from "./testing/app-on-screen";

// The test emits `hardwareBackPress` itself, and it is the Android module that passes this event
// on to the listeners of `BackHandler`.
jest.mock("react-native/Libraries/Utilities/BackHandler", () =>
  jest.requireActual("react-native/Libraries/Utilities/BackHandler.android"),
);

test.each([
  { list: "Today", item: /^Prepare visit/, opened: "Customer prep", person: salesman, Page: TodayScreen },
  {
    list: "Design gallery",
    item: "No saved copy",
    opened: "No saved copy",
    person: trial,
    Page: GalleryRoute,
  },
])("Android's way back leads from $opened to $list, and then home", async ({ list, item, opened, ...of }) => {
  const { open, pass } = createAppOnScreen(of.person);
  await open(of.Page);
  await pass(2_000);
  fireEvent.press(screen.getAllByRole("button", { name: item })[0]!);
  await pass(2_000);
  act(() => router.push("/above"));
  await pass(500);
  screen.getByText("Another page");
  // The first press only takes `/above` away, so the item's heading must show again before the
  // list's.
  for (const heading of [opened, list]) {
    act(() => void DeviceEventEmitter.emit("hardwareBackPress"));
    await pass(500);
    screen.getByRole("heading", { name: heading });
  }
  act(() => void DeviceEventEmitter.emit("hardwareBackPress"));
  await pass(500);
  screen.getByText("Home");
});
