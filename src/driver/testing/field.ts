import { type Person } from "../../../standin/people";
import { config, createConnectedPhone } from "../../../standin/testing/connected-phone";
import { createGetDb } from "../../core/database";
import { createServices } from "../../services/create";
import { createDriver } from "../create";
import { type DriverTracking } from "../fetch-days";
import { isOpenTrip } from "../trips";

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
  /** The trip for which a driver is recorded: from his departure until the platform says that the trip is over. */
  let recordedTrip: string | null = null;
  const noted = (name: keyof DriverTracking) => async () => {
    trackingCalls.push(name);
    if (trackingHangs) await new Promise(() => undefined);
  };

  /** Starts the app's process. The former process ends at once, whatever it was doing. */
  function startApp() {
    const device = phone.restart();
    const services = createServices(device, config, createGetDb(device));
    const { getDb, renewal, secure } = services;
    const driver = createDriver(services, {
      recordedTrip: async () => recordedTrip,
      revokeUnavailableServerTrip: (_subject, { trips }) => {
        if (trips.some((trip) => trip.id === recordedTrip && !isOpenTrip(trip))) recordedTrip = null;
        return noted("revokeUnavailableServerTrip")();
      },
      endDriverDutySession: noted("endDriverDutySession"),
      allowDriverDutySession: noted("allowDriverDutySession"),
      stopTripTracking: noted("stopTripTracking"),
      flushDutyNoticeChoices: noted("flushDutyNoticeChoices"),
      startDriverDuty: (_subject, tripId) => {
        recordedTrip = tripId ?? null;
        return noted("startDriverDuty")();
      },
      finishDriverDutyTrip: noted("finishDriverDutyTrip"),
    });
    return {
      ...driver,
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
        await driver.forgetDriverTrips();
        renewal.reset();
        await secure.clearTokens();
        renewal.reset();
      },
    };
  }

  return { ...world, trackingCalls, hangTracking: () => void (trackingHangs = true), startApp };
}
