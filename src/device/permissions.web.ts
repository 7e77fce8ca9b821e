import { type Permission, type PermissionsPort } from "./permissions";
import { simulated } from "./simulated/browser";

/** The location permission is the browser's own; it has nothing like the others. */
export const permissions: PermissionsPort = {
  read: (name) =>
    name === "location" || name === "fineLocation" ? readGeolocation() : simulated.permissions.read(name),
  request: async (name) => {
    if (name !== "location" && name !== "fineLocation") return simulated.permissions.request(name);
    // A browser asks when it is asked for the position.
    await new Promise<void>((resolve) =>
      navigator.geolocation.getCurrentPosition(
        () => resolve(),
        () => resolve(),
      ),
    );
    return readGeolocation();
  },
};

async function readGeolocation(): Promise<Permission> {
  const { state } = await navigator.permissions.query({ name: "geolocation" });
  const granted = state === "granted";
  return { granted, canAskAgain: state !== "denied", accuracy: granted ? "fine" : null };
}
