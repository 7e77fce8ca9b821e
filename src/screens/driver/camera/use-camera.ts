import { useCallback, useEffect, useEffectEvent } from "react";
import { type DriverRuntime } from "../../../driver/runtime";
import { type Capture, type Recipient } from "../../../driver/take-photo";
import { useBusy } from "../../../ui/busy";
import { useCore } from "../../../ui/core";

/** What the driver is told when there is no photo; nothing when he wanted none. */
export const CAPTURE_PROBLEMS = {
  denied: "driver.camera.denied",
  failed: "driver.camera.failed",
  full: ["driver.camera.failed", "driver.saveFailed"],
  cancelled: null,
} as const;

/** Takes proof photos, one at a time. */
export function useCamera({ newId }: Pick<DriverRuntime, "newId">) {
  const { photographer } = useCore().driver;
  const { busy, run } = useBusy();
  const shoot = useCallback(
    async (recipient: Recipient): Promise<Capture> =>
      (await run(() => photographer.takePhoto(newId, recipient))) ?? { kind: "cancelled" },
    [photographer, run, newId],
  );
  return { busy, run, shoot };
}

/** The camera of a form that keeps its photos until it is saved: Android may end the app to make room for the camera. */
export function useFormCamera(
  runtime: Pick<DriverRuntime, "newId">,
  recipient: Recipient,
  onProblem: (kind: keyof typeof CAPTURE_PROBLEMS) => void,
) {
  const { photographer } = useCore().driver;
  const { busy, run, shoot } = useCamera(runtime);
  const tell = ({ kind }: Capture) => {
    if (kind !== "shot") onProblem(kind);
  };
  const keepLeftPhoto = useEffectEvent(async () => {
    const left = await photographer.leftPicture(recipient.form);
    if (left) tell(await photographer.keep(left, recipient));
  });
  // Busy from the start: the next photo would take the place of the one that was left.
  useEffect(() => void run(() => keepLeftPhoto()), [run]);
  return { busy, shoot: async () => tell(await shoot(recipient)) };
}
