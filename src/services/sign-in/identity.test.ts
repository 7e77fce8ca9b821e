import { driverTokenSource, identity, readStoredDriver } from "./identity";
import { testToken } from "./testing/token";
import { visibleTabs } from "./visible-tabs";

const NOW = 1_000;
const token = (groups?: string[], claims = {}) =>
  testToken({ sub: "driver-1", exp: NOW + 60, ...(groups && { "cognito:groups": groups }), ...claims });
const driver = { subject: "driver-1" };
const nobody = { subject: null };

test.each([
  ["nobody signed in", {}, null],
  ["a driver", { accessToken: token(["driver"]) }, driver],
  ["a driver in a group that is no role", { accessToken: token(["testers", "driver"]) }, driver],
  ["a driver who also sells", { accessToken: token(["driver", "salesman"]) }, nobody],
  ["roles in the id token", { accessToken: token(), idToken: token(["driver"]) }, driver],
  ["somebody else's id token", { accessToken: token(), idToken: token(["driver"], { sub: "x" }) }, nobody],
  [
    "an access token with other roles",
    { accessToken: token(["cashier"]), idToken: token(["driver"]) },
    nobody,
  ],
  ["no subject", { accessToken: token(["driver"], { sub: " " }) }, nobody],
  ["an unreadable token", { accessToken: "opaque" }, nobody],
  ["an expired token", { accessToken: token(["driver"], { exp: NOW }) }, nobody],
  ["one that can be renewed", { accessToken: token(["driver"], { exp: NOW }), refreshToken: "r" }, driver],
  ["a development driver", { accessToken: "dev:driver" }, { subject: "dev:driver" }],
  ["a development salesman", { accessToken: "dev:salesman" }, nobody],
])("stored driver: %s", async (_name, stored: Record<string, string>, expected) => {
  const read = async (name: string) => stored[name] ?? null;
  expect(await readStoredDriver(read, { allowStub: true, nowSeconds: NOW })).toEqual(expected);
  const shipped = await readStoredDriver(read, { allowStub: false, nowSeconds: NOW });
  expect(shipped).toEqual(stored.accessToken?.startsWith("dev:") ? nobody : expected);
});

test("a token stands for its subject, a development token for itself", () => {
  expect(identity(token())).toBe("driver-1");
  expect(identity("dev:driver@delivery")).toBe("dev:driver@delivery");
  expect(identity(testToken({}))).toBeNull();
});

test("a driver's token source dries up as soon as somebody else is stored", async () => {
  let stored = "driver-1";
  const accessToken = jest.fn(async () => token(["driver"]));
  const getToken = driverTokenSource("driver-1", {
    accessToken,
    storedDriver: async () => ({ subject: stored }),
  });
  expect(await getToken({ renew: true })).toBe(token(["driver"]));
  expect(accessToken).toHaveBeenCalledWith({ renew: true });

  accessToken.mockResolvedValueOnce(token(["driver"], { sub: "driver-2" }));
  expect(await getToken()).toBeNull();
  accessToken.mockImplementationOnce(async () => {
    stored = "driver-2";
    return token(["driver"]);
  });
  expect(await getToken()).toBeNull();
  const asked = accessToken.mock.calls.length;
  expect(await getToken()).toBeNull();
  expect(accessToken).toHaveBeenCalledTimes(asked);
});

test.each([
  [["owner"], ["deliveries", "visits"]],
  [["warehouse"], ["deliveries"]],
  [["salesman"], ["visits"]],
  [
    ["salesman", "dispatcher"],
    ["deliveries", "visits"],
  ],
  [["cashier"], ["deliveries", "visits"]],
  [[], ["deliveries", "visits"]],
] as const)("the tabs of %p are %p", (roles, order) => {
  expect(visibleTabs(roles)).toEqual({
    deliveries: order.some((tab) => tab === "deliveries"),
    visits: order.some((tab) => tab === "visits"),
    order,
  });
});
