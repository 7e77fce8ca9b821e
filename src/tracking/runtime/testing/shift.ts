import { createDutyMotionAccumulator } from "@tarvo/domain/delivery/duty-motion";
import { people, type Person } from "../../../../standin/people";
import { createPlatform } from "../../../../standin/platform";
import { createTestIdentity } from "../../../../standin/test-identity";
import { createChain } from "../../../async/chain";
import { createSimulatedPhone } from "../../../device/simulated/phone";
import { createSeededRandom } from "../../../device/simulated/seeded-random";
import { createVirtualClock } from "../../../device/simulated/virtual-clock";
import { config } from "../../../services/config";
import { createServices } from "../../../services/create";
import { createTrackingState, type Runtime, type TrackingDeps } from "../../base/contracts";
import { createDutyStore } from "../../base/duty-store";
import { createEndedWatchdogs } from "../../base/ended-watchdog";
import { saveGrant, type TrackingGrant } from "../../base/grant";
import { CONSENT_MARKER_KEY } from "../../base/keys";
import { type TrackingOperations } from "../../base/operations";
import { createSafetyStore } from "../../base/safety-store";
import { authorityOps } from "../authority";
import { crashNoticeOps } from "../crash-notice";
import { crashWatchOps } from "../crash-watch";
import { detectedOutputOps } from "../detected-output";
import { dutyUploadOps } from "../duty-upload";
import { safetyRecordsOps } from "../safety-records";
import { safetySessionOps } from "../safety-session";
import { safetyUploadOps } from "../safety-upload";
import { sensorReportOps } from "../sensor-report";
import { tripUploadOps } from "../trip-upload";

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
  async function startApp(changes: Partial<TrackingDeps> = {}) {
    const device = phone.restart();
    const services = createServices(device, settings);
    await services.secure.writeTokens(tokens);
    const deps: TrackingDeps = { ...device, ...services, apiLevel: device.about.apiLevel, ...changes };
    const rt = createRuntime(deps);
    return { ...rt, db: await services.getDb(), services };
  }

  return { random, clock, serverNow, platform, requests, phone, driver, trips, depart, startApp };
}

export function createRuntime(deps: TrackingDeps): Runtime & { asked: string[] } {
  const asked: string[] = [];
  const noted = (name: string) => async () => void asked.push(name);
  const ops = {
    trackingServicesEnabled: () => deps.location.servicesEnabled(),
    tripServiceNotice: async () => true,
    reconcileDuty: noted("reconcileDuty"),
    stopTripTracking: noted("stopTripTracking"),
  } as unknown as TrackingOperations;
  const rt: Runtime = {
    deps,
    ops,
    state: createTrackingState(deps.clock.now()),
    serialize: createChain(),
    duty: createDutyStore(deps.random),
    safety: createSafetyStore({ ...deps, ...deps.diagnostics }),
    endedWatchdogs: createEndedWatchdogs({ clock: deps.clock, cleanUp: async () => true }),
    intervalMotion: createDutyMotionAccumulator(),
  };
  for (const part of [
    authorityOps,
    crashNoticeOps,
    crashWatchOps,
    detectedOutputOps,
    dutyUploadOps,
    safetyRecordsOps,
    safetySessionOps,
    safetyUploadOps,
    sensorReportOps,
    tripUploadOps,
  ]) {
    Object.assign(ops, part(rt));
  }
  return { ...rt, asked };
}

/** A duty grant on this trip, as it stands while the truck records. */
export async function grantSafety(
  { db, deps }: Awaited<ReturnType<ReturnType<typeof createShift>["startApp"]>>,
  subject: string,
  tripId: string,
  dutyId = deps.random.uuid(),
): Promise<TrackingGrant> {
  const now = deps.clock.now();
  const grant: TrackingGrant = {
    ...{ subject, tripId, tripDate: "2026-03-02", last: null },
    ...{ optedInAt: now, expiresAt: now + 14 * 3_600_000 },
    ...{ consentId: deps.random.uuid(), dutyId, safetyVersion: 1 },
  };
  await saveGrant(db, grant);
  await deps.secureStore.set(CONSENT_MARKER_KEY, String(grant.consentId), "afterFirstUnlock");
  return grant;
}
