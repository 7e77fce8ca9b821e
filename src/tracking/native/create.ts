/*
 * Joins the calls into the phone that position sharing needs into a single object. Factories
 * supply groups of them from the ports they are handed, and the guard gets the clock and the
 * failure callback, so that it can time a call and report it. The few members written out here
 * look the phone's module up anew on each call.
 */
import { type Phone } from "../../device/phone";
import { type TrackingNative } from "../base/native-contract";
import { readNativeDutyRequest } from "./duty-request";
import { createGpsTraces } from "./gps-trace";
import { createWatchdogGuard } from "./guard";
import { createTrackingPermissions } from "./permissions";
import { createPowerSettings, type PowerSettings } from "./power-settings";
import { createWatchdogCalls } from "./watchdog-calls";

export interface TrackingNativeDeps {
  phone: Pick<
    Phone,
    "about" | "appState" | "clock" | "location" | "sensorRangeModule" | "permissions" | "random"
  >;
  /** Notes that the watchdog could not be reached for this driver. */
  onWatchdogFailure: (subject: string) => Promise<void>;
}

export function createTrackingNative(deps: TrackingNativeDeps): TrackingNative & PowerSettings {
  const { about, clock, location, sensorRangeModule, ...phone } = deps.phone;
  return {
    ...createWatchdogCalls(sensorRangeModule),
    ...createPowerSettings(sensorRangeModule),
    ...createTrackingPermissions({ ...phone, location, apiLevel: about.apiLevel }),
    ...createGpsTraces({ ...phone, clock, location }),
    safeWatchdog: createWatchdogGuard({ clock, onFailure: deps.onWatchdogFailure }),
    readNativeDutyRequest: () => readNativeDutyRequest(location),
    // A missing module or method yields undefined, which becomes null; `??` leaves a real false
    // alone, so "no notice" stays distinct from "cannot tell".
    hasTripServiceNotice: async (task) => (await sensorRangeModule()?.hasTripServiceNotice?.(task)) ?? null,
    batteryState: () => sensorRangeModule()?.batteryState?.() ?? null,
    accelerometerMaxG: async () => (await sensorRangeModule()?.accelerometerMaxG?.()) ?? null,
  };
}
