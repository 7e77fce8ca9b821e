import { type employee as en } from "../en/employee";

export const employee: Record<keyof typeof en, string> = {
  "work.title": "يومي",
  "owner.unavailable": "غير متاح",
};
