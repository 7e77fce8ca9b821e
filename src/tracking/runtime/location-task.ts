import { fallBackTo, ignore } from "../../async/ignore";
import { type LocationDelivery } from "../../device/location";
import { deadline, readDuty } from "../base/duty-record";
import { readGrant } from "../base/grant";
import { LOCATION_TASK } from "../base/keys";
import { type Capture } from "./capture";
import { type Parts } from "./parts";

/** Hears what the phone has to say while the app may be out of sight. Belongs to the loading of the app. */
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

  /** The driver may be looking at the very trip whose sharing has stopped. */
  async function reportInterruption(): Promise<void> {
    const subject = appState.isActive() && (await deps.storedDriver())?.subject;
    if (!subject) return;
    await upload.all(subject);
    const isStill = appState.isActive() && (await authority.isStoredDriver(subject));
    if (isStill) await deps.diagnostics.drainFieldDiagnostics(subject);
  }

  void native.safeWatchdog(null, () =>
    native.onTrackingInterrupted(() => void reportInterruption().catch(ignore)),
  );
  deps.location.defineTask(LOCATION_TASK, (delivery) => handle(delivery).then(() => true, fallBackTo(false)));
}
