import * as Location from "expo-location";
import * as TaskManager from "expo-task-manager";
import { ignore } from "../async/ignore";
import { withTimeLimit } from "../async/time-limit";
import { appState } from "./app-state";
import { createBackgroundUpdates } from "./background-updates";
import { systemClock } from "./clock";
import { fixTimeOnPhone } from "./fix-time";
import { positionModule } from "./position-module";

/** One position as the phone reports it; what it doesn't know is null. */
export interface LocationFix {
  /** Epoch ms on the phone's clock, also where the satellites' time differs from it. */
  timestamp: number;
  coords: {
    latitude: number;
    longitude: number;
    /** Metres. */
    accuracy: number | null;
    altitude: number | null;
    /** Metres per second. */
    speed: number | null;
    /** Degrees. */
    heading: number | null;
    speedAccuracy?: number | null;
    /** True if the phone's own adaptive tracking took the truck for parked at that time. */
    tarvoDutyParked?: boolean;
  };
}

export interface LocationUpdateOptions {
  /** Changes nothing, since this app's own service doesn't read it; `distanceIntervalM` likewise. */
  accuracy: "best" | "high" | "balanced";
  timeIntervalMs: number;
  distanceIntervalM: number;
  /** Fixes are handed over together after this time. */
  deferredUpdatesIntervalMs?: number;
  /** The texts of the notice, which shows while positions are recorded. The service ends with the app. */
  notice: { notificationTitle: string; notificationBody: string };
  tarvoAdaptiveDuty?: true;
  tarvoParkedIntervalMs?: number;
  tarvoDutyTraceScope?: string;
  tarvoDutyTraceExpiresAt?: number;
}

/** What the background task is called with. */
export type LocationDelivery = { error: unknown } | { locations: LocationFix[] | undefined };

/**
 * Returns whether the app could take the delivery in. When it can't for ten minutes, the driver hears that recording
 * has stalled.
 */
export type HandleDelivery = (delivery: LocationDelivery) => Promise<boolean>;

/** The phone's location service, also while the app is in the background. */
export interface LocationPort {
  servicesEnabled(): Promise<boolean>;
  /** Asks the driver to let the network help. */
  enableNetworkProvider(): Promise<void>;
  /** Whether this phone can run tasks in the background. */
  canTrack(): Promise<boolean>;
  /** One fix of high accuracy, without asking the driver anything. Needs a time limit, since it may never come. */
  current(): Promise<LocationFix>;
  /** To be called while the app loads; a task that is defined already stays. */
  defineTask(task: string, handle: HandleDelivery): void;
  /** Fails unless the app is in front. */
  startUpdates(task: string, options: LocationUpdateOptions): Promise<void>;
  /** Does nothing when no updates run. `isUpdating` can't tell that, since it is also false for a silent service. */
  stopUpdates(task: string): Promise<void>;
  /** Whether updates were started and, as far as this process can tell, still come. */
  isUpdating(task: string): Promise<boolean>;
  /**
   * Takes how far the server's clock is ahead of the phone's, in ms, which helps to date fixes that carry the
   * satellites' time.
   */
  setServerOffset(ms: number): void;
  /** Extensions of this app, missing on some builds. Their answers are unchecked. */
  getTarvoDutyRequestStateAsync?(): Promise<unknown>;
  getTarvoDutyTraceAsync?(scope: string): Promise<unknown>;
  clearTarvoDutyTraceAsync?(scope: string): Promise<void>;
}

const own = positionModule;

const updates = createBackgroundUpdates(
  {
    defineTask: (task, handle) => {
      if (TaskManager.isTaskDefined(task)) return;
      TaskManager.defineTask<{ locations?: LocationFix[] } | undefined>(task, ({ data, error }) =>
        handle(error ? { error } : { locations: data?.locations }),
      );
    },
    start: async (task, options) => {
      if (!own) throw new Error("This build can't record positions");
      await own.startUpdates(task, options);
    },
    stop: async (task) => own?.stopUpdates(task),
    isStarted: async (task) => (await own?.isUpdating(task)) ?? false,
  },
  { clock: systemClock, appState },
);

/** Without a network Google's services may never answer, so after this time Android itself is asked, too. */
const GOOGLE_SILENCE_MS = 2000;

let serverOffset = 0;

/** One position from Google's services; fails on a phone without them. */
async function positionFromGoogle(): Promise<LocationFix> {
  const { timestamp, coords } = await Location.getCurrentPositionAsync({
    accuracy: Location.Accuracy.High,
    // Without this the library would put a question of the system over the app, which then counts as left.
    mayShowUserSettingsDialog: false,
  });
  return {
    timestamp: fixTimeOnPhone(timestamp, systemClock.now(), serverOffset),
    // The stock module gives 0 for an accuracy or a heading that it doesn't know: "exactly here, facing north".
    coords: { ...coords, accuracy: coords.accuracy || null, heading: coords.heading || null },
  };
}

export const location: LocationPort = {
  ...updates,
  ...(own && {
    getTarvoDutyRequestStateAsync: () => own.getTarvoDutyRequestStateAsync(),
    getTarvoDutyTraceAsync: (scope) => own.getTarvoDutyTraceAsync(scope),
    clearTarvoDutyTraceAsync: (scope) => own.clearTarvoDutyTraceAsync(scope),
  }),
  servicesEnabled: () => Location.hasServicesEnabledAsync(),
  enableNetworkProvider: () => Location.enableNetworkProviderAsync(),
  canTrack: async () => own !== null && (await TaskManager.isAvailableAsync()),
  setServerOffset: (ms) => void (serverOffset = ms),
  current: async () => {
    const google = positionFromGoogle();
    if (!own) return google;
    try {
      return await withTimeLimit(systemClock, GOOGLE_SILENCE_MS, () => google);
    } catch (error) {
      ignore(error);
      return Promise.any([google, own.current()]);
    }
  },
};
