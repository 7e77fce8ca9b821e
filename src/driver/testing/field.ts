import { type Person } from "../../../standin/people";
import { config, createConnectedPhone } from "../../../standin/testing/connected-phone";
import { createGetDb } from "../../core/database";
import { createRenewal } from "../../services/sign-in/renewal";
import { createSecure } from "../../services/sign-in/secure";
import { type DriverTracking } from "../fetch-days";
import { createDriverRuntimes } from "../shared-runtime";

/** Imran's trips may leave unchecked; Salem's wait for the loader. */
export { imran, salem } from "../../../standin/testing/open-platform";

export type Field = ReturnType<typeof createField>;
export type App = ReturnType<Field["startApp"]>;

/** A simulated phone in the hands of drivers, and the stand-in platform behind its network. */
export function createField(options: { seed?: number } = {}) {
  const world = createConnectedPhone(options);
  const { identity, phone } = world;
  /** What position sharing was asked to do. */
  const trackingCalls: (keyof DriverTracking)[] = [];
  let trackingHangs = false;
  const noted = (name: keyof DriverTracking) => async () => {
    trackingCalls.push(name);
    if (trackingHangs) await new Promise(() => undefined);
  };

  /** Starts the app's process; the one before it ends where it stands. */
  function startApp() {
    const device = phone.restart();
    const secure = createSecure(device.secureStore);
    const renewal = createRenewal({
      read: secure.readTokens,
      write: secure.writeTokens,
      endpoints: async () => ({ token: `${config.cognito.domain}/oauth2/token`, revocation: null }),
      clientId: "field",
      clock: device.clock,
      network: device.network,
      fetchImpl: device.fetch,
    });
    const getDb = createGetDb(device);
    const runtimes = createDriverRuntimes({
      phone: device,
      apiBaseUrl: config.apiBaseUrl,
      getDb,
      recordTime: async (at) => at,
      accessToken: renewal.accessToken,
      secure,
      tracking: {
        setServerOffset: () => undefined,
        revokeUnavailableServerTrip: noted("revokeUnavailableServerTrip"),
        endDutySession: noted("endDutySession"),
        stopTrip: noted("stopTrip"),
        flushNotices: noted("flushNotices"),
        beginShift: noted("beginShift"),
        leaveTrip: noted("leaveTrip"),
      },
    });
    return {
      ...runtimes,
      device,
      secure,
      getDb,
      async signIn(person: Person): Promise<void> {
        const tokens = identity.signIn(person);
        renewal.reset();
        await secure.writeTokens(tokens);
        renewal.reset(tokens);
      },
      async signOut(): Promise<void> {
        await runtimes.forgetDriverTrips();
        renewal.reset();
        await secure.clearTokens();
        renewal.reset();
      },
    };
  }

  return { ...world, trackingCalls, hangTracking: () => void (trackingHangs = true), startApp };
}
