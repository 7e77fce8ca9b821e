import { type Clock } from "../async/clock";
import { ignore } from "../async/ignore";
import { withTimeLimit } from "../async/time-limit";
import { type LocationFix } from "../device/location";
import { type Phone } from "../device/phone";

/** Longest wait for one position from the phone. */
const READ_TIMEOUT_MS = 15_000;
/** A fix no older than this may stand in for a fresh one. */
const LAST_FIX_MAX_AGE_MS = 60_000;
/** Less exact than this, a position says nothing. */
const MAX_ACCURACY_M = 100_000;

export interface Fix {
  lat: number;
  lng: number;
  accuracyM: number;
}

/** A position at a site's "door" keeps its accuracy unrounded, since that decides whether it may correct the pin. */
export type PositionMode = "step" | "door";

/**
 * Returns a function that reads the phone's position, or null for whatever reason there is none. It never asks for the
 * permission.
 */
export function createPositionReader(phone: Pick<Phone, "clock" | "permissions" | "location">) {
  return async (mode: PositionMode = "step"): Promise<Fix | null> => {
    try {
      if (!(await phone.permissions.read("location")).granted) return null;
      const found = await withTimeLimit(phone.clock, READ_TIMEOUT_MS, () => phone.location.current(), {
        message: "Location timeout",
      });
      return readFix(found, mode);
    } catch (error) {
      ignore(error);
      return null;
    }
  };
}

function readFix({ coords }: LocationFix, mode: PositionMode): Fix | null {
  const { latitude: lat, longitude: lng, accuracy } = coords;
  if (accuracy === null || accuracy < 0 || ![lat, lng, accuracy].every(Number.isFinite)) return null;
  if (Math.abs(lat) > 90 || Math.abs(lng) > 180) return null;
  const accuracyM = mode === "door" ? accuracy : Math.round(accuracy);
  return accuracyM > MAX_ACCURACY_M ? null : { lat, lng, accuracyM };
}

export interface Locating {
  /** Settles once, with a fix or null. */
  fix: Promise<Fix | null>;
  /** Ends the wait: `fix` settles at once. */
  skip(): void;
}

/** Finds the position for a step within a time that the driver can wait, if need be from a moment ago. */
export function createLocator(read: () => Promise<Fix | null>, clock: Clock) {
  let last: { fix: Fix; at: number } | null = null;

  function lastFix(): Fix | null {
    if (!last) return null;
    const age = clock.now() - last.at;
    // A fix from the future was found before the clock was set back.
    return age >= 0 && age <= LAST_FIX_MAX_AGE_MS ? last.fix : null;
  }

  function locate(timeoutMs: number): Locating {
    let skip = () => {};
    const fix = new Promise<Fix | null>((resolve) => {
      const settle = (found: Fix | null) => {
        cancelTimer();
        resolve(found ?? lastFix());
      };
      skip = () => settle(null);
      const cancelTimer = clock.after(timeoutMs, skip);
      // A fix that comes too late for this step is kept for the next one.
      const keep = (found: Fix | null) => {
        if (found) last = { fix: found, at: clock.now() };
        settle(found);
      };
      read().then(keep, skip);
    });
    return { fix, skip };
  }

  return { lastFix, locate };
}
