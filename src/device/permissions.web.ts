import { type Permission, type PermissionName, type PermissionsPort } from "./permissions";
import { simulated } from "./simulated/browser";

/** The browser has a say about the location only, and only as long as the simulated phone allows it. */
export const permissions: PermissionsPort = {
  read: async (name) => withBrowser(name, await simulated.permissions.read(name)),
  request: async (name) => {
    const answer = await simulated.permissions.request(name);
    // A browser asks the user only when a position is requested, so one is requested here.
    if (isLocation(name) && answer.granted) {
      await new Promise<void>((resolve) =>
        navigator.geolocation.getCurrentPosition(
          () => resolve(),
          () => resolve(),
        ),
      );
    }
    return withBrowser(name, answer);
  },
};

const isLocation = (name: PermissionName) => name === "location" || name === "fineLocation";

async function withBrowser(name: PermissionName, answer: Permission): Promise<Permission> {
  if (!isLocation(name) || !answer.granted) return answer;
  const { state } = await navigator.permissions.query({ name: "geolocation" });
  return state === "granted" ? answer : { granted: false, canAskAgain: state !== "denied", accuracy: null };
}
