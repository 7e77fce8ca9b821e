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
