import { act, fireEvent, screen } from "@testing-library/react-native";
import { DeviceEventEmitter, KeyboardAvoidingView, Text } from "react-native";
import { PageFrame } from "./page-frame";
import { renderForDriver } from "./testing/render";

test("a page ends above the keyboard", async () => {
  await renderForDriver(
    <PageFrame edges={["top"]}>
      <Text>Notes</Text>
    </PageFrame>,
  );
  const frame = screen.UNSAFE_getByType(KeyboardAvoidingView);
  const layout = { x: 0, y: 0, width: 360, height: 740 };
  await act(async () => {
    fireEvent(screen.getByText("Notes"), "layout", { persist: () => {}, nativeEvent: { layout } });
    DeviceEventEmitter.emit("keyboardWillShow", { endCoordinates: { screenY: 440 } });
  });
  expect(frame.findAllByType("View" as never)[0]).toHaveStyle({ paddingBottom: 300 });
});
