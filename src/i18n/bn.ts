import { duty } from "./bn/duty";
import { employee } from "./bn/employee";
import { handover } from "./bn/handover";
import { safety } from "./bn/safety";
import { sensors } from "./bn/sensors";
import { shell } from "./bn/shell";
import { tracking } from "./bn/tracking";
import { trips } from "./bn/trips";
import { type DriverKey } from "./en";

export const bn: Record<DriverKey, string> = {
  ...shell,
  ...duty,
  ...tracking,
  ...trips,
  ...safety,
  ...sensors,
  ...handover,
  ...employee,
};
