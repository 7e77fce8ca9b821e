import { DRIVING_SAFETY, STANDARD_GRAVITY_MPS2 } from "@tarvo/domain/delivery/safety";
import { ignore } from "../../../async/ignore";
import { type MotionSensor } from "../../../device/motion-sensors";
import { type SharedDeps } from "../../base/contracts";
import { deadline, type DutyRecord } from "../../base/duty-record";
import { createFrameTimes } from "../../base/frame-times";
import { type TrackingGrant } from "../../base/grant";
import { DUTY_SAMPLING } from "../../base/sampling";
import { type Drive } from "../safety/drive";
import { type Movement } from "./movement";

interface Registration {
  key: string;
  isLive: () => boolean;
  stopListening: (() => void)[];
}

/** A value and when the sensors saw it, in seconds on their own clock. */
interface Seen {
  timestamp: number;
  value: number;
}

export type Sensors = ReturnType<typeof createSensors>;

/** Listens to the phone's sensors while a duty is tracked, to no more of them than its state needs. */
export function createSensors(
  { clock, motionSensors }: Pick<SharedDeps, "clock" | "motionSensors">,
  movement: Movement,
  drive: Pick<Drive, "motion">,
) {
  let current: Registration | null = null;

  async function listenFor(
    duty: Pick<DutyRecord, "id" | "trip" | "started" | "finished">,
    grant: Pick<TrackingGrant, "expiresAt">,
    isParked: boolean,
  ): Promise<void> {
    const isOnTrip = duty.trip !== null;
    const until = Math.min(deadline(duty), grant.expiresAt);
    const key = JSON.stringify([duty.id, isParked, isOnTrip, until]);
    if (current?.key === key) return;
    removeListeners();
    const isLive = () => current === registration && clock.now() < until;
    const registration: Registration = { key, isLive, stopListening: [] };
    current = registration;
    if (isOnTrip || !isParked) await listenToMotion(registration, isParked, isOnTrip);
  }

  async function listenToMotion(
    registration: Registration,
    isParked: boolean,
    isOnTrip: boolean,
  ): Promise<void> {
    const { accelerometer, gyroscope, deviceMotion } = await motionSensors();
    const intervalMs = isOnTrip ? DUTY_SAMPLING.tripMotionIntervalMs : DUTY_SAMPLING.dutyMotionIntervalMs;
    const { isLive, stopListening } = registration;

    async function listen<Reading>(
      sensor: MotionSensor<Reading> | undefined,
      hear: (reading: Reading) => void,
    ): Promise<boolean> {
      // `isLive` is asked once more, since the shift may end before the answer of `isUsable` arrives.
      if (!sensor || !(await isUsable(sensor, isLive)) || !isLive()) return false;
      sensor.setUpdateInterval(intervalMs);
      stopListening.push(sensor.listen((reading) => isLive() && hear(reading)));
      return true;
    }

    const isDriving = isOnTrip && !isParked;
    let userAcceleration: Seen | null = null;
    let rotation: Seen | null = null;
    const isFused =
      isDriving &&
      (await listen(deviceMotion, ({ acceleration, rotationRate: rate }) => {
        if (acceleration) {
          const { x, y, z, timestamp } = acceleration;
          userAcceleration = { timestamp, value: Math.hypot(x, y, z) / STANDARD_GRAVITY_MPS2 };
        }
        if (rate)
          rotation = { timestamp: rate.timestamp, value: Math.hypot(rate.alpha, rate.beta, rate.gamma) };
      }));
    if (!accelerometer || !(await isUsable(accelerometer, isLive))) return;
    if (isDriving && !isFused) {
      await listen(gyroscope, ({ x, y, z, timestamp }) => {
        rotation = { timestamp, value: (Math.hypot(x, y, z) * 180) / Math.PI };
      });
    }

    const onPhoneClock = createFrameTimes(clock.now);
    await listen(accelerometer, ({ x, y, z, timestamp }) => {
      const totalG = Math.hypot(x, y, z);
      if (!Number.isFinite(timestamp) || !Number.isFinite(totalG)) return;
      const at = onPhoneClock(timestamp);
      if (!isParked) {
        movement.sinceLastPosition.motion({
          timestamp: at,
          totalG,
          rotationDps: valueAt(rotation, timestamp),
        });
      }
      if (isOnTrip) drive.motion(at, totalG, valueAt(userAcceleration, timestamp));
    });
  }

  function removeListeners(): void {
    for (const stop of current?.stopListening ?? []) stop();
    current = null;
  }

  function pause(): void {
    removeListeners();
    movement.sinceLastPosition.reset();
  }

  return {
    listenFor,
    /** Stops listening until the next position comes. */
    pause,
    /** Stops listening and forgets how the truck moves. */
    stop: () => {
      movement.forget();
      pause();
    },
  };
}

async function isUsable(
  sensor: Pick<MotionSensor<never>, "isAvailable" | "hasPermission">,
  isLive: () => boolean,
): Promise<boolean> {
  try {
    return isLive() && (await sensor.isAvailable()) && (await sensor.hasPermission()) && isLive();
  } catch (error) {
    ignore(error);
    return false;
  }
}

/** The value that goes with a frame of the accelerometer; null unless it was seen just before. */
function valueAt(seen: Seen | null, timestamp: number): number | null {
  const ageMs = seen ? (timestamp - seen.timestamp) * 1000 : -1;
  return seen && ageMs >= 0 && ageMs <= DRIVING_SAFETY.motionIntervalMs ? seen.value : null;
}
