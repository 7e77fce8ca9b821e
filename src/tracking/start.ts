import { type Services } from "../services/create";
import { type TrackingDeps } from "./base/contracts";
import { type TrackingOperations } from "./base/operations";
import { createTracking } from "./runtime/create";

/** Position sharing over one set of services; belongs to the loading of the app. */
export function startTracking(services: Services): TrackingOperations {
  return createTracking(trackingDeps(services));
}

export function trackingDeps(services: Services): TrackingDeps {
  // Only what is recorded waits for the stored time of the server, and no page.
  const { getDb, recordTime } = services.records;
  return { ...services.phone, ...services, getDb, recordTime, apiLevel: services.phone.about.apiLevel };
}
