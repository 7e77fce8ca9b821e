import { fireEvent, screen } from "@testing-library/react-native";
import { phone } from "../../../device/phone";
import { renderForDriver } from "../../../ui/testing/render";
import { PhotoStrip } from "./photo-strip";

test("a photo goes with a second, deliberate tap", async () => {
  const clock = jest.spyOn(phone.clock, "now").mockReturnValue(10_000);
  const onRemove = jest.fn();
  const shots = ["one", "two"].map((clientId) => ({ clientId, uri: `file:///${clientId}.jpg` }));
  await renderForDriver(<PhotoStrip shots={shots} onRemove={onRemove} />);

  fireEvent.press(screen.getByRole("button", { name: "Remove: 1 of 2" }));
  for (const impatient of [10_300, 10_600]) {
    clock.mockReturnValue(impatient);
    fireEvent.press(screen.getByRole("button", { name: "Tap again to remove: 1 of 2" }));
  }
  expect(onRemove).not.toHaveBeenCalled();

  fireEvent.press(screen.getByRole("button", { name: "Remove: 2 of 2" }));
  screen.getByRole("button", { name: "Remove: 1 of 2" });
  clock.mockReturnValue(12_000);
  fireEvent.press(screen.getByRole("button", { name: "Tap again to remove: 2 of 2" }));
  expect(onRemove).toHaveBeenCalledWith("two");
});
