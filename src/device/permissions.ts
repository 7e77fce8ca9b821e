export interface Permission {
  granted: boolean;
  /** False when the driver refused for good: only the system's settings help then. */
  canAskAgain: boolean;
  /** Of the location permission; null where the phone doesn't tell. */
  accuracy?: "fine" | "coarse" | null;
}

/** "fineLocation" and "postNotifications" are Android's own checks, the others those of the services. */
export type PermissionName =
  "location" | "fineLocation" | "backgroundLocation" | "notifications" | "postNotifications";

export interface PermissionsPort {
  read(name: PermissionName): Promise<Permission>;
  request(name: PermissionName): Promise<Permission>;
}
