import { type DriverKey } from "./en";
import { duty } from "./bn/duty";
import { employee } from "./bn/employee";
import { handover } from "./bn/handover";
import { safety } from "./bn/safety";
import { sensors } from "./bn/sensors";
import { shell } from "./bn/shell";
import { tracking } from "./bn/tracking";
import { trips } from "./bn/trips";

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
