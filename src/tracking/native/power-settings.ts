import { ignore } from "../../async/ignore";
import { type BackgroundSettings, type FindSensorRangeModule } from "../../device/sensor-range-module";
import { createScreenHold } from "./screen-hold";

/** What decides whether Android lets the app work while it is out of sight. */
export interface PowerSettings {
  /** Null where the phone can't tell. */
  getAndroidBackgroundSettings(): BackgroundSettings | null;
  isCharging(): boolean | null;
  /** This and the next three are true when the phone has done it. */
  requestBatteryExemption(): Promise<boolean>;
  openBatterySettings(): Promise<boolean | null>;
  openPowerSettings(screen: "batterySaver" | "appBattery"): Promise<boolean>;
  /** Keeps the screen on until every holder has let go. */
  keepScreenOn(holder: object, on: boolean): Promise<boolean>;
}

export function createPowerSettings(find: FindSensorRangeModule): PowerSettings {
  return {
    getAndroidBackgroundSettings: () => find()?.backgroundSettings?.() ?? null,
    isCharging: () => {
      try {
        return find()?.batteryState?.()?.charging ?? null;
      } catch (error) {
        ignore(error);
        return null;
      }
    },
    requestBatteryExemption: async () => (await find()?.requestBatteryExemption?.()) ?? false,
    openBatterySettings: async () => (await find()?.openBatterySettings?.()) ?? null,
    openPowerSettings: async (screen) => (await find()?.openPowerSettings?.(screen)) ?? false,
    keepScreenOn: createScreenHold(async (on) => (await find()?.keepScreenOn?.(on)) ?? false),
  };
}
