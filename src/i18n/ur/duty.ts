import { type duty as en } from "../en/duty";

export const duty: Record<keyof typeof en, string> = {};
