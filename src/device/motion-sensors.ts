import { STANDARD_GRAVITY_MPS2 } from "@tarvo/domain/delivery/safety";
import { requireOptionalNativeModule } from "expo";
import { ignore } from "../async/ignore";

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
  /** Returns the function that stops listening. */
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

type Source = "accelerometer" | "gyroscope" | "linearAcceleration";

/** In m/s² and radians per second, as Android gives them. */
type Motion = Vector & Timed & { source: Source };

/** This app's own reader, `modules/tracking`, since the stock one gets no readings while the app isn't in front. */
interface MotionModule {
  hasSensor(source: Source): Promise<boolean>;
  listen(source: Source, intervalMs: number): Promise<void>;
  stop(source: Source): Promise<void>;
  addListener(event: "onMotion", listener: (motion: Motion) => void): { remove(): void };
}

const DEGREES = 180 / Math.PI;

export const loadMotionSensors: LoadMotionSensors = async () => {
  const own = requireOptionalNativeModule<MotionModule>("TarvoMotion");
  if (!own) throw new Error("This build has no motion sensors");
  return {
    accelerometer: sensor<AccelerometerReading>(own, ["accelerometer"], ({ x, y, z, timestamp }) => ({
      x: x / STANDARD_GRAVITY_MPS2,
      y: y / STANDARD_GRAVITY_MPS2,
      z: z / STANDARD_GRAVITY_MPS2,
      timestamp,
    })),
    gyroscope: sensor<GyroscopeReading>(own, ["gyroscope"], (motion) => motion),
    deviceMotion: sensor<DeviceMotionReading>(own, ["linearAcceleration", "gyroscope"], (motion) => {
      const { source, x, y, z, timestamp } = motion;
      if (source === "linearAcceleration") return { acceleration: motion, rotationRate: null };
      const rotationRate = { alpha: x * DEGREES, beta: y * DEGREES, gamma: z * DEGREES, timestamp };
      return { acceleration: null, rotationRate };
    }),
  };
};

/**
 * One sensor, read by this app's own module. It always has permission, since Android gives these readings without
 * asking the user.
 */
function sensor<Reading>(
  own: MotionModule,
  sources: readonly [Source, ...Source[]],
  read: (motion: Motion) => Reading,
): MotionSensor<Reading> {
  let intervalMs = 100;
  return {
    isAvailable: () => own.hasSensor(sources[0]),
    hasPermission: async () => true,
    requestPermission: async () => true,
    setUpdateInterval: (ms) => void (intervalMs = ms),
    listen: (listener) => {
      const subscription = own.addListener(
        "onMotion",
        (motion) => sources.includes(motion.source) && listener(read(motion)),
      );
      for (const source of sources) void own.listen(source, intervalMs).catch(ignore);
      return () => {
        subscription.remove();
        for (const source of sources) void own.stop(source).catch(ignore);
      };
    },
  };
}
