import { mulberry32 } from "@tarvo/domain/purchasing/demand/statistics";
import { type Config } from "../../src/config";
import { createSimulatedPhone } from "../../src/device/simulated/phone";
import { createVirtualClock } from "../../src/device/simulated/virtual-clock";
import { createPlatform } from "../platform";
import { createTestIdentity } from "../test-identity";

const ADDRESS = "https://platform.example";

/** The settings of an app that finds the platform there. */
export const config: Config = {
  apiBaseUrl: ADDRESS,
  webUrl: "",
  authMode: "cognito",
  cognito: { authority: ADDRESS, clientId: "field-app", domain: ADDRESS },
  scheme: "kelto",
};

/** A simulated phone with the platform and its sign-in service behind the network, at eight in the morning. */
export function createConnectedPhone({ seed = 1, tokenLifetimeMs = 3_600_000 } = {}) {
  const clock = createVirtualClock();
  const start = clock.now();
  /** The right time, whatever somebody does to the phone's clock. */
  const serverNow = () => start + clock.elapsed();
  const random = mulberry32(seed);
  const identity = createTestIdentity({ now: serverNow, lifetimeMs: tokenLifetimeMs });
  const platform = createPlatform({
    now: serverNow,
    random,
    after: clock.after,
    readToken: identity.readToken,
  });
  const server = identity.inFrontOf(platform.fetch);
  /** All requests, in the order in which they left the phone. */
  const requests: { path: string; body: string }[] = [];
  const phone = createSimulatedPhone({
    clock,
    seed,
    timersSleep: true,
    fetch: async (input, init) => {
      const request = new Request(input, init);
      requests.push({ path: new URL(request.url).pathname, body: await request.clone().text() });
      return server(request);
    },
  });
  return { clock, serverNow, random, identity, platform, phone, requests };
}
