import { type employee as en } from "../en/employee";
import { type DriverKey } from "../en";

export const employee: Record<keyof typeof en & DriverKey, string> = {};
