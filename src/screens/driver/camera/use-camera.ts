import { useCallback, useEffect, useEffectEvent } from "react";
import { type DriverRuntime } from "../../../driver/runtime";
import { type Capture, type Recipient } from "../../../driver/take-photo";
import { useBusy } from "../../../ui/busy";
import { useCore } from "../../../ui/core";

/** What the driver is told when no photo was stored; nothing if he closed the camera himself. */
export const CAPTURE_PROBLEMS = {
  denied: "driver.camera.denied",
  failed: "driver.camera.failed",
  full: ["driver.camera.failed", "driver.saveFailed"],
  cancelled: null,
} as const;

/** Takes the photos that prove a step, one at a time. */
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

/**
 * The camera of a form. Android may end the app while the camera is open, so the form also gets the photo that was
 * taken then.
 */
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
  // The camera is busy until that photo has been looked for, since a new photo would take its place.
  useEffect(() => void run(() => keepLeftPhoto()), [run]);
  return { busy, shoot: async () => tell(await shoot(recipient)) };
}
