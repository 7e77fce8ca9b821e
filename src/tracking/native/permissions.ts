import { ignore } from "../../async/ignore";
import { type AppStatePort } from "../../device/app-state";
import { type LocationPort } from "../../device/location";
import { type Permission, type PermissionName, type PermissionsPort } from "../../device/permissions";
import { type PermissionIssue, type PermissionNeeds, type TrackingNative } from "../base/native-contract";

const OLDEST_API_LEVEL = 24;
/**
 * The first versions of Android with a notification that confirms that a service runs, with a separate permission for
 * location "all the time", and with a permission for notifications.
 */
const SERVICE_NOTICE_API_LEVEL = 26;
const BACKGROUND_API_LEVEL = 29;
const POST_NOTIFICATIONS_API_LEVEL = 33;

export interface TrackingPermissionsDeps {
  apiLevel: number | null;
  appState: Pick<AppStatePort, "isActive">;
  location: Pick<LocationPort, "servicesEnabled">;
  permissions: PermissionsPort;
}

export function createTrackingPermissions(
  deps: TrackingPermissionsDeps,
): Pick<TrackingNative, "trackingPermissions" | "trackingPermissionIssue"> {
  const { appState, location, permissions } = deps;
  const apiLevel = deps.apiLevel ?? 0;

  /**
   * Reads a permission. If it isn't enough and `mayPrompt` is set, the driver is asked, but only while the app is in
   * front.
   */
  async function obtain(
    name: PermissionName,
    mayPrompt: boolean,
    isEnough = async ({ granted }: Permission) => granted,
  ): Promise<{ enough: boolean; granted: boolean }> {
    let answer = await permissions.read(name);
    let enough = await isEnough(answer);
    if (!enough && mayPrompt && appState.isActive()) {
      answer = await permissions.request(name);
      enough = await isEnough(answer);
    }
    return { enough, granted: answer.granted };
  }

  async function isFine({ granted, accuracy }: Permission): Promise<boolean> {
    if (!granted) return false;
    return accuracy ? accuracy === "fine" : (await permissions.read("fineLocation")).granted;
  }

  async function findIssue({
    mayPrompt,
    background,
    fine,
  }: PermissionNeeds): Promise<PermissionIssue | null> {
    if (!Number.isInteger(apiLevel) || apiLevel < OLDEST_API_LEVEL) return "unknown";
    const place = await obtain("location", mayPrompt, fine ? isFine : undefined);
    if (!place.enough) return place.granted ? "approximate_location" : "permission_lost";
    // Needed only if `background` is set: a service that was started in front records out of sight without this
    // permission.
    if (background && apiLevel >= BACKGROUND_API_LEVEL) {
      if (!(await obtain("backgroundLocation", mayPrompt)).enough) return "permission_lost";
    }
    if (apiLevel >= POST_NOTIFICATIONS_API_LEVEL) {
      if (!(await obtain("postNotifications", mayPrompt)).enough) return "notification_denied";
    }
    return (await permissions.read("notifications")).granted ? null : "notification_denied";
  }

  return {
    trackingPermissions: async (needs) => {
      try {
        return (await findIssue(needs)) === null;
      } catch (error) {
        ignore(error);
        return false;
      }
    },
    trackingPermissionIssue: async () => {
      try {
        if (apiLevel < SERVICE_NOTICE_API_LEVEL) return "foreground_notice_missing";
        if (!(await location.servicesEnabled())) return "location_disabled";
        return await findIssue({ mayPrompt: false, background: true, fine: true });
      } catch (error) {
        ignore(error);
        return "unknown";
      }
    },
  };
}
