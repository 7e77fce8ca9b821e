import { pause } from "../../../async/clock";
import { fallBackTo, ignore } from "../../../async/ignore";
import { type LocationUpdateOptions } from "../../../device/location";
import { translate } from "../../../i18n/translate";
import { type SharedDeps } from "../../base/contracts";
import { type ServiceNotice, type TrackingGrant } from "../../base/grant";
import { LOCATION_TASK } from "../../base/keys";
import { grantSamplingPlan } from "../../base/sampling";
import { type Authority } from "../authority";
import { type Drive } from "../safety/drive";
import { type Sensors } from "./sensors";
import { logStop, type StopReason } from "./stop-reason";
import { type StopMode, type Watchdog } from "./watchdog";

/** Earlier versions of Android have no notification that could be confirmed. */
const OLDEST_API_LEVEL = 26;
const CONFIRMATION_MS = 12_000;
const NOTICE_POLL_MS = 250;

export type PhoneRecording = ReturnType<typeof createPhoneRecording>;

/** Starts the phone's recording of positions, makes sure that its notification shows, and stops it. */
export function createPhoneRecording(
  deps: SharedDeps,
  authority: Authority,
  drive: Drive,
  sensors: Sensors,
  watchdog: Watchdog,
) {
  const { appState, clock, location, native } = deps;
  let startedAt = 0;
  let isOn = false;

  /**
   * Whether the recording's notification shows; null if the phone doesn't tell in time. A slow phone gets long enough
   * not to lose its shift, but one that never answers must not hold up later stops.
   */
  async function showsNotice(): Promise<boolean | null> {
    const ask = () => native.hasTripServiceNotice(LOCATION_TASK);
    return (await native.safeWatchdog(null, ask, CONFIRMATION_MS)) ?? null;
  }

  async function optionsFor(grant: TrackingGrant): Promise<LocationUpdateOptions> {
    const plan = grantSamplingPlan(grant);
    const { accuracy, timeIntervalMs, distanceIntervalM, deferredUpdatesIntervalMs } = plan;
    return {
      accuracy,
      timeIntervalMs,
      distanceIntervalM,
      ...(deferredUpdatesIntervalMs > 0 && { deferredUpdatesIntervalMs }),
      notice: grant.serviceNotice ?? (await defaultNotice(grant)),
      ...(grant.dutyId !== undefined &&
        plan.adaptive && {
          tarvoAdaptiveDuty: true,
          tarvoParkedIntervalMs: plan.adaptive.parkedIntervalMs,
          ...(await traceOptions(grant, grant.dutyId)),
        }),
    };
  }

  async function traceOptions({ subject, expiresAt }: TrackingGrant, dutyId: string) {
    try {
      return await native.prepareGpsTrace(await deps.getDb(), subject, dutyId, expiresAt);
    } catch (error) {
      ignore(error);
      return {};
    }
  }

  async function defaultNotice({ safetyVersion }: TrackingGrant): Promise<ServiceNotice> {
    const locale = await deps.locale();
    const body = safetyVersion === 1 ? "driver.safety.notification" : "driver.tracking.notificationBody";
    return {
      notificationTitle: translate(locale, "driver.tracking.notificationTitle"),
      notificationBody: translate(locale, body),
    };
  }

  /** True once the notification shows. After false, a recording that has begun still runs. */
  async function start(grant: TrackingGrant, isAllowed: () => boolean): Promise<boolean> {
    if ((deps.apiLevel ?? 0) < OLDEST_API_LEVEL) return false;
    const options = await optionsFor(grant);
    if (!isAllowed() || !appState.isActive()) return false;
    isOn = true;
    await location.startUpdates(LOCATION_TASK, options);
    const giveUpAt = clock.now() + CONFIRMATION_MS;
    while (isAllowed() && clock.now() < grant.expiresAt) {
      const shows = await showsNotice();
      if (shows && isAllowed()) {
        startedAt = clock.now();
        return true;
      }
      if (shows !== false || clock.now() >= giveUpAt) return false;
      await pause(clock, NOTICE_POLL_MS);
    }
    return false;
  }

  /** Stops recording but leaves grant, consent marker and watchdog, so that it can go on later. */
  async function suspend(why: StopReason): Promise<void> {
    if (isOn) logStop(why);
    isOn = false;
    sensors.stop();
    drive.cancel();
    await location.stopUpdates(LOCATION_TASK);
  }

  return {
    start,
    suspend,
    /** Stops recording, deletes the consent marker and tells the watchdog. */
    stop: async (why: StopReason, subject?: string, mode?: StopMode): Promise<void> => {
      const stopped = suspend(why);
      await Promise.allSettled([stopped, authority.clearConsentMarker(), watchdog.disarm(subject, mode)]);
      await stopped;
    },

    /** From when on positions count for the grant: older ones come from an earlier start. */
    recordsSince: ({ optedInAt }: TrackingGrant) => Math.max(optedInAt, startedAt),
    /** For a clock that was set back: a start later than now would let no position count until then. */
    forgetStartAfter: (now: number) => {
      if (startedAt > now) startedAt = 0;
    },

    /** Whether the phone records and shows its notification; null when that can't be told. */
    isRecording: async () => (await location.isUpdating(LOCATION_TASK)) && (await showsNotice()),
    /** Whether the permissions hold and the notification shows. */
    mayRecord: async ({ dutyId, safetyVersion }: TrackingGrant): Promise<boolean> => {
      const isOnDuty = dutyId !== undefined;
      const background = isOnDuty || safetyVersion === 1;
      const [isPermitted, isShown] = await Promise.all([
        native.trackingPermissions({ mayPrompt: false, background, fine: isOnDuty }),
        showsNotice(),
      ]);
      return isPermitted && isShown === true;
    },
    /** Leads the driver to the phone's location switch. */
    enableLocation: async (): Promise<void> => {
      const isOn = await location
        .enableNetworkProvider()
        .then(() => location.servicesEnabled())
        .catch(fallBackTo(false));
      if (!isOn) await deps.settings.openLocation();
    },
  };
}
