import { act, renderHook } from "@testing-library/react-native";
import { phone } from "../../../device/phone";
import { useLocate } from "./use-locate";

test("a step is recorded at once when the driver puts the phone away while its position is read", async () => {
  jest.spyOn(phone.permissions, "read").mockReturnValue(new Promise(() => {}));
  const listen = jest.spyOn(phone.appState, "onChange");
  const { result } = renderHook(useLocate);
  const recorded = jest.fn();
  act(() => void result.current.locate(10_000).then(recorded));
  expect(result.current.locating).toBe(true);

  await act(async () => listen.mock.lastCall?.[0](false));
  expect(recorded).toHaveBeenCalledWith(null);
  expect(result.current.locating).toBe(false);
});
