import { createVirtualClock } from "../../src/device/simulated/virtual-clock";
import { createDriverApi } from "../../src/services/platform/driver-api";
import { people, type Person } from "../people";
import { createPlatform } from "../platform";
import { createTestIdentity } from "../test-identity";

export const [salem, imran, trial, salesman] = people as [Person, Person, Person, Person];
export const address = "https://api.test";

/** A platform at eight in the morning, and a way to be one of its callers. */
export function openPlatform(start = Date.parse("2026-03-02T08:00:00+03:00")) {
  const clock = createVirtualClock(start);
  const identity = createTestIdentity(clock);
  const platform = createPlatform({ ...clock, random: () => 0.5, readToken: identity.readToken });
  const signIn = (person: Person) => {
    const { accessToken } = identity.signIn(person);
    return createDriverApi({
      baseUrl: address,
      clock,
      fetchImpl: platform.fetch,
      getToken: async () => accessToken,
    });
  };
  return { platform, clock, identity, signIn };
}
