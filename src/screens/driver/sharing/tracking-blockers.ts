import { type BackgroundSettings } from "../../../device/sensor-range-module";

type Settings = BackgroundSettings | null | undefined;

/** What keeps Android from recording while the screen is off. */
export type TrackingBlocker = "background_restricted" | "battery_saver_location";

export const BLOCKER_SNOOZE_MS = 600_000;

/** What a battery saver does to positions once the screen is off, by Android's number for it. */
const SCREEN_OFF_LOCATION_MODES = { 1: "gps", 2: "all", 4: "throttle" } as const;
const FOREGROUND_ONLY_MODE = 3;

type SaverLocation =
  (typeof SCREEN_OFF_LOCATION_MODES)[keyof typeof SCREEN_OFF_LOCATION_MODES] | "foreground";

export const blockerScreen = {
  background_restricted: "appBattery",
  battery_saver_location: "batterySaver",
} as const satisfies Record<TrackingBlocker, string>;

/** The name under which a blocker is recorded for the diagnostics. */
export const blockerFieldError = {
  background_restricted: "background_restricted",
  battery_saver_location: "power_save_location",
} as const satisfies Record<TrackingBlocker, string>;

export function batterySaverLocation(settings: Settings): SaverLocation | null {
  const mode = settings?.powerSaveMode === true ? settings.locationPowerSaveMode : undefined;
  if (mode === FOREGROUND_ONLY_MODE) return "foreground";
  const modes: Partial<Record<number, SaverLocation>> = SCREEN_OFF_LOCATION_MODES;
  return mode === undefined ? null : (modes[mode] ?? null);
}

export function trackingBlockers(settings: Settings, platform = "android"): TrackingBlocker[] {
  if (!settings || platform !== "android") return [];
  const saver = batterySaverLocation(settings);
  const blockers: TrackingBlocker[] = [];
  if (settings.backgroundRestricted === true) blockers.push("background_restricted");
  // A saver that leaves positions to the foreground blocks nothing, since the tracking service counts as foreground.
  if (saver !== null && saver !== "foreground") blockers.push("battery_saver_location");
  return blockers;
}
