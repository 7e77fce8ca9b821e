import { type LocationFix, type LocationPort } from "./location";
import { simulated } from "./simulated/browser";

/** A browser tells where it is, but only while it is looked at: in the background a simulated truck drives. */
export const location: LocationPort = {
  ...simulated.location,
  current: () => locate({ enableHighAccuracy: true, maximumAge: 0 }),
  lastKnown: (maxAgeMs) => locate({ maximumAge: maxAgeMs, timeout: 0 }).catch(() => null),
};

async function locate(options: PositionOptions): Promise<LocationFix> {
  const { timestamp, coords } = await new Promise<GeolocationPosition>((resolve, reject) =>
    navigator.geolocation.getCurrentPosition(resolve, reject, options),
  );
  const { latitude, longitude, accuracy, altitude, speed, heading } = coords;
  return { timestamp, coords: { latitude, longitude, accuracy, altitude, speed, heading } };
}
