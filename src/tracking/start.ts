import { type Services } from "../services/create";
import { type TrackingOperations } from "./base/operations";
import { createTracking } from "./runtime/create";

/** Position sharing over one set of services; belongs to the loading of the app. */
export function startTracking(services: Services): TrackingOperations {
  const { phone } = services;
  return createTracking({ ...phone, ...services, apiLevel: phone.about.apiLevel });
}
