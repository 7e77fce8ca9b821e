import { type FindSensorRangeModule } from "./sensor-range-module";
import { simulated } from "./simulated/browser";

export const sensorRangeModule: FindSensorRangeModule = simulated.sensorRangeModule;
