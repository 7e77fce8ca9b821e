import { useCallback, useEffect, useRef, useState } from "react";
import { type Permission, type PermissionsPort } from "../../../device/permissions";
import { useCore } from "../../../ui/core";

/** "blocked" means that only the phone's settings can still allow the access. */
type LocationAccess = "granted" | "ask" | "blocked";

function locationAccess({ granted, canAskAgain }: Permission): LocationAccess {
  if (granted) return "granted";
  return canAskAgain ? "ask" : "blocked";
}

/** Reads the permission or asks the driver for it; null if the phone gives no answer. */
function locationPermission(
  permissions: PermissionsPort,
  ask: "read" | "request",
): Promise<LocationAccess | null> {
  return permissions[ask]("location").then(locationAccess, () => null);
}

/** Whether steps can be recorded with their position; null until that is known. */
export function useLocationAccess() {
  const { appState, permissions } = useCore().phone;
  const [access, setAccess] = useState<LocationAccess | null>(null);
  const shown = useRef(false);

  const show = useCallback(async (answer: Promise<LocationAccess | null>) => {
    const found = await answer;
    if (shown.current) setAccess(found);
  }, []);

  useEffect(() => {
    shown.current = true;
    void show(locationPermission(permissions, "read"));
    // Read again when the app returns, since the driver may have been to the phone's settings.
    const stopListening = appState.onChange((active) => {
      if (active) void show(locationPermission(permissions, "read"));
    });
    return () => {
      shown.current = false;
      stopListening();
    };
  }, [appState, permissions, show]);

  const allow = useCallback(
    // If the phone would let the app ask once more right after the question, the driver has refused. He isn't asked
    // again but shown the way to the phone's settings.
    () =>
      show(
        locationPermission(permissions, "request").then((answer) => (answer === "ask" ? "blocked" : answer)),
      ),
    [permissions, show],
  );
  return { access, allow };
}
