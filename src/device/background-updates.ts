import { type Clock } from "../async/clock";
import { ignore } from "../async/ignore";
import { type AppStatePort } from "./app-state";
import { type HandleDelivery, type LocationPort, type LocationUpdateOptions } from "./location";

/** The phone's own background service for positions, which may fall silent. */
export interface UpdateService {
  defineTask(task: string, handle: HandleDelivery): void;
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

/** Makes the port's updates from the phone's service, so that one that has fallen silent is started anew. */
export function createBackgroundUpdates(
  service: UpdateService,
  { clock, appState }: { clock: Clock; appState: AppStatePort },
): BackgroundUpdates {
  let aliveAt = clock.now();
  const showLife = () => void (aliveAt = clock.now());
  const isSilent = () => clock.now() - aliveAt > SILENT_MS;

  /** Fails in the background, since Android refuses to start the service from there. */
  const requireActive = () => {
    if (!appState.isActive()) throw new Error("Location updates start only while the app is in front");
  };

  return {
    defineTask: (task, handle) =>
      service.defineTask(task, async (delivery) => {
        if ("locations" in delivery && delivery.locations?.length) showLife();
        return handle(delivery);
      }),
    startUpdates: async (task, options) => {
      requireActive();
      // A silent service is stopped first, since a mere start would only change its options.
      if (isSilent() && (await service.isStarted(task))) {
        await service.stop(task).catch(ignore);
        requireActive();
      }
      await service.start(task, options);
      showLife();
    },
    stopUpdates: async (task) => {
      if (await service.isStarted(task)) await service.stop(task);
    },
    // A silent service counts as stopped only while the app is in front, since only there it can be started again.
    isUpdating: async (task) => (await service.isStarted(task)) && !(appState.isActive() && isSilent()),
  };
}
