import { type Services } from "../services/create";
import { diagnosticFleetCounts } from "./base/fleet-store";
import { diagnosticReason } from "./base/native-contract";
import { createDiagnosticDevice } from "./diagnostics/diagnostic-device";
import { createDiagnostics, type Diagnostics } from "./diagnostics/diagnostics";
import { answering } from "./native/answering";
import { createTrackingNative } from "./native/create";
import { createTrackingRuntime } from "./runtime/create";

export type Tracking = ReturnType<typeof createTracking>;

/** Position sharing over one set of services. To be made while the app loads: positions need their task. */
export function createTracking(services: Services) {
  const deps = trackingDeps(services);
  return { ...createTrackingRuntime(deps), native: deps.native, diagnostics: deps.diagnostics };
}

export function trackingDeps(all: Services) {
  const services = answering(all);
  const { phone } = services;
  const native = createTrackingNative({
    phone,
    onWatchdogFailure: (subject) => diagnostics.recordFieldError(subject, "watchdog_failed"),
  });
  const diagnostics: Diagnostics = createDiagnostics({
    ...phone,
    ...services,
    diagnosticDevice: createDiagnosticDevice({
      about: phone.about,
      getAndroidBackgroundSettings: native.getAndroidBackgroundSettings,
    }),
    diagnosticFleetCounts,
    readTrackingInterruption: native.readTrackingInterruption,
    acknowledgeTrackingInterruption: native.acknowledgeTrackingInterruption,
    diagnosticReason,
  });
  // Only what is recorded waits for the stored time of the server, and no page.
  const { getDb, recordTime, phoneTime } = services.records;
  const times = { recordTime, phoneTime };
  return { ...phone, ...services, apiLevel: phone.about.apiLevel, native, diagnostics, getDb, ...times };
}
