import { type Clock, pause } from "../../async/clock";
import { type AppStatePort } from "../app-state";
import { createBackgroundUpdates } from "../background-updates";
import {
  type HandleDelivery,
  type LocationDelivery,
  type LocationFix,
  type LocationPort,
  type LocationUpdateOptions,
} from "../location";
import { createAdaptiveSampling } from "./adaptive-sampling";
import { type SimulatedPermissions } from "./simulated-permissions";
import { type Truck } from "./truck";
import { type WorldClock } from "./virtual-clock";

/** The app's process as the location service sees it. */
export interface TaskHost {
  clock: Clock;
  appState: AppStatePort;
  /** Runs a task's handler; timers of the process go on while it does. */
  runTask(work: () => Promise<boolean>): Promise<boolean>;
}

export interface SimulatedLocation {
  /** Location as a whole, switched in the phone's settings. */
  enabled: boolean;
  /** After how long the service's notice shows; "unknown" when the phone can't tell. */
  notice: number | "never" | "unknown";
  /** How batches of fixes arrive: late, twice, or with the newest fix first. */
  readonly delivery: { lateMs: number; doubled: boolean; reversed: boolean };
  /** From now on the service shows its notice but delivers nothing, until it is stopped. */
  fallSilent(): void;
  /** Ends the service but not the app's process, as when the driver swipes the app away. */
  endService(): void;
  /** Without a sensor that wakes it, the phone never goes over to few fixes. */
  setWakeArmed(armed: boolean): void;
  /** Hands these fixes to the app's task at once; resolves when the app is done with them. */
  deliver(fixes: LocationFix[]): Promise<void>;
  failTask(message: string): Promise<void>;
  /** What the truck's place looks like as a fix, with changes for the occasion. */
  fix(changes?: Partial<LocationFix["coords"]> & { timestamp?: number }): LocationFix;
  /** What the app has asked for; null while no updates run. */
  updates(): { task: string; options: LocationUpdateOptions } | null;
  noticeShows(task: string): boolean | null;
  /** The phone itself holds the truck for parked: it records seldom and lets its processor sleep. */
  isParked(): boolean;
  /** Time since the app last took in a batch, or since updates were started. */
  silenceMs(): number;
  connect(host: TaskHost): LocationPort;
  disconnect(): void;
}

const APPROXIMATE_M = 2000;
const ALTITUDE_M = 612;

