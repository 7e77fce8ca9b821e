import { type Person } from "../../../standin/people";
import { createPlatform } from "../../../standin/platform";
import { createTestIdentity } from "../../../standin/test-identity";
import { createSimulatedPhone } from "../../device/simulated/phone";
import { createSeededRandom } from "../../device/simulated/seeded-random";
import { createVirtualClock } from "../../device/simulated/virtual-clock";
import { createDriver } from "../../driver/create";
import { type Config } from "../../services/config";
import { createServices } from "../../services/create";
import { startTracking } from "../../tracking/start";
import { createSessionKeeper } from "../session-keeper";

const PLATFORM = "https://platform.example";

const config: Config = {
  apiBaseUrl: PLATFORM,
  webUrl: "",
  authMode: "cognito",
  cognito: { authority: PLATFORM, clientId: "field-app", domain: PLATFORM },
  scheme: "kelto",
};

/** Everything below the screens on one simulated phone, and the stand-in platform behind its network. */
export function createWholeApp({ seed = 1 }: { seed?: number } = {}) {
  const clock = createVirtualClock();
  const identity = createTestIdentity({ now: clock.now });
  const platform = createPlatform({
    now: clock.now,
    after: clock.after,
    random: createSeededRandom(seed),
    readToken: identity.readToken,
  });
  const phone = createSimulatedPhone({ clock, seed, fetch: identity.inFrontOf(platform.fetch) });

  /** Starts the app's process; the one before it ends where it stands. */
  function startApp() {
    const services = createServices(phone.restart(), config);
    const tracking = startTracking(services);
    const driver = createDriver(services, tracking);
    const session = createSessionKeeper({
      services,
      tracking,
      forgetDriverTrips: driver.forgetDriverTrips,
      openLogoutPage: async () => undefined,
    });
    session.start();
    return { services, tracking, driver, session };
  }

  /** Lets time pass until `work` is done. */
  async function until<Result>(work: Promise<Result>): Promise<Result> {
    let settled = false;
    const settle = () => void (settled = true);
    work.then(settle, settle);
    await clock.settle();
    while (!settled) await clock.advance(50);
    return work;
  }

  const signIn = (app: ReturnType<typeof startApp>, person: Person) =>
    until(app.session.signInWithTokens(identity.signIn(person)));

  return { clock, identity, platform, phone, startApp, until, signIn };
}
