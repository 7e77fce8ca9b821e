import { createVirtualClock } from "../../device/simulated/virtual-clock";
import { createEndpointLookup } from "./endpoints";

const clock = createVirtualClock();

test("the hosted domain tells the endpoints without a request", async () => {
  const fetchImpl = jest.fn();
  const lookup = createEndpointLookup({
    domain: "https://login.example.com/",
    authority: "https://issuer.example.com",
    clock,
    fetchImpl,
  });
  expect(await lookup()).toEqual({
    token: "https://login.example.com/oauth2/token",
    revocation: "https://login.example.com/oauth2/revoke",
  });
  expect(fetchImpl).not.toHaveBeenCalled();
});

test("otherwise the issuer is asked, again after a failure and never after a success", async () => {
  const answers = [
    () => Promise.reject(new TypeError("Network request failed")),
    () => new Response("waking", { status: 503 }),
    () => new Response("<html>"),
    () => Response.json({ token_endpoint: "http://issuer.example.com/token" }),
    () =>
      Response.json({ token_endpoint: "https://issuer.example.com/token", revocation_endpoint: "ftp://x" }),
  ];
  const asked: unknown[] = [];
  const lookup = createEndpointLookup({
    domain: "",
    authority: "https://issuer.example.com//",
    clock,
    fetchImpl: async (address) => {
      asked.push(address);
      return answers.shift()!();
    },
  });
  for (let failure = 0; failure < 4; failure += 1) expect(await lookup()).toBeNull();
  const found = { token: "https://issuer.example.com/token", revocation: null };
  expect([await lookup(), await lookup()]).toEqual([found, found]);
  expect(asked).toHaveLength(5);
  expect(asked[0]).toBe("https://issuer.example.com/.well-known/openid-configuration");
});
