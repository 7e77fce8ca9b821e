import { type Person } from "../../../standin/people";
import { config, createConnectedPhone } from "../../../standin/testing/connected-phone";
import { type Phone } from "../../device/phone";
import { createCore } from "../create";

export type WholeApp = ReturnType<ReturnType<typeof createWholeApp>["loadApp"]>;

/** Everything below the screens on one simulated phone, and the stand-in platform behind its network. */
export function createWholeApp(options: Parameters<typeof createConnectedPhone>[0] = {}) {
  const world = createConnectedPhone(options);
  const { clock, identity, phone } = world;
  const { until } = clock;
  const logoutPages = { opened: 0 };
  // Without a choice the app would speak the language of the machine that runs the tests.
  phone.secure.set("kelto.locale", "en");

  /** The app's code in a process of this phone, before anybody has opened a screen. */
  const loadApp = (process: Phone) => createCore(process, config, async () => (logoutPages.opened += 1));

  /** Starts the app's process. The former process ends at once, whatever it was doing. */
  function startApp() {
    const app = loadApp(phone.restart());
    app.session.start();
    return app;
  }

  const signIn = (app: ReturnType<typeof loadApp>, person: Person) =>
    until(app.session.signInWithTokens(identity.signIn(person)));

  return { ...world, loadApp, startApp, until, signIn, logoutPages };
}
