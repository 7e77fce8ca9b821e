import { useCallback } from "react";
import { type DriverRuntime } from "../../driver/runtime";
import { useBusy } from "../../ui/busy";
import { type Capture } from "./logic/take-photo";
import { takePhoto } from "./photos";

/** Takes proof photos, one at a time. */
export function useCamera({ newId }: Pick<DriverRuntime, "newId">) {
  const { busy, run } = useBusy();
  const shoot = useCallback(
    async (): Promise<Capture> => (await run(() => takePhoto(newId))) ?? { kind: "cancelled" },
    [run, newId],
  );
  return { busy, shoot };
}
