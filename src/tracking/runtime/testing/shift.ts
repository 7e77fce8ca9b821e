import { people, type Person } from "../../../../standin/people";
import { createPlatform } from "../../../../standin/platform";
import { createTestIdentity } from "../../../../standin/test-identity";
import { createSimulatedPhone } from "../../../device/simulated/phone";
import { createSeededRandom } from "../../../device/simulated/seeded-random";
import { createVirtualClock } from "../../../device/simulated/virtual-clock";
import { config } from "../../../services/config";
import { createServices } from "../../../services/create";

/** 8 o'clock in Riyadh. */
const START = Date.UTC(2026, 2, 2, 5);
const settings: typeof config = { ...config, apiBaseUrl: "https://platform.example", authMode: "cognito" };
const trialDriver = people.find(({ nameEn }) => nameEn === "Trial Driver") as Person;

/** A driver on a trip, with the phone in the truck and the platform behind its network. */
export function createShift({ seed = 1, driver = trialDriver } = {}) {
  const random = createSeededRandom(seed);
  const clock = createVirtualClock(START);
  const serverNow = () => START + clock.elapsed();
  const identity = createTestIdentity({ now: serverNow, lifetimeMs: 14 * 3_600_000 });
  const platform = createPlatform({
    now: serverNow,
    random,
    after: clock.after,
    readToken: identity.readToken,
  });
  const requests: { path: string; body: string }[] = [];
  const phone = createSimulatedPhone({
    clock,
    seed,
    fetch: async (input, init) => {
      const request = new Request(input, init);
      requests.push({ path: new URL(request.url).pathname, body: await request.clone().text() });
      return identity.inFrontOf(platform.fetch)(request);
    },
  });
  const tokens = identity.signIn(driver);
  const trips = platform.books.tripsOf(driver.employeeCode ?? "").filter((trip) => trip.status === "planned");
  const depart = (number = 0) => {
    const trip = trips[number]!;
    return Object.assign(trip, { status: "in_progress", startedAt: new Date(serverNow()).toISOString() });
  };

  /** Starts the app's process; what the one before it had under way is lost. */
  async function startApp() {
    const services = createServices(phone.restart(), settings);
    await services.secure.writeTokens(tokens);
    return { services, db: await services.getDb() };
  }

  return { random, clock, serverNow, platform, requests, phone, driver, trips, depart, startApp };
}
