import { type DeviceSensor } from "expo-sensors";

interface Vector {
  x: number;
  y: number;
  z: number;
}

/** Seconds on the sensors' own clock. */
interface Timed {
  timestamp: number;
}

/** In g, gravity included. */
export type AccelerometerReading = Vector & Timed;
/** In radians per second. */
export type GyroscopeReading = Vector & Timed;
export interface DeviceMotionReading {
  /** In m/s², without gravity. */
  acceleration: (Vector & Timed) | null;
  /** In degrees per second. */
  rotationRate: ({ alpha: number; beta: number; gamma: number } & Timed) | null;
}

export interface MotionSensor<Reading> {
  isAvailable(): Promise<boolean>;
  hasPermission(): Promise<boolean>;
  requestPermission(): Promise<boolean>;
  setUpdateInterval(ms: number): void;
  /** Gives the way to stop listening. */
  listen(listener: (reading: Reading) => void): () => void;
}

/** A sensor is missing where the phone's service doesn't offer it. */
export interface MotionSensors {
  accelerometer?: MotionSensor<AccelerometerReading>;
  gyroscope?: MotionSensor<GyroscopeReading>;
  deviceMotion?: MotionSensor<DeviceMotionReading>;
}

/** Loads the service at first use; fails where there is none. */
export type LoadMotionSensors = () => Promise<MotionSensors>;

export const loadMotionSensors: LoadMotionSensors = async () => {
  const { Accelerometer, DeviceMotion, Gyroscope } = await import("expo-sensors");
  return {
    accelerometer: asSensor<AccelerometerReading>(Accelerometer),
    gyroscope: asSensor<GyroscopeReading>(Gyroscope),
    deviceMotion: asSensor<DeviceMotionReading>(DeviceMotion),
  };
};

function asSensor<Reading>(sensor: DeviceSensor<Reading>): MotionSensor<Reading> {
  return {
    isAvailable: () => sensor.isAvailableAsync(),
    hasPermission: async () => (await sensor.getPermissionsAsync()).granted,
    requestPermission: async () => (await sensor.requestPermissionsAsync()).granted,
    setUpdateInterval: (ms) => sensor.setUpdateInterval(ms),
    listen: (listener) => {
      const subscription = sensor.addListener(listener);
      return () => subscription.remove();
    },
  };
}
