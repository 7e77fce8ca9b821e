import { type Services } from "../services/create";
import { diagnosticFleetCounts } from "./base/fleet-store";
import { diagnosticReason } from "./base/native-contract";
import { createDiagnosticDevice } from "./diagnostics/diagnostic-device";
import { createDiagnostics, type Diagnostics } from "./diagnostics/diagnostics";
import { createTrackingNative } from "./native/create";
import { withTimeLimits } from "./native/time-limits";
import { createTrackingRuntime } from "./runtime/create";

export type Tracking = ReturnType<typeof createTracking>;

/**
 * Position sharing over one set of services. To be made while the app loads, since the phone needs to find the task
 * that takes its positions.
 */
export function createTracking(services: Services) {
  const deps = trackingDeps(services);
  return { ...createTrackingRuntime(deps), native: deps.native, diagnostics: deps.diagnostics };
}

export function trackingDeps(all: Services) {
  const services = withTimeLimits(all);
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
  // This `getDb` first reads how far the phone's clock was off, since records need the right time. Pages don't wait for
  // that.
  const { getDb, recordTime, phoneTime } = services.records;
  const times = { recordTime, phoneTime };
  return { ...phone, ...services, apiLevel: phone.about.apiLevel, native, diagnostics, getDb, ...times };
}
