import { type FindNativeTracking } from "./native-tracking";
import { simulated } from "./simulated/browser";

export const nativeTracking: FindNativeTracking = simulated.nativeTracking;
