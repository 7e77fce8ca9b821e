import { fallBackTo, ignore } from "../../async/ignore";
import { type LocationDelivery } from "../../device/location";
import { deadline, readDuty } from "../base/duty-record";
import { readGrant } from "../base/grant";
import { LOCATION_TASK } from "../base/keys";
import { type Capture } from "./capture";
import { type Parts } from "./parts";

/**
 * Listens to the phone's location service and watchdog, also while the app is out of sight. To be called while the app
 * loads.
 */
export function listenToPhone({ deps, authority, recording, upload, duties }: Parts, capture: Capture): void {
  const { appState, clock, native } = deps;

  async function handleError(): Promise<void> {
    const db = await deps.getDb();
    const duty = await readDuty(db);
    await recording.watchdog.cleanUpEnded(db);
    const grant = await readGrant(db);
    if (grant) await recording.watchdog.inspect(grant.subject);
    if (!duty) return;
    if (clock.now() >= deadline(duty)) return duties.close(duty, "time is up");
    await duties.switchOff(duty, "location service failed", "interruption");
    upload.all(duty.subject).catch(ignore);
  }

  async function handle(delivery: LocationDelivery): Promise<void> {
    if ("error" in delivery) await deps.serialize(handleError);
    else if (delivery.locations) await capture(delivery.locations);
  }

  /** Reports an interruption at once if the driver has the app open; otherwise the next upload in the open app does. */
  async function reportInterruption(): Promise<void> {
    const subject = appState.isActive() && (await deps.storedDriver())?.subject;
    if (!subject) return;
    await upload.all(subject);
    const isStillOpen = appState.isActive() && (await authority.isStoredDriver(subject));
    if (isStillOpen) await deps.diagnostics.drainFieldDiagnostics(subject);
  }

  void native.safeWatchdog(null, () =>
    native.onTrackingInterrupted(() => void reportInterruption().catch(ignore)),
  );
  deps.location.defineTask(LOCATION_TASK, (delivery) => handle(delivery).then(() => true, fallBackTo(false)));
}
