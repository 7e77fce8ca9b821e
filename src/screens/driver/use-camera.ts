import { useCallback } from "react";
import { type DriverRuntime } from "../../driver/runtime";
import { useBusy } from "../../ui/busy";
import { type Capture } from "./logic/take-photo";
import { takePhoto } from "./photos";

/** What the driver is told when there is no photo; nothing when he wanted none. */
export const CAPTURE_PROBLEMS = {
  denied: "driver.camera.denied",
  failed: "driver.camera.failed",
  cancelled: null,
} as const;

/** Takes proof photos, one at a time. */
export function useCamera({ newId }: Pick<DriverRuntime, "newId">) {
  const { busy, run } = useBusy();
  const shoot = useCallback(
    async (): Promise<Capture> => (await run(() => takePhoto(newId))) ?? { kind: "cancelled" },
    [run, newId],
  );
  return { busy, shoot };
}
