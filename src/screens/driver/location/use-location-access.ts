import { useCallback, useEffect, useRef, useState } from "react";
import { phone } from "../../../device/phone";
import { type LocationAccess, locationAccess } from "./locate";

const { appState, permissions } = phone;

/** Null where the phone gives no answer. */
export function locationPermission(): Promise<LocationAccess | null> {
  return permissions.read("location").then(locationAccess, () => null);
}

export function askLocationPermission(): Promise<LocationAccess | null> {
  return permissions.request("location").then(locationAccess, () => null);
}

/** Whether steps can be recorded with their position; null until that is known. */
export function useLocationAccess() {
  const [access, setAccess] = useState<LocationAccess | null>(null);
  const shown = useRef(false);

  const show = useCallback(async (answer: Promise<LocationAccess | null>) => {
    const found = await answer;
    if (shown.current) setAccess(found);
  }, []);

  useEffect(() => {
    shown.current = true;
    void show(locationPermission());
    // The driver may have been to the phone's settings.
    const stopListening = appState.onChange((active) => {
      if (active) void show(locationPermission());
    });
    return () => {
      shown.current = false;
      stopListening();
    };
  }, [show]);

  const allow = useCallback(
    // Whoever was just asked and may be asked again has said no.
    () => show(askLocationPermission().then((answer) => (answer === "ask" ? "blocked" : answer))),
    [show],
  );
  return { access, allow };
}
