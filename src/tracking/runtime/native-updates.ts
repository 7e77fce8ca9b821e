/*
 * Starts the phone's location updates for a grant, confirms them by polling for the service
 * notice, and stops them again. A start turns the grant's sampling plan into options, registers
 * the task and then asks for the notice until it shows, the caller withdraws its permission or
 * time runs out. Both ways of stopping halt the sensors and the drive before they wait for the
 * location service. `stopNative` goes further than a suspension: it also clears the consent marker
 * and disarms the watchdog.
 */
import { pause } from "../../async/clock";
import { withTimeLimit } from "../../async/time-limit";
import { type Statements } from "../../device/database";
import { type LocationUpdateOptions } from "../../device/location";
import { translate } from "../../i18n/translate";
import { readGrant, type ServiceNotice, type TrackingGrant } from "../base/grant";
import { LOCATION_TASK } from "../base/keys";
import { type TrackingOperations } from "../base/operations";
import { grantSamplingPlan } from "../base/sampling";
import { type DutySensorOps } from "./duty-sensors";
import { type GrantOps } from "./grant";
import { type LaterOps, type Runtime, type StopMode } from "./runtime";
import { type WatchdogOps } from "./watchdog";

/** Below this Android has no notice that could be confirmed. */
const OLDEST_API_LEVEL = 26;
/**
 * Limits a single question about the notice, the polling after a start, and the stopping of the
 * updates.
 */
const CONFIRMATION_MS = 12_000;
const NOTICE_POLL_MS = 250;

export interface NativeUpdateOps
  extends Pick<TrackingOperations, "enableTrackingServices">, Pick<LaterOps, "stopNative"> {
  trackingServicesEnabled(): Promise<boolean>;
  /** Null when it can't be told whether the notice shows. */
  tripServiceNotice(): Promise<boolean | null>;
  /** Permissions hold and the notice shows. */
  recordingAuthorized(grant: TrackingGrant): Promise<boolean>;
  /** Forgets how the truck moves and stops the duty's sensors. */
  stopDutyCollection(): void;
  /** Stops recording; grant, marker and watchdog stay. */
  suspendNativeTracking(): Promise<void>;
  stopIfGrantIsMissing(db: Statements): Promise<void>;
  /** True once the notice shows; what it has started stays on when it gives false. */
  registerAndConfirm(grant: TrackingGrant, allowed: () => boolean): Promise<boolean>;
}

type Needs = Pick<WatchdogOps, "disarmTrackingWatchdog"> &
  Pick<DutySensorOps, "stopDutySensors"> &
  Pick<GrantOps, "cancelExpiry">;

/** Starts the phone's recording of positions, confirms that it shows its notice, and stops it. */
export function nativeUpdateOps(rt: Runtime, ops: Needs): NativeUpdateOps {
  const { deps, state } = rt;
  const { appState, clock, location, native } = deps;

  /** A phone that never answers must not hold up the stops that come after, nor a slow one end a shift. */
  async function tripServiceNotice(): Promise<boolean | null> {
    const ask = () => native.hasTripServiceNotice(LOCATION_TASK);
    // A missing answer becomes null, so callers have three cases to tell apart: shown, not shown
    // and unknown.
    return (await native.safeWatchdog(null, ask, CONFIRMATION_MS)) ?? null;
  }

  async function recordingAuthorized({ dutyId, safetyVersion }: TrackingGrant): Promise<boolean> {
    const onDuty = dutyId !== undefined;
    // A duty asks for background and fine location. Without a duty, background is asked for only
    // at safety version 1, and fine not at all.
    const [permitted, notice] = await Promise.all([
      native.trackingPermissions({
        mayPrompt: false,
        background: onDuty || safetyVersion === 1,
        fine: onDuty,
      }),
      tripServiceNotice(),
    ]);
    // The strict comparison makes an unknown notice (null) count as not authorized.
    return permitted && notice === true;
  }

  async function nativeOptions(grant: TrackingGrant): Promise<LocationUpdateOptions> {
    const plan = grantSamplingPlan(grant);
    const { accuracy, timeIntervalMs, distanceIntervalM, deferredUpdatesIntervalMs } = plan;
    // Spreading `false` adds no key, so a deferral of 0 leaves its option out, and the adaptive
    // and trace options appear only for a duty whose plan is adaptive.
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
    // The trace is an extra: if preparing it fails, the empty object adds no options and recording
    // starts without it.
    try {
      return await native.prepareGpsTrace(await deps.getDb(), subject, dutyId, expiresAt);
    } catch {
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

  async function registerAndConfirm(grant: TrackingGrant, allowed: () => boolean): Promise<boolean> {
    if ((deps.apiLevel ?? 0) < OLDEST_API_LEVEL) return false;
    const options = await nativeOptions(grant);
    // Checked after the options are built, since either answer may have changed during that wait.
    if (!allowed() || !appState.isActive()) return false;
    await location.startUpdates(LOCATION_TASK, options);
    // The limit is tested after each answer, not before. With a start at 0 and a limit of 12,000,
    // a question asked at 11,900 and answered with true at 12,100 still confirms the start,
    // provided it is still allowed.
    const giveUpAt = clock.now() + CONFIRMATION_MS;
    while (allowed() && clock.now() < grant.expiresAt) {
      const shows = await tripServiceNotice();
      if (shows && allowed()) {
        state.lastNativeStart = clock.now();
        return true;
      }
      // Only a clear false is worth another question. Null ends the try at once, as does a notice
      // that shows after permission was withdrawn.
      if (shows !== false || clock.now() >= giveUpAt) return false;
      await pause(clock, NOTICE_POLL_MS);
    }
    return false;
  }

  function stopDutyCollection(): void {
    state.movementState = null;
    ops.stopDutySensors();
  }

  /** A service that hangs would hold up the sign-out, and whoever signs in next. */
  const stopUpdates = () => withTimeLimit(clock, CONFIRMATION_MS, () => location.stopUpdates(LOCATION_TASK));

  async function stopNative(subject?: string, mode: StopMode = "end"): Promise<void> {
    stopDutyCollection();
    rt.safety.drive.cancel();
    // Not awaited yet, so that the marker and the watchdog are dealt with at the same time and a
    // hanging service doesn't delay them.
    const stopped = stopUpdates();
    await Promise.allSettled([
      stopped,
      rt.authority.clearConsentMarker(),
      ops.disarmTrackingWatchdog(subject, mode),
    ]);
    // `allSettled` never rejects, so this second wait passes a failed stop of the updates on to
    // the caller. Failures of the marker or the watchdog go unreported.
    await stopped;
  }

  return {
    trackingServicesEnabled: () => location.servicesEnabled(),
    enableTrackingServices: async () => {
      // The services are asked for after the provider was enabled, and a failure of either step
      // counts as off, which opens the location settings.
      const areOn = await location
        .enableNetworkProvider()
        .then(() => location.servicesEnabled())
        .catch(() => false);
      if (!areOn) await deps.settings.openLocation();
    },
    tripServiceNotice,
    recordingAuthorized,
    registerAndConfirm,
    stopNative,
    stopDutyCollection,
    suspendNativeTracking: async () => {
      stopDutyCollection();
      rt.safety.drive.cancel();
      await stopUpdates();
    },
    stopIfGrantIsMissing: async (db) => {
      // A stored grant means that the recording has an owner, so nothing is touched. Otherwise the
      // stop runs without a subject, as there is no grant to take one from.
      if (await readGrant(db)) return;
      ops.cancelExpiry();
      await stopNative(undefined, "orphan");
    },
  };
}
