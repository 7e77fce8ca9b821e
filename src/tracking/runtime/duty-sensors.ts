/*
 * Turns raw sensor readings into motion for the duty's interval summary and, on a trip, for the
 * safety detector. Accelerometer frames set the pace: rotation and push are merely remembered when
 * they arrive and are joined to the next frame if recent enough. Starting takes several awaits, so
 * each start has its own registration, and whatever still runs for a replaced one must find itself
 * no longer live.
 */
import { DRIVING_SAFETY } from "@tarvo/domain/delivery/safety";
import { type MotionSensor } from "../../device/motion-sensors";
import { createFrameTimes } from "../base/frame-times";
import { DUTY_SAMPLING } from "../base/sampling";
import { type Runtime } from "./runtime";

const GRAVITY_MPS2 = 9.80665;
const UNKNOWN_BATTERY = { batteryPct: null, charging: null };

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

export interface DutySensorOps {
  dutySensors(dutyId: string, parked: boolean, onTrip: boolean, until: number): Promise<void>;
  stopDutySensors(): void;
  dutyBattery(): { batteryPct: number | null; charging: boolean | null };
}

/** Listens to the phone's sensors while a duty is tracked, to no more of them than its state needs. */
export function dutySensorOps(rt: Runtime): DutySensorOps {
  const { deps, intervalMotion } = rt;
  const { clock } = deps;
  let current: Registration | null = null;

  async function dutySensors(dutyId: string, parked: boolean, onTrip: boolean, until: number): Promise<void> {
    const key = JSON.stringify([dutyId, parked, onTrip, until]);
    // The same state asked for again leaves the running listeners alone, also while their start is
    // still under way.
    if (current?.key === key) return;
    removeListeners();
    const isLive = () => current === registration && clock.now() < until;
    const registration: Registration = { key, isLive, stopListening: [] };
    // Set before the first await, so that a stop or a change of state in the meantime makes this
    // start stale.
    current = registration;
    // A parked truck between trips needs no sensor at all.
    if (onTrip || !parked) await listenToMotion(registration, parked, onTrip);
  }

  async function listenToMotion(registration: Registration, parked: boolean, onTrip: boolean): Promise<void> {
    const { accelerometer, gyroscope, deviceMotion } = await deps.motionSensors();
    const intervalMs = onTrip ? DUTY_SAMPLING.tripMotionIntervalMs : DUTY_SAMPLING.dutyMotionIntervalMs;
    const { isLive, stopListening } = registration;

    async function listen<Reading>(
      sensor: MotionSensor<Reading> | undefined,
      hear: (reading: Reading) => void,
    ): Promise<boolean> {
      // Asked once more: the shift may have ended while the answer was on its way here.
      if (!sensor || !(await isUsable(sensor, isLive)) || !isLive()) return false;
      sensor.setUpdateInterval(intervalMs);
      // No await lies between the last check and this push, so a stop can't miss the listener.
      // Each reading is checked too, since `until` may pass without anybody calling stop.
      stopListening.push(sensor.listen((reading) => isLive() && hear(reading)));
      return true;
    }

    const isDriving = onTrip && !parked;
    let push: Seen | null = null;
    let rotation: Seen | null = null;
    // Device motion gives push and rotation together; the gyroscope is the fallback for rotation
    // alone, and push then stays null.
    const isFused =
      isDriving &&
      (await listen(deviceMotion, ({ acceleration, rotationRate: rate }) => {
        if (acceleration) {
          const { x, y, z, timestamp } = acceleration;
          push = { timestamp, value: Math.hypot(x, y, z) / GRAVITY_MPS2 };
        }
        if (rate)
          rotation = { timestamp: rate.timestamp, value: Math.hypot(rate.alpha, rate.beta, rate.gamma) };
      }));
    // Comes before the gyroscope, whose values would reach nobody without accelerometer frames.
    if (!accelerometer || !(await isUsable(accelerometer, isLive))) return;
    if (isDriving && !isFused) {
      await listen(gyroscope, ({ x, y, z, timestamp }) => {
        // From radians to degrees per second: 2 rad/s become about 114.6.
        rotation = { timestamp, value: (Math.hypot(x, y, z) * 180) / Math.PI };
      });
    }

    const onPhoneClock = createFrameTimes(clock.now);
    await listen(accelerometer, ({ x, y, z, timestamp }) => {
      const totalG = Math.hypot(x, y, z);
      if (!Number.isFinite(timestamp) || !Number.isFinite(totalG)) return;
      // The result goes out with the phone's time, while `valueAt` needs the raw timestamp, as
      // remembered values carry the sensors' own.
      const at = onPhoneClock(timestamp);
      if (!parked) {
        intervalMotion.motion({ timestamp: at, totalG, rotationDps: valueAt(rotation, timestamp) });
      }
      if (onTrip) rt.safety.drive.motion(at, totalG, valueAt(push, timestamp));
    });
  }

  function removeListeners(): void {
    for (const stop of current?.stopListening ?? []) stop();
    current = null;
  }

  return {
    dutySensors,
    stopDutySensors: () => {
      removeListeners();
      // A mere change of state doesn't reset this, so motion gathered before the truck parks isn't
      // lost.
      intervalMotion.reset();
    },
    dutyBattery: () => {
      try {
        return deps.native.batteryState() ?? UNKNOWN_BATTERY;
      } catch {
        return UNKNOWN_BATTERY;
      }
    },
  };
}

async function isUsable(
  sensor: Pick<MotionSensor<never>, "isAvailable" | "hasPermission">,
  isLive: () => boolean,
): Promise<boolean> {
  try {
    // Asked before and after, since the registration may be replaced while the phone answers; a
    // failing question counts as a no.
    return isLive() && (await sensor.isAvailable()) && (await sensor.hasPermission()) && isLive();
  } catch {
    return false;
  }
}

/** What was seen just before a frame of the accelerometer belongs to it. */
function valueAt(seen: Seen | null, timestamp: number): number | null {
  // Seconds become milliseconds: a value from 12.48 is 20 ms old at a frame of 12.50. One from
  // 12.51 gives -10 and, like a missing one, yields null.
  const ageMs = seen ? (timestamp - seen.timestamp) * 1000 : -1;
  return seen && ageMs >= 0 && ageMs <= DRIVING_SAFETY.motionIntervalMs ? seen.value : null;
}
