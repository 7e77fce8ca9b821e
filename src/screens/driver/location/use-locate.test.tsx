/*
 * Checks that `locate` gives up with null once the phone is put away, so that a step can be
 * recorded without a position. The cases differ in the order of events, and in one the page is
 * gone before that happens.
 */
import { act, renderHook } from "@testing-library/react-native";
import { createWholeApp } from "../../../core/testing/whole-app";
import { CoreContext } from "../../../ui/core";
import { useLocate } from "./use-locate";

type Act = "read" | "leave the page" | "put the phone away";

test.each<Act[][]>([
  [["read", "put the phone away"]],
  [["read", "leave the page", "put the phone away"]],
  // The phone is put away while a photo is being stored, and the photo's position is only read afterwards.
  [["put the phone away", "read"]],
])("a step is recorded without waiting for its position: %s", async (acts) => {
  const { phone, startApp } = createWholeApp();
  // The phone never answers with a position, so an answer can only come from putting it away.
  phone.faults.set("current", "hang");
  const core = startApp();
  const { result, unmount } = renderHook(useLocate, {
    wrapper: ({ children }) => <CoreContext.Provider value={core}>{children}</CoreContext.Provider>,
  });
  const recorded = jest.fn();
  const happen: Record<Act, () => void> = {
    read: () => void result.current.locate(10_000).then(recorded),
    "leave the page": unmount,
    "put the phone away": () => phone.setActive(false),
  };
  for (const one of acts) {
    // Checked before each act, so the result may not come earlier than the last one.
    expect(recorded).not.toHaveBeenCalled();
    await act(async () => happen[one]());
  }
  expect(recorded).toHaveBeenCalledWith(null);
});
