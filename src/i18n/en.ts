import { duty } from "./en/duty";
import { employee } from "./en/employee";
import { handover } from "./en/handover";
import { safety } from "./en/safety";
import { sensors } from "./en/sensors";
import { shell } from "./en/shell";
import { tracking } from "./en/tracking";
import { trips } from "./en/trips";

export const en = {
  ...shell,
  ...duty,
  ...tracking,
  ...trips,
  ...safety,
  ...sensors,
  ...handover,
  ...employee,
};

export type TranslationKey = keyof typeof en;

/** The keys a driver can meet: owners and sales representatives read Arabic or English only. */
export type DriverKey = Exclude<TranslationKey, `owner.${string}` | `salesman.${string}`>;
