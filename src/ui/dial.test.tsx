import { openDialler } from "./dial";

test.each([
  ["tel:911", "android", true],
  ["tel:+966501234567", "android", true],
  ["tel:12345", "android", false],
  ["tel:911,1", "android", false],
  ["https://example.com/tel:911", "android", false],
  ["tel:911", "web", false],
])("%s on %s: %s", async (url, platform, opens) => {
  const dial = jest.fn(async () => true);
  expect(await openDialler(url, platform, dial, dial)).toBe(opens);
  expect(dial).toHaveBeenCalledTimes(opens ? 1 : 0);
});

test("a dialler that fails counts as not opened", async () => {
  const broken = async () => Promise.reject(new Error("no activity"));
  expect(await openDialler("tel:997", "android", broken, broken)).toBe(false);
});
