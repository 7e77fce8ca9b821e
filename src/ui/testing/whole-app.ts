import { type Person } from "../../../standin/people";
import { config, createConnectedPhone } from "../../../standin/testing/connected-phone";
import { createDriver } from "../../driver/create";
import { createServices } from "../../services/create";
import { startTracking } from "../../tracking/start";
import { createSessionKeeper } from "../session-keeper";

/** Everything below the screens on one simulated phone, and the stand-in platform behind its network. */
export function createWholeApp() {
  const world = createConnectedPhone();
  const { clock, identity, phone } = world;
  const { until } = clock;
  const logoutPages = { opened: 0 };

  /** Starts the app's process; the one before it ends where it stands. */
  function startApp() {
    const services = createServices(phone.restart(), config);
    const tracking = startTracking(services);
    const driver = createDriver(services, tracking);
    const session = createSessionKeeper({
      services,
      tracking,
      forgetDriverTrips: driver.forgetDriverTrips,
      openLogoutPage: async () => (logoutPages.opened += 1),
    });
    session.start();
    return { services, tracking, driver, session };
  }

  const signIn = (app: ReturnType<typeof startApp>, person: Person) =>
    until(app.session.signInWithTokens(identity.signIn(person)));

  return { ...world, startApp, until, signIn, logoutPages };
}
