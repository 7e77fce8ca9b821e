import { type tracking as en } from "../en/tracking";

export const tracking: Record<keyof typeof en, string> = {};
