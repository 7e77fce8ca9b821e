import { type SharedDeps } from "../../base/contracts";
import { createSafetyStore } from "../../base/safety-store";
import { type Authority } from "../authority";
import { createCrashNotice } from "./crash-notice";
import { createCrashWatch } from "./crash-watch";
import { createDrive } from "./drive";
import { createSafetyRecords } from "./records";
import { createSensorReport } from "./sensor-report";
import { createSafetySender } from "./upload";

export type Safety = ReturnType<typeof createSafety>;

/** Watches how a truck is driven, and helps after a crash. */
export function createSafety(deps: SharedDeps, authority: Authority) {
  const store = createSafetyStore({ ...deps, ...deps.diagnostics });
  const send = createSafetySender(deps, authority);
  const crashNotice = createCrashNotice(deps);
  const crashWatch = createCrashWatch(deps, crashNotice, send);
  const reportSensors = createSensorReport(deps, authority, store);
  const drive = createDrive(deps, store, crashWatch, reportSensors);
  return { store, send, crashNotice, crashWatch, drive, records: createSafetyRecords(deps, store) };
}
