import { type LoadMotionSensors } from "./motion-sensors";
import { simulated } from "./simulated/browser";

export const loadMotionSensors: LoadMotionSensors = simulated.motionSensors;
