import { type StopSite } from "@tarvo/domain/delivery/trips";
import { bareSite } from "../gallery/sample-stop";

export const site = (changes: Partial<StopSite> = {}): StopSite => ({ ...bareSite, ...changes });
