import { type LocationFix, type LocationPort } from "./location";
import { simulated } from "./simulated/browser";

/**
 * The browser's own position while the page is open. A browser tells none in the background, so updates come from a
 * simulated truck.
 */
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
