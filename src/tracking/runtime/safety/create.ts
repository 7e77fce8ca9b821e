/*
 * Builds the parts of driving safety in the order in which they need each other: the watch takes
 * the notice and the upload, and the drive takes the store, the watch and the sensor report. The
 * report isn't returned, so it is reached through the drive.
 */
import { type SharedDeps } from "../../base/contracts";
import { createSafetyStore } from "../../base/safety-store";
import { type Authority } from "../authority";
import { createCrashNotice } from "./crash-notice";
import { createCrashWatch } from "./crash-watch";
import { createDrive } from "./drive";
import { createSafetyRecords } from "./records";
import { createSensorReport } from "./sensor-report";
import { createSafetyUpload } from "./upload";

export type Safety = ReturnType<typeof createSafety>;

/** Watches how a truck is driven, and helps after a crash. */
export function createSafety(deps: SharedDeps, authority: Authority) {
  // Where both have a member of the same name, the one from `diagnostics` wins.
  const store = createSafetyStore({ ...deps, ...deps.diagnostics });
  const upload = createSafetyUpload(deps, authority);
  const crashNotice = createCrashNotice(deps);
  const crashWatch = createCrashWatch(deps, crashNotice, upload);
  const reportSensors = createSensorReport(deps, authority, store);
  const drive = createDrive(deps, store, crashWatch, reportSensors);
  return { store, upload, crashNotice, crashWatch, drive, records: createSafetyRecords(deps, store) };
}
