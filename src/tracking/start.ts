import { type Services } from "../services/create";
import { type TrackingDeps } from "./base/contracts";
import { type TrackingOperations } from "./base/operations";
import { createTracking } from "./runtime/create";

/** Position sharing over one set of services; belongs to the loading of the app. */
export function startTracking(services: Services): TrackingOperations {
  return createTracking(trackingDeps(services));
}

export function trackingDeps(services: Services): TrackingDeps {
  const { phone } = services;
  return { ...phone, ...services, apiLevel: phone.about.apiLevel };
}
