import { ignore } from "../async/ignore";
import { createPhotoRests } from "./photo-rests";
import { driverStorage } from "./queue";
import { createDriverRuntime, type DriverRuntime, type DriverRuntimeDeps } from "./runtime";
import { createDriverTurns, type DriverTurns } from "./sending";
import { forgetOldForms } from "./tidy-up";
import { createTripsClearing } from "./trips-clearing";

/** How long a runtime that nobody holds goes on, so that a change of screens doesn't end it. */
const RELEASE_MS = 3_000;

/** The one runtime of the app: that of the driver who is signed in. */
export function createDriverRuntimes(deps: Omit<DriverRuntimeDeps, "storedTrips" | "photoRests">) {
  const { clock } = deps.phone;
  const turns = new Map<string, DriverTurns>();
  const storedTrips = createTripsClearing(deps);
  const photoRests = createPhotoRests(clock);
  let current: DriverRuntime | null = null;
  let holders = 0;
  let cancelStop = () => {};

  function turnsOf(subject: string): DriverTurns {
    const shared = turns.get(subject) ?? createDriverTurns();
    turns.set(subject, shared);
    return shared;
  }

  function stopUnheld(): void {
    current?.stop();
    current = null;
  }

  return {
    driverRuntime(subject: string): DriverRuntime {
      // Whoever asks for the runtime will hold it, but a screen does so only once it is drawn.
      cancelStop();
      if (current?.subject === subject) {
        if (holders === 0) current.resume();
        return current;
      }
      current?.stop();
      current = createDriverRuntime(subject, { ...deps, storedTrips, photoRests }, turnsOf(subject));
      void current.start();
      return current;
    },

    /** Keeps the current runtime going until the returned function is called. */
    retainDriverRuntime(): () => void {
      let held = true;
      holders += 1;
      cancelStop();
      return () => {
        if (!held) return;
        held = false;
        holders -= 1;
        if (holders === 0) cancelStop = clock.after(RELEASE_MS, stopUnheld);
      };
    },

    /** Deletes old forms of all drivers, since one who has signed out may never come back. Runs once a day. */
    async forgetOldForms(serverNow: number): Promise<void> {
      const storage = driverStorage(deps.getDb);
      await forgetOldForms({ storage, files: deps.photoFiles, phoneNow: clock.now(), serverNow });
    },

    async forgetDriverTrips(): Promise<void> {
      if (current) await current.forgetTrips();
      else await storedTrips.clear().catch(ignore);
    },

    /** The driver is still signed in. */
    resumeDriverTrips: () => current?.resume(),
  };
}
