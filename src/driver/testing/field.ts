import { people, type Person } from "../../../standin/people";
import { createPlatform } from "../../../standin/platform";
import { createTestIdentity } from "../../../standin/test-identity";
import { createSeededRandom } from "../../device/simulated/seeded-random";
import { createSimulatedPhone } from "../../device/simulated/phone";
import { createVirtualClock } from "../../device/simulated/virtual-clock";
import { createGetDb } from "../../services/database";
import { createRenewal } from "../../services/renewal";
import { createSecure } from "../../services/secure";
import { type DriverTracking } from "../loading";
import { createDriverRuntimes } from "../shared-runtime";

/** 8 o'clock in Riyadh. */
const START = Date.UTC(2026, 2, 2, 5);
const PLATFORM = "https://platform.example";

const driverNamed = (nameEn: string): Person => people.find((person) => person.nameEn === nameEn)!;
/** His trips may leave unchecked; hers wait for the loader. */
export const imran = driverNamed("Imran Khan");
export const salem = driverNamed("Salem Alharbi");

export type Field = ReturnType<typeof createField>;
export type App = ReturnType<Field["startApp"]>;

/** A simulated phone in the hands of drivers, and the stand-in platform behind its network. */
export function createField({ seed = 1 }: { seed?: number } = {}) {
  const random = createSeededRandom(seed);
  const clock = createVirtualClock(START);
  const serverNow = () => START + clock.elapsed();
  const identity = createTestIdentity({ now: serverNow });
  const platform = createPlatform({
    now: serverNow,
    random,
    after: clock.after,
    readToken: identity.readToken,
  });
  /** "POST /v1/me/trip-events", in the order in which they left the phone. */
  const requests: string[] = [];
  const server = identity.inFrontOf(platform.fetch);
  const phone = createSimulatedPhone({
    clock,
    seed,
    fetch: (input, init) => {
      const request = new Request(input, init);
      requests.push(`${request.method} ${new URL(request.url).pathname}`);
      return server(request);
    },
  });
  /** What position sharing was asked to do. */
  const trackingCalls: (keyof DriverTracking)[] = [];
  const noted = (name: keyof DriverTracking) => async () => void trackingCalls.push(name);

  /** Starts the app's process; the one before it ends where it stands. */
  function startApp() {
    const device = phone.restart();
    const secure = createSecure(device.secureStore);
    const renewal = createRenewal({
      read: secure.readTokens,
      write: secure.writeTokens,
      endpoints: async () => ({ token: `${PLATFORM}/oauth2/token`, revocation: null }),
      clientId: "field",
      clock: device.clock,
      fetchImpl: device.fetch,
    });
    const getDb = createGetDb(device);
    const runtimes = createDriverRuntimes({
      phone: device,
      apiBaseUrl: PLATFORM,
      getDb,
      accessToken: renewal.accessToken,
      readTokens: secure.readTokens,
      tracking: {
        reconcileTrips: noted("reconcileTrips"),
        endDutySession: noted("endDutySession"),
        stopTrip: noted("stopTrip"),
        flushNotices: noted("flushNotices"),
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

  return { clock, serverNow, random, phone, platform, requests, trackingCalls, startApp };
}
