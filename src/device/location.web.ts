import { type LocationFix, type LocationPort } from "./location";
import { simulated } from "./simulated/browser";

/** A browser tells where it is, but only while it is looked at: in the background a simulated truck drives. */
export const location: LocationPort = {
  ...simulated.location,
  current: locate,
};

async function locate(): Promise<LocationFix> {
  const { timestamp, coords } = await new Promise<GeolocationPosition>((resolve, reject) =>
    navigator.geolocation.getCurrentPosition(resolve, reject, { enableHighAccuracy: true, maximumAge: 0 }),
  );
  const { latitude, longitude, accuracy, altitude, speed, heading } = coords;
  return { timestamp, coords: { latitude, longitude, accuracy, altitude, speed, heading } };
}
