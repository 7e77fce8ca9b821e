import { services } from "../services";
import { startTracking } from "./start";

/**
 * The app's one position sharing. The entry file loads this before everything else: Android may start the app in
 * the background for nothing but a few positions, and then their task must be defined before any screen is.
 */
export const tracking = startTracking(services);
