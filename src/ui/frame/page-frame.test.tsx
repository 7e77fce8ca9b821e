/*
 * Renders the frame as a page and as a sheet, feeds it a layout and a keyboard event, and checks
 * the padding that results below the text.
 */
import { act, fireEvent, screen } from "@testing-library/react-native";
import { DeviceEventEmitter, KeyboardAvoidingView, Text } from "react-native";
import { paddingsAround, renderForDriver } from "../testing/render";
import { PageFrame } from "./page-frame";

test.each([
  { what: "a page", onSheet: false, height: 740, covered: 300 },
  // The keyboard has lifted the sheet by 41.
  { what: "a sheet", onSheet: true, height: 659, covered: 259 },
])("$what ends right above the keyboard", async ({ onSheet, height, covered }) => {
  await renderForDriver(
    <PageFrame edges={["top", "bottom"]} onSheet={onSheet}>
      <Text>Notes</Text>
    </PageFrame>,
  );
  const { above, below } = paddingsAround(screen.UNSAFE_getByType(KeyboardAvoidingView));
  const layout = { x: 0, y: above, width: 360, height: height - above - below };
  await act(async () => {
    fireEvent(screen.getByText("Notes"), "layout", { persist: () => {}, nativeEvent: { layout } });
    DeviceEventEmitter.emit("keyboardDidShow", { endCoordinates: { screenY: 440 } });
  });
  // For the page, 740 - 440 = 300 is covered. For the sheet, 659 - 440 gives 219, and the offset
  // passed for a sheet adds the other 40, which makes 259.
  expect(paddingsAround(screen.getByText("Notes")).below).toBe(covered);
});