export function createSimulatedLocation(options: {
  clock: WorldClock;
  truck: Truck;
  permissions: SimulatedPermissions;
}): SimulatedLocation {
  const { clock, truck, permissions } = options;
  const adaptive = createAdaptiveSampling(clock);

  let registered: { task: string; options: LocationUpdateOptions } | null = null;
  let silent = false;
  let startedAt = 0;
  let lastFixAt = 0;
  let lastBatchAt = 0;
  let lastTakenAt = 0;
  let held: LocationFix[] = [];
  let stopTicking = () => {};
  let host: TaskHost | null = null;
  let tasks = new Map<string, HandleDelivery>();

  const run = async (task: string | undefined, delivery: LocationDelivery) => {
    const handle = tasks.get(task ?? [...tasks.keys()][0] ?? "");
    if (!handle || !host) return;
    if (await host.runTask(() => handle(delivery))) lastTakenAt = clock.elapsed();
  };

  const hand = (fixes: LocationFix[]) => {
    lastBatchAt = clock.elapsed();
    const { lateMs, doubled, reversed } = simulated.delivery;
    const batch = reversed ? [...fixes].reverse() : fixes;
    const task = registered?.task;
    const give = () => void run(task, { locations: batch }).catch(() => undefined);
    for (let times = doubled ? 2 : 1; times > 0; times -= 1) {
      if (lateMs > 0) clock.after(lateMs, give);
      else give();
    }
  };

  const hears = () => {
    const allowed = ["granted", "approximate"].includes(permissions.location);
    return simulated.enabled && !silent && allowed;
  };

  const tick = () => {
    if (!registered) return;
    const { timeIntervalMs, deferredUpdatesIntervalMs = 0 } = registered.options;
    stopTicking = clock.after(Math.max(timeIntervalMs, 1), tick);
    const place = truck.state();
    adaptive.feel(place.speedMps > 0);
    const interval = adaptive.isParked() ? adaptive.parkedIntervalMs() : timeIntervalMs;
    if (!hears() || place.accuracyM === null || clock.elapsed() - lastFixAt < interval) return;

    lastFixAt = clock.elapsed();
    const fix = simulated.fix();
    adaptive.see(fix);
    held.push(fix);
    const isDue = lastFixAt - lastBatchAt >= deferredUpdatesIntervalMs;
    if (host?.appState.isActive() || isDue) hand(held.splice(0));
  };

  const end = () => {
    stopTicking();
    adaptive.remove();
    registered = null;
    silent = false;
    held = [];
  };

  const simulated: SimulatedLocation = {
    enabled: true,
    notice: 0,
    delivery: { lateMs: 0, doubled: false, reversed: false },
    fallSilent: () => void (silent = true),
    endService: end,
    setWakeArmed: adaptive.setWakeArmed,
    deliver: (locations) => run(registered?.task, { locations }),
    failTask: (message) => run(registered?.task, { error: new Error(message) }),
    fix: ({ timestamp, ...changes } = {}) => {
      const { lat, lng, speedMps, headingDeg, accuracyM } = truck.state();
      const vague = permissions.location === "approximate" ? APPROXIMATE_M : 0;
      return {
        timestamp: timestamp ?? clock.now(),
        coords: {
          latitude: lat,
          longitude: lng,
          altitude: ALTITUDE_M,
          accuracy: accuracyM === null ? null : Math.max(accuracyM, vague),
          speed: speedMps,
          heading: speedMps > 0 ? headingDeg : null,
          speedAccuracy: 0.3,
          tarvoDutyParked: adaptive.isParked(),
          ...changes,
        },
      };
    },
    updates: () => registered,
    noticeShows: (task) => {
      if (simulated.notice === "unknown") return null;
      if (simulated.notice === "never" || registered?.task !== task) return false;
      return permissions.notifications === "granted" && clock.elapsed() - startedAt >= simulated.notice;
    },
    isParked: adaptive.isParked,
    silenceMs: () => clock.elapsed() - lastTakenAt,
    connect: (process) => {
      host = process;
      tasks = new Map();
      process.appState.onChange((active) => {
        if (active && held.length > 0) hand(held.splice(0));
      });
      const service = createBackgroundUpdates(
        {
          defineTask: (task, handle) => void (tasks.has(task) || tasks.set(task, handle)),
          start: async (task, wanted) => {
            if (!["granted", "approximate"].includes(permissions.location))
              throw new Error("Not authorized to use background location services");
            if (!process.appState.isActive())
              throw new Error("A foreground service can't be started from the background");
            stopTicking();
            if (!registered) startedAt = clock.elapsed();
            registered = { task, options: wanted };
            adaptive.register(wanted);
            lastFixAt = lastBatchAt = lastTakenAt = clock.elapsed();
            stopTicking = clock.after(Math.max(wanted.timeIntervalMs, 1), tick);
          },
          stop: async (task) => {
            if (registered?.task === task) end();
          },
          isStarted: async (task) => registered?.task === task,
        },
        process,
      );
      return {
        ...service,
        servicesEnabled: async () => simulated.enabled,
        enableNetworkProvider: async () => undefined,
        canTrack: async () => true,
        setServerOffset: () => undefined,
        current: soonestFix,
        getTarvoDutyRequestStateAsync: async () => adaptive.state(),
        getTarvoDutyTraceAsync: async (scope: string) => adaptive.trace(scope),
        clearTarvoDutyTraceAsync: async (scope: string) => adaptive.clear(scope),
      };
    },
    disconnect: () => {
      host = null;
      end();
    },
  };

  /** In a tunnel the phone looks for its place until it is out again. */
  const soonestFix = async (): Promise<LocationFix> => {
    if (!simulated.enabled) throw new Error("Location services are off");
    while (truck.state().accuracyM === null) await pause(clock, 1000);
    return simulated.fix();
  };

  return simulated;
}
