import { uncachedFetch } from "./uncached-fetch";

test("asks the phone to keep no answer and to look for no cookies, beside what the request says itself", async () => {
  const sent = jest.spyOn(globalThis, "fetch").mockResolvedValue(new Response());
  await uncachedFetch("https://api.test/v1/me/trips", {
    headers: { Authorization: "Bearer a" },
    method: "GET",
  });
  const { headers, method, credentials } = new Request(...sent.mock.calls[0]!);
  expect([headers.get("Cache-Control"), headers.get("Authorization"), method, credentials]).toEqual([
    "no-store",
    "Bearer a",
    "GET",
    "omit",
  ]);
  sent.mockRestore();
});
