import { type Clock } from "../async/clock";
import { about, type About } from "./about";
import { accessibility, type Accessibility } from "./accessibility";
import { appState, type AppStatePort } from "./app-state";
import { camera, type CameraPort } from "./camera";
import { systemClock } from "./clock";
import { openDatabase, type OpenDatabase } from "./database";
import { files, type Files } from "./files";
import { createKeyMemory } from "./key-memory";
import { location, type LocationPort } from "./location";
import { loadMotionSensors, type LoadMotionSensors } from "./motion-sensors";
import { network, type Network } from "./network";
import { notifications, type NotificationsPort } from "./notifications";
import { permissions, type PermissionsPort } from "./permissions";
import { random, type Random } from "./random";
import { secureStore, type SecureStorePort } from "./secure-store";
import { sensorRangeModule, type FindSensorRangeModule } from "./sensor-range-module";
import { systemSettings, type SystemSettingsPort } from "./system-settings";
import { uncachedFetch } from "./uncached-fetch";

/** Everything of the phone that the app's modules are given. */
export interface Phone {
  clock: Clock;
  openDatabase: OpenDatabase;
  secureStore: SecureStorePort;
  files: Files;
  camera: CameraPort;
  network: Network;
  appState: AppStatePort;
  accessibility: Accessibility;
  random: Random;
  about: About;
  location: LocationPort;
  motionSensors: LoadMotionSensors;
  notifications: NotificationsPort;
  permissions: PermissionsPort;
  settings: SystemSettingsPort;
  sensorRangeModule: FindSensorRangeModule;
  fetch: typeof fetch;
}

export const phone: Phone = {
  clock: systemClock,
  openDatabase,
  secureStore: createKeyMemory(secureStore),
  files,
  camera,
  network,
  appState,
  accessibility,
  random,
  about,
  location,
  motionSensors: loadMotionSensors,
  notifications,
  permissions,
  settings: systemSettings,
  sensorRangeModule,
  fetch: uncachedFetch,
};
