import { act, screen } from "@testing-library/react-native";
import { DeviceEventEmitter, Text } from "react-native";
import { LargeButton } from "../kit";
import { renderForDriver } from "../testing/render";
import { DriverScreen } from "./driver-screen";

test("the footer leaves its room to the form while the keyboard is open", async () => {
  const footer = <LargeButton title="Depart" onPress={() => undefined} />;
  const page = (
    <DriverScreen footer={footer}>
      <Text>Odometer</Text>
    </DriverScreen>
  );
  const { unmount } = await renderForDriver(page);
  const button = () => screen.queryByRole("button", { name: "Depart" });
  const keyboard = (event: string) =>
    act(async () => DeviceEventEmitter.emit(event, { endCoordinates: { screenY: 440, height: 300 } }));
  expect(button()).toBeOnTheScreen();
  await keyboard("keyboardDidShow");
  expect(button()).toBeNull();
  await keyboard("keyboardDidHide");
  expect(button()).toBeOnTheScreen();

  // Nothing tells that the keyboard closes together with the app's screen.
  await keyboard("keyboardDidShow");
  unmount();
  await renderForDriver(page);
  expect(button()).toBeOnTheScreen();
});
