import { duty } from "./ar/duty";
import { employee } from "./ar/employee";
import { handover } from "./ar/handover";
import { safety } from "./ar/safety";
import { sensors } from "./ar/sensors";
import { shell } from "./ar/shell";
import { tracking } from "./ar/tracking";
import { trips } from "./ar/trips";
import { type TranslationKey } from "./en";

export const ar: Record<TranslationKey, string> = {
  ...shell,
  ...duty,
  ...tracking,
  ...trips,
  ...safety,
  ...sensors,
  ...handover,
  ...employee,
};
