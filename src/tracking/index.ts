import { services } from "../services";
import { startTracking } from "./start";

/** The app's one position sharing. The entry file loads this before any screen: positions need their task. */
export const tracking = startTracking(services);
