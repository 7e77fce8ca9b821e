import { type Permission, type PermissionName, type PermissionsPort } from "../permissions";

export type Consent = "granted" | "notAsked" | "refused" | "refusedForGood";
/** "approximate": the driver lets the app know the area only. */
export type LocationConsent = Consent | "approximate";

export interface SimulatedPermissions {
  location: LocationConsent;
  backgroundLocation: Consent;
  /** "refusedForGood" also when only the notice of tracking itself is off. */
  notifications: Consent;
  /** What the driver says when the system asks. */
  answer: LocationConsent;
  /** What the system has asked, in order. */
  readonly asked: PermissionName[];
  port: PermissionsPort;
}

const SETTING = {
  location: "location",
  fineLocation: "location",
  backgroundLocation: "backgroundLocation",
  notifications: "notifications",
  postNotifications: "notifications",
} as const satisfies Record<PermissionName, keyof SimulatedPermissions>;

export function createSimulatedPermissions(): SimulatedPermissions {
  const read = (name: PermissionName): Permission => {
    const consent = simulated[SETTING[name]];
    const granted = consent === "granted" || (consent === "approximate" && name === "location");
    const canAskAgain = consent !== "refusedForGood";
    if (name !== "location") return { granted, canAskAgain };
    return { granted, canAskAgain, accuracy: granted ? (consent === "granted" ? "fine" : "coarse") : null };
  };

  const simulated: SimulatedPermissions = {
    location: "granted",
    backgroundLocation: "granted",
    notifications: "granted",
    answer: "granted",
    asked: [],
    port: {
      read: async (name) => read(name),
      request: async (name) => {
        const setting = SETTING[name];
        if (simulated[setting] === "granted" || simulated[setting] === "refusedForGood") return read(name);
        simulated.asked.push(name);
        if (setting === "location") simulated.location = simulated.answer;
        else simulated[setting] = simulated.answer === "approximate" ? "granted" : simulated.answer;
        return read(name);
      },
    },
  };
  return simulated;
}
