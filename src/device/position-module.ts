import { requireOptionalNativeModule } from "expo";
import { type LocationFix, type LocationPort, type LocationUpdateOptions } from "./location";

/** This app's own service for positions, `modules/tracking`. */
interface PositionModule extends Required<
  Pick<LocationPort, "getTarvoDutyRequestStateAsync" | "getTarvoDutyTraceAsync" | "clearTarvoDutyTraceAsync">
> {
  startUpdates(task: string, options: LocationUpdateOptions): Promise<void>;
  stopUpdates(task: string): Promise<void>;
  isUpdating(task: string): Promise<boolean>;
  /** One position without Google's services. Fails at once where location is off or not allowed. */
  current(): Promise<LocationFix>;
  /** Resolves after this time by Android's own timer, which rings whenever the processor is awake. */
  sleep?(ms: number): Promise<void>;
}

/** The module; null on a build without it. */
export const positionModule = requireOptionalNativeModule<PositionModule>("TarvoLocation");
