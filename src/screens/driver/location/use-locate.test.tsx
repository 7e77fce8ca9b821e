import { act, renderHook } from "@testing-library/react-native";
import { phone } from "../../../device/phone";
import { createSimulatedPhone } from "../../../device/simulated/phone";
import { useLocate } from "./use-locate";

type Act = "read" | "leave the page" | "put the phone away";

test.each<Act[][]>([
  [["read", "put the phone away"]],
  [["read", "leave the page", "put the phone away"]],
  // While a photo is being stored, of which the position is read afterwards.
  [["put the phone away", "read"]],
])("a step is recorded without waiting for its position: %s", async (acts) => {
  const simulated = createSimulatedPhone();
  const { appState } = simulated.restart();
  jest.spyOn(phone.appState, "isActive").mockImplementation(appState.isActive);
  jest.spyOn(phone.appState, "onChange").mockImplementation(appState.onChange);
  jest.spyOn(phone.permissions, "read").mockReturnValue(new Promise(() => {}));
  const { result, unmount } = renderHook(useLocate);
  const recorded = jest.fn();
  const happen: Record<Act, () => void> = {
    read: () => void result.current.locate(10_000).then(recorded),
    "leave the page": unmount,
    "put the phone away": () => simulated.setActive(false),
  };
  for (const one of acts) {
    expect(recorded).not.toHaveBeenCalled();
    await act(async () => happen[one]());
  }
  expect(recorded).toHaveBeenCalledWith(null);
});
