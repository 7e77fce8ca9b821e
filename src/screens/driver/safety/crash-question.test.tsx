import { fireEvent, render, screen } from "@testing-library/react-native";
import { Text } from "react-native";
import { Room } from "./crash-question";

test("the space above the question no longer grows once it has been measured, and never gets lower", () => {
  render(
    <Room style={{ flexGrow: 1 }}>
      <Text>Are you OK?</Text>
    </Room>,
  );
  const room = screen.getByText("Are you OK?").parent!.parent!;
  expect(room).toHaveStyle({ flexGrow: 1 });
  fireEvent(room, "layout", { nativeEvent: { layout: { height: 120 } } });
  expect(room).toHaveStyle({ flexGrow: 0, minHeight: 120 });
});
