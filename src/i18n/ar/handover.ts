import { type handover as en } from "../en/handover";

export const handover: Record<keyof typeof en, string> = {};
