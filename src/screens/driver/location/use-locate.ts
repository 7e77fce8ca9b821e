import { useCallback, useEffect, useRef, useState } from "react";
import { phone } from "../../../device/phone";
import { type Fix } from "./locate";
import { locator } from "./locator";

/** A position read that the screen shows, and that the driver may cut short after a while. */
export function useLocate() {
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

  const locate = useCallback(async (timeoutMs: number, skipAfterMs = timeoutMs): Promise<Fix | null> => {
    const { fix, skip } = locator.locate(timeoutMs);
    skipRead.current = skip;
    // In the background timers stand still: the step would wait until the driver takes the phone out again.
    const skipWhenAway = () => {
      if (!phone.appState.isActive()) skip();
    };
    const stopListening = phone.appState.onChange(skipWhenAway);
    skipWhenAway();
    cancelOffer.current();
    cancelOffer.current = phone.clock.after(skipAfterMs, () => setCanSkip(true));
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
  }, []);
  const skip = useCallback(() => skipRead.current(), []);

  return { locating, canSkip, locate, skip };
}

export type Locate = ReturnType<typeof useLocate>;
