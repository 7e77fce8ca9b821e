/*
 * Runs the JSON client against a server made of one function, with a token source that can renew
 * and a counter for refused sign-ins. One test looks at failed answers and addresses, the other at
 * the second try after a 401. Both judge by the requests that reached the fake `fetch`.
 */
import { createVirtualClock } from "../../device/simulated/virtual-clock";
import { ApiError, createApiClient } from "./api-client";

/** A client whose token can be renewed once, against a server that answers with `answer`. */
function createClient(answer: (request: Request) => Response) {
  const requests: Request[] = [];
  // The token source reads this object at each call, so a test can change the tokens between two
  // requests.
  const user = { token: "old", renewed: "new", unauthorized: 0 };
  const client = createApiClient({
    baseUrl: "https://api.test",
    clock: createVirtualClock(),
    fetchImpl: async (address, init) => {
      const request = new Request(address, init);
      requests.push(request);
      return answer(request);
    },
    getToken: async (ask) => (ask?.renew ? user.renewed : user.token),
    onUnauthorized: () => (user.unauthorized += 1),
  });
  return { client, requests, user };
}

test("a request reads what it can of a failure and finds a path with or without its slash", async () => {
  const { client, requests } = createClient(
    () => new Response("Down for repair", { status: 500, statusText: "Broken" }),
  );
  const failure = await client
    .request("v1/me", { json: { a: 1 }, method: "PUT" })
    .catch((error: unknown) => error);
  expect(failure).toBeInstanceOf(ApiError);
  expect(failure).toMatchObject({ status: 500, message: "500 Broken for v1/me", body: "Down for repair" });
  await expect(client.getMe()).rejects.toThrow("500 Broken for /v1/me");
  expect(requests.map(({ url }) => url)).toEqual(["https://api.test/v1/me", "https://api.test/v1/me"]);
  // The second request, `getMe`, has no `json` and so must not declare a content type.
  expect(requests.map((request) => request.headers.get("Content-Type"))).toEqual(["application/json", null]);
});

test("a request answered 401 is sent once more, only with another token", async () => {
  const { client, requests, user } = createClient(({ headers }) =>
    headers.get("Authorization") === "Bearer new"
      ? new Response(null, { status: 204 })
      : new Response("{}", { status: 401 }),
  );
  expect(await client.request("/v1/me")).toBeNull();
  expect([requests.length, user.unauthorized]).toEqual([2, 0]);
  // Now renewing gives "old" again. The request goes out once, which makes 2 + 1 = 3 in all, and
  // its 401 is final, so `onUnauthorized` is called for the first time.
  user.renewed = user.token;
  await expect(client.request("/v1/me")).rejects.toMatchObject({ status: 401, body: {} });
  expect([requests.length, user.unauthorized]).toEqual([3, 1]);
});
