import Constants from "expo-constants";
import { type About } from "./about";

/** A browser stands in for an Android 14 phone: tracking asks for the level before it starts. */
export const about: About = {
  os: "web",
  osVersion: "14",
  apiLevel: 34,
  manufacturer: null,
  model: null,
  appVersion: Constants.expoConfig?.version ?? null,
  build: null,
};
