import { type Clock } from "../async/clock";
import { about, type About } from "./about";
import { accessibility, type Accessibility } from "./accessibility";
import { appState, type AppStatePort } from "./app-state";
import { systemClock } from "./clock";
import { openDatabase, type OpenDatabase } from "./database";
import { files, type Files } from "./files";
import { network, type Network } from "./network";
import { random, type Random } from "./random";
import { secureStore, type SecureStorePort } from "./secure-store";

/** Everything of the phone that the app's modules are given. */
export interface Phone {
  clock: Clock;
  openDatabase: OpenDatabase;
  secureStore: SecureStorePort;
  files: Files;
  network: Network;
  appState: AppStatePort;
  accessibility: Accessibility;
  random: Random;
  about: About;
  fetch: typeof fetch;
}

export const phone: Phone = {
  clock: systemClock,
  openDatabase,
  secureStore,
  files,
  network,
  appState,
  accessibility,
  random,
  about,
  fetch: (...request) => fetch(...request),
};
