import { type LocationDelivery } from "../../device/location";
import { deadline, readDuty } from "../base/duty-record";
import { readGrant } from "../base/grant";
import { LOCATION_TASK } from "../base/keys";
import { type CaptureOps } from "./capture";
import { type Runtime } from "./runtime";

type Needs = CaptureOps;

/** Hears what the phone has to say while the app may be out of sight. Belongs to the loading of the app. */
export function listenToPhone(rt: Runtime, ops: Needs): void {
  const { deps } = rt;
  const { appState, clock, native } = deps;
  const ignore = () => undefined;

  async function handleError(): Promise<void> {
    const db = await deps.getDb();
    const duty = await readDuty(db);
    await rt.recording.watchdog.cleanUpEnded(db);
    const grant = await readGrant(db);
    if (grant) await rt.recording.watchdog.inspect(grant.subject);
    if (!duty) return;
    if (clock.now() >= deadline(duty)) return rt.duties.close(duty);
    await rt.duties.switchOff(duty, "interruption");
    rt.upload.all(duty.subject).catch(ignore);
  }

  async function handle(delivery: LocationDelivery): Promise<void> {
    if ("error" in delivery) await rt.serialize(handleError);
    else if (delivery.locations) await ops.capture(delivery.locations);
  }

  /** The driver may be looking at the very trip whose sharing has stopped. */
  async function reportInterruption(): Promise<void> {
    const subject = appState.isActive() && (await deps.storedDriver())?.subject;
    if (!subject) return;
    await rt.upload.all(subject);
    const isStill = appState.isActive() && (await rt.authority.isStoredDriver(subject));
    if (isStill) await deps.diagnostics.drainFieldDiagnostics(subject);
  }

  void native.safeWatchdog(null, () =>
    native.onTrackingInterrupted(() => void reportInterruption().catch(ignore)),
  );
  deps.location.defineTask(LOCATION_TASK, (delivery) => handle(delivery).catch(ignore));
}
