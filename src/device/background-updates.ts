import { type Clock } from "../async/clock";
import { type AppStatePort } from "./app-state";
import { type LocationDelivery, type LocationPort, type LocationUpdateOptions } from "./location";

/** The phone's own background service for positions, as it comes. */
export interface UpdateService {
  defineTask(task: string, handle: (delivery: LocationDelivery) => Promise<void>): void;
  start(task: string, options: LocationUpdateOptions): Promise<void>;
  stop(task: string): Promise<void>;
  /** Says only that the service was started, not that it delivers. */
  isStarted(task: string): Promise<boolean>;
}

export type BackgroundUpdates = Pick<
  LocationPort,
  "defineTask" | "startUpdates" | "stopUpdates" | "isUpdating"
>;

/** Without a fix for this long the service counts as dead. A truck in a steel hall gets none for minutes. */
const SILENT_MS = 10 * 60_000;
/** The same for a service that an earlier process left behind and that has never delivered to this one. */
const SILENT_INHERITED_MS = 2 * 60_000;

/** Makes the phone's service keep what the port promises. */
export function createBackgroundUpdates(
  service: UpdateService,
  { clock, appState }: { clock: Clock; appState: AppStatePort },
): BackgroundUpdates {
  let aliveAt = clock.now();
  let inherited = true;

  const showLife = () => {
    aliveAt = clock.now();
    inherited = false;
  };
  const isSilent = () => clock.now() - aliveAt > (inherited ? SILENT_INHERITED_MS : SILENT_MS);

  /**
   * Android refuses a start from the background. One that it accepts just before the app leaves can kill the
   * process: whether the service may run is decided only when it comes to the front.
   */
  const requireActive = () => {
    if (!appState.isActive()) throw new Error("Location updates start only while the app is in front");
  };

  return {
    defineTask: (task, handle) =>
      service.defineTask(task, async (delivery) => {
        if ("locations" in delivery && delivery.locations?.length) showLife();
        await handle(delivery);
      }),
    startUpdates: async (task, options) => {
      requireActive();
      // After an update of the app, or "close app" in the system's list, a service left behind shows its notice
      // and delivers nothing until it is stopped. A mere start would only change its options.
      if ((inherited || isSilent()) && (await service.isStarted(task))) {
        await service.stop(task).catch(() => undefined);
        requireActive();
      }
      await service.start(task, options);
      showLife();
    },
    stopUpdates: async (task) => {
      if (await service.isStarted(task)) await service.stop(task);
    },
    // Only in front, where it can be started again, does a silent service count as stopped.
    isUpdating: async (task) => (await service.isStarted(task)) && !(appState.isActive() && isSilent()),
  };
}
