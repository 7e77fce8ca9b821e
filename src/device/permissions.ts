import * as Location from "expo-location";
import { PermissionsAndroid, type Permission as AndroidPermission } from "react-native";

export interface Permission {
  granted: boolean;
  /** False when the driver refused for good: only the system's settings help then. */
  canAskAgain: boolean;
  /** How precise a location the driver allows; only for "location", and null where the phone doesn't tell. */
  accuracy?: "fine" | "coarse" | null;
}

/** "fineLocation" and "postNotifications" are Android's own checks, the others those of the services. */
export type PermissionName =
  "location" | "fineLocation" | "backgroundLocation" | "notifications" | "postNotifications";

export interface PermissionsPort {
  read(name: PermissionName): Promise<Permission>;
  request(name: PermissionName): Promise<Permission>;
}

/** The notification channel of tracking, as `modules/tracking` names it. */
const TRACKING_CHANNEL = "tracking";

type Question = Record<"read" | "request", () => Promise<Permission>>;

const questions: Record<PermissionName, Question> = {
  location: {
    read: async () => withAccuracy(await Location.getForegroundPermissionsAsync()),
    request: async () => withAccuracy(await Location.requestForegroundPermissionsAsync()),
  },
  backgroundLocation: {
    read: () => Location.getBackgroundPermissionsAsync(),
    request: () => Location.requestBackgroundPermissionsAsync(),
  },
  notifications: {
    read: async () => unlessSilenced(await (await import("expo-notifications")).getPermissionsAsync()),
    request: async () => unlessSilenced(await (await import("expo-notifications")).requestPermissionsAsync()),
  },
  fineLocation: systemQuestion(PermissionsAndroid.PERMISSIONS.ACCESS_FINE_LOCATION),
  postNotifications: systemQuestion(PermissionsAndroid.PERMISSIONS.POST_NOTIFICATIONS),
};

export const permissions: PermissionsPort = {
  read: (name) => questions[name].read(),
  request: (name) => questions[name].request(),
};

function withAccuracy({ granted, canAskAgain, android }: Location.LocationPermissionResponse): Permission {
  const accuracy = android?.accuracy;
  return { granted, canAskAgain, accuracy: accuracy === "fine" || accuracy === "coarse" ? accuracy : null };
}

/**
 * Notifications count as refused for good when the driver has switched off only the notice of tracking: without it he
 * can't be tracked, and no question of the system brings it back.
 */
async function unlessSilenced(permission: Permission): Promise<Permission> {
  const { AndroidImportance, getNotificationChannelAsync } = await import("expo-notifications");
  const channel = await getNotificationChannelAsync(TRACKING_CHANNEL);
  const isSilenced = permission.granted && channel?.importance === AndroidImportance.NONE;
  return isSilenced ? { granted: false, canAskAgain: false } : permission;
}

function systemQuestion(permission: AndroidPermission): Question {
  return {
    // Always true here, since Android tells only after a request that the app may not ask again.
    read: async () => ({ granted: await PermissionsAndroid.check(permission), canAskAgain: true }),
    request: async () => {
      const answer = await PermissionsAndroid.request(permission);
      const { GRANTED, NEVER_ASK_AGAIN } = PermissionsAndroid.RESULTS;
      return { granted: answer === GRANTED, canAskAgain: answer !== NEVER_ASK_AGAIN };
    },
  };
}
