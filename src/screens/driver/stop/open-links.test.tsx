/*
 * Checks that a failed save is reported as such and keeps the map from being opened.
 */
import { openStopMap } from "./open-links";

test("the map opens only after the departure was saved", async () => {
  const open = jest.fn(async () => true);
  const fail = async () => Promise.reject(new Error("full"));
  expect(await openStopMap(fail, open)).toBe("save");
  expect(open).not.toHaveBeenCalled();
  expect(await openStopMap(null, open)).toBeNull();
  expect(await openStopMap(null, async () => false)).toBe("map");
});
