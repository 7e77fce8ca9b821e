import { type trips as en } from "../en/trips";

export const trips: Record<keyof typeof en, string> = {};
