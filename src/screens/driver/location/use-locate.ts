import { useCallback, useEffect, useRef, useState } from "react";
import { type AppStatePort } from "../../../device/app-state";
import { type Fix } from "../../../driver/locate";
import { useCore } from "../../../ui/core";

/**
 * Reads the position for a step. The screen learns when the position is being read, and when the driver may skip it.
 */
export function useLocate() {
  const { clock, appState } = useCore().phone;
  const { locator, readPosition } = useCore().driver;
  const [locating, setLocating] = useState(false);
  const [canSkip, setCanSkip] = useState(false);
  const skipRead = useRef(() => {});
  const cancelOffer = useRef(() => {});
  const shown = useRef(false);

  useEffect(() => {
    shown.current = true;
    return () => {
      shown.current = false;
      cancelOffer.current();
    };
  }, []);

  const locate = useCallback(
    async (timeoutMs: number, skipAfterMs = timeoutMs): Promise<Fix | null> => {
      const { fix, skip } = locator.locate(timeoutMs);
      skipRead.current = skip;
      const stopListening = whenPhoneIsAway(appState, skip);
      cancelOffer.current();
      cancelOffer.current = clock.after(skipAfterMs, () => setCanSkip(true));
      setLocating(true);
      setCanSkip(false);
      const found = await fix;
      stopListening();
      cancelOffer.current();
      if (shown.current) {
        setLocating(false);
        setCanSkip(false);
      }
      return found;
    },
    [appState, clock, locator],
  );
  const skip = useCallback(() => skipRead.current(), []);

  /** Reads the position at the customer's door, as exactly as the phone can. */
  const locateDoor = useCallback(async (): Promise<Fix | null> => {
    let stopListening = () => {};
    const away = new Promise<null>(
      (resolve) => (stopListening = whenPhoneIsAway(appState, () => resolve(null))),
    );
    return Promise.race([readPosition("door"), away]).finally(stopListening);
  }, [appState, readPosition]);
  /** Whether the driver is looking at the screen and could try again. */
  const isWatched = useCallback(() => shown.current && appState.isActive(), [appState]);

  return { locating, canSkip, locate, skip, locateDoor, isWatched };
}

/**
 * Skips the position as soon as the app isn't in the foreground, because Android may end the app before a position is
 * found, and the step would be lost.
 */
function whenPhoneIsAway(appState: AppStatePort, skip: () => void): () => void {
  const skipWhenAway = () => {
    if (!appState.isActive()) skip();
  };
  const stopListening = appState.onChange(skipWhenAway);
  skipWhenAway();
  return stopListening;
}

export type Locate = ReturnType<typeof useLocate>;
