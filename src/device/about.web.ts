import Constants from "expo-constants";
import { type About } from "./about";

/** The browser passes for an Android 14 phone, since tracking asks for the version before it starts. */
export const about: About = {
  os: "web",
  osVersion: "14",
  apiLevel: 34,
  manufacturer: null,
  model: null,
  appVersion: Constants.expoConfig?.version ?? null,
  build: null,
};
