import { nativeApplicationVersion, nativeBuildVersion } from "expo-application";
import Constants from "expo-constants";
import { manufacturer, modelName, osVersion, platformApiLevel } from "expo-device";
import { Platform } from "react-native";

/** What this phone and this build are. */
export interface About {
  os: string;
  osVersion: string | null;
  /** Android's API level; null elsewhere. */
  apiLevel: number | null;
  manufacturer: string | null;
  model: string | null;
  appVersion: string | null;
  build: string | null;
}

export const about: About = {
  os: Platform.OS,
  osVersion,
  apiLevel: platformApiLevel,
  manufacturer,
  model: modelName,
  appVersion: nativeApplicationVersion ?? Constants.expoConfig?.version ?? null,
  build: nativeBuildVersion,
};
