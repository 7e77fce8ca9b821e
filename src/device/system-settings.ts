import { Linking } from "react-native";

/** Screens of the phone's own settings. */
export interface SystemSettingsPort {
  openApp(): Promise<void>;
  openLocation(): Promise<void>;
}

export const systemSettings: SystemSettingsPort = {
  openApp: () => Linking.openSettings(),
  openLocation: () => Linking.sendIntent("android.settings.LOCATION_SOURCE_SETTINGS"),
};
