import { act, screen } from "@testing-library/react-native";
import { DeviceEventEmitter, Text } from "react-native";
import { LargeButton } from "../kit";
import { renderForDriver } from "../testing/render";
import { DriverScreen } from "./driver-screen";

test("the footer leaves its room to the form while the keyboard is open", async () => {
  const footer = <LargeButton title="Depart" onPress={() => undefined} />;
  await renderForDriver(
    <DriverScreen footer={footer}>
      <Text>Odometer</Text>
    </DriverScreen>,
  );
  const button = () => screen.queryByRole("button", { name: "Depart" });
  const keyboard = (event: string) =>
    act(async () => DeviceEventEmitter.emit(event, { endCoordinates: { screenY: 440, height: 300 } }));
  expect(button()).toBeOnTheScreen();
  await keyboard("keyboardDidShow");
  expect(button()).toBeNull();
  await keyboard("keyboardDidHide");
  expect(button()).toBeOnTheScreen();
});
