import { type Phone } from "../../device/phone";
import { type TrackingNative } from "../base/native-contract";
import { readNativeDutyRequest } from "./duty-request";
import { createGpsTraces } from "./gps-trace";
import { createWatchdogGuard } from "./guard";
import { createTrackingPermissions } from "./permissions";
import { createPowerSettings, type PowerSettings } from "./power-settings";
import { createWatchdog } from "./watchdog";

export interface TrackingNativeDeps {
  phone: Pick<
    Phone,
    "about" | "appState" | "clock" | "location" | "nativeTracking" | "permissions" | "random"
  >;
  /** Notes that the watchdog could not be reached for this driver. */
  onWatchdogFailure: (subject: string) => Promise<void>;
}

export function createTrackingNative(deps: TrackingNativeDeps): TrackingNative & PowerSettings {
  const { about, clock, location, nativeTracking, ...phone } = deps.phone;
  return {
    ...createWatchdog(nativeTracking),
    ...createPowerSettings(nativeTracking),
    ...createTrackingPermissions({ ...phone, location, apiLevel: about.apiLevel }),
    ...createGpsTraces({ ...phone, clock, location }),
    safeWatchdog: createWatchdogGuard({ clock, onFailure: deps.onWatchdogFailure }),
    readNativeDutyRequest: () => readNativeDutyRequest(location),
    hasTripServiceNotice: async (task) => (await nativeTracking()?.hasTripServiceNotice?.(task)) ?? null,
    batteryState: () => nativeTracking()?.batteryState?.() ?? null,
    accelerometerMaxG: async () => (await nativeTracking()?.accelerometerMaxG?.()) ?? null,
  };
}
