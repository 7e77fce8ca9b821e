import { type DriverKey } from "./en";
import { duty } from "./ur/duty";
import { employee } from "./ur/employee";
import { handover } from "./ur/handover";
import { safety } from "./ur/safety";
import { sensors } from "./ur/sensors";
import { shell } from "./ur/shell";
import { tracking } from "./ur/tracking";
import { trips } from "./ur/trips";

export const ur: Record<DriverKey, string> = {
  ...shell,
  ...duty,
  ...tracking,
  ...trips,
  ...safety,
  ...sensors,
  ...handover,
  ...employee,
};
