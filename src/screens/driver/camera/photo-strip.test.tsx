import { fireEvent, screen } from "@testing-library/react-native";
import { createWholeApp } from "../../../core/testing/whole-app";
import { renderForDriver } from "../../../ui/testing/render";
import { PhotoStrip } from "./photo-strip";

test("a photo goes with a second, deliberate tap", async () => {
  const { clock, startApp } = createWholeApp();
  const onRemove = jest.fn();
  const shots = ["one", "two"].map((clientId) => ({ clientId, uri: `file:///${clientId}.jpg` }));
  await renderForDriver(<PhotoStrip shots={shots} onRemove={onRemove} />, { core: startApp() });

  fireEvent.press(screen.getByRole("button", { name: "Remove: 1 of 2" }));
  for (let tap = 0; tap < 2; tap += 1) {
    await clock.advance(300);
    fireEvent.press(screen.getByRole("button", { name: "Tap again to remove: 1 of 2" }));
  }
  expect(onRemove).not.toHaveBeenCalled();

  fireEvent.press(screen.getByRole("button", { name: "Remove: 2 of 2" }));
  screen.getByRole("button", { name: "Remove: 1 of 2" });
  await clock.advance(1_400);
  fireEvent.press(screen.getByRole("button", { name: "Tap again to remove: 2 of 2" }));
  expect(onRemove).toHaveBeenCalledWith("two");
});
