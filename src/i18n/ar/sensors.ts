import { type sensors as en } from "../en/sensors";

export const sensors: Record<keyof typeof en, string> = {};
