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
    /** Taken while the phone's own adaptive tracking held the truck for parked. */
    tarvoDutyParked?: boolean;
  };
}

export interface LocationUpdateOptions {
  accuracy: "best" | "high" | "balanced";
  timeIntervalMs: number;
  distanceIntervalM: number;
  /** Fixes are handed over together after this time. */
  deferredUpdatesIntervalMs?: number;
  /** Shows as long as positions are recorded; the service ends with the app. */
  notice: { notificationTitle: string; notificationBody: string };
  tarvoAdaptiveDuty?: true;
  tarvoParkedIntervalMs?: number;
  tarvoDutyTraceScope?: string;
  tarvoDutyTraceExpiresAt?: number;
}

/** What the background task is called with. */
export type LocationDelivery = { error: unknown } | { locations: LocationFix[] | undefined };

/** The phone's location service, also while the app is in the background. */
export interface LocationPort {
  servicesEnabled(): Promise<boolean>;
  /** Asks the driver to let the network help. */
  enableNetworkProvider(): Promise<void>;
  /** Whether this phone can run tasks in the background. */
  canTrack(): Promise<boolean>;
  /** To be called while the app loads; a task that is defined already stays. */
  defineTask(task: string, handle: (delivery: LocationDelivery) => Promise<void>): void;
  /** Android refuses it unless the app is in front. */
  startUpdates(task: string, options: LocationUpdateOptions): Promise<void>;
  stopUpdates(task: string): Promise<void>;
  isUpdating(task: string): Promise<boolean>;
  /** Extensions of this app, missing on some builds. Their answers are unchecked. */
  getTarvoDutyRequestStateAsync?(): Promise<unknown>;
  getTarvoDutyTraceAsync?(scope: string): Promise<unknown>;
  clearTarvoDutyTraceAsync?(scope: string): Promise<void>;
}
