import { STANDARD_GRAVITY_MPS2 } from "@tarvo/domain/delivery/safety";
import {
  type AccelerometerReading,
  type DeviceMotionReading,
  type GyroscopeReading,
  type LoadMotionSensors,
  type MotionSensor,
} from "../motion-sensors";
import { type Truck } from "./truck";
import { type WorldClock } from "./virtual-clock";

type Readings = {
  accelerometer: AccelerometerReading;
  gyroscope: GyroscopeReading;
  deviceMotion: DeviceMotionReading;
};
type SensorName = keyof Readings;

export interface SimulatedMotion {
  /** Sensors that this phone lacks. */
  readonly missing: Set<SensorName>;
  permission: boolean;
  /** A blow that the phone feels from now on for a tenth of a second. */
  impact(peakG?: number): void;
  isHeard(): boolean;
  connect(): LoadMotionSensors;
  disconnect(): void;
}

const IMPACT_MS = 100;
/**
 * Readings are handed over together, since a whole shift would otherwise take a million timers. Their own times stay
 * exact.
 */
const TOGETHER_MS = 1000;
const NONE = { x: 0, y: 0, z: 0 };

export function createSimulatedMotion(phone: {
  clock: WorldClock;
  truck: Truck;
  /** The sensors are silent while the processor sleeps. */
  isAsleep: () => boolean;
}): SimulatedMotion {
  const { clock, truck } = phone;
  const missing = new Set<SensorName>();
  let listeners: { [Name in SensorName]: Set<(reading: Readings[Name]) => void> } = noListeners();
  let intervalMs = 100;
  let blow: { from: number; peakG: number } | null = null;
  let felt = 0;
  let cancel: (() => void) | null = null;

  const feel = (at: number) => {
    const timestamp = at / 1000;
    const hit = blow && at >= blow.from && at < blow.from + IMPACT_MS ? blow.peakG - 1 : 0;
    const { accelerationMps2 } = truck.state(at);
    const acceleration = { x: 0, y: accelerationMps2, z: hit * STANDARD_GRAVITY_MPS2, timestamp };
    const rotationRate = { alpha: 0, beta: 0, gamma: 0, timestamp };
    // The accelerometer comes last, since its frame is paired with what the other sensors have told just before.
    for (const listener of listeners.deviceMotion) listener({ acceleration, rotationRate });
    for (const listener of listeners.gyroscope) listener({ ...NONE, timestamp });
    const force = { x: 0, y: accelerationMps2 / STANDARD_GRAVITY_MPS2, z: 1 + hit, timestamp };
    for (const listener of listeners.accelerometer) listener(force);
  };

  const isHeard = () => Object.values(listeners).some(({ size }) => size > 0);
  const catchUp = () => {
    if (phone.isAsleep()) felt = clock.elapsed();
    for (; felt + intervalMs <= clock.elapsed() && isHeard(); felt += intervalMs) feel(felt + intervalMs);
  };
  const listenOn = (afterMs: number) => {
    cancel?.();
    cancel = clock.after(afterMs, () => {
      catchUp();
      if (isHeard()) listenOn(TOGETHER_MS);
    });
  };

  const sensor = <Name extends SensorName>(name: Name): MotionSensor<Readings[Name]> => ({
    isAvailable: async () => !missing.has(name),
    hasPermission: async () => simulated.permission,
    requestPermission: async () => simulated.permission,
    setUpdateInterval: (ms) => void (intervalMs = ms),
    listen: (listener) => {
      catchUp();
      felt = clock.elapsed();
      listeners[name].add(listener);
      // The first frame comes alone and in time: listeners set their clock by it.
      listenOn(intervalMs);
      return () => void listeners[name].delete(listener);
    },
  });

  const simulated: SimulatedMotion = {
    missing,
    permission: true,
    impact: (peakG = 6) => void (blow = { from: clock.elapsed(), peakG }),
    isHeard,
    connect: () => async () => ({
      accelerometer: sensor("accelerometer"),
      gyroscope: sensor("gyroscope"),
      deviceMotion: sensor("deviceMotion"),
    }),
    disconnect: () => {
      listeners = noListeners();
      cancel?.();
    },
  };
  return simulated;
}

function noListeners() {
  return {
    accelerometer: new Set<(reading: AccelerometerReading) => void>(),
    gyroscope: new Set<(reading: GyroscopeReading) => void>(),
    deviceMotion: new Set<(reading: DeviceMotionReading) => void>(),
  };
}
