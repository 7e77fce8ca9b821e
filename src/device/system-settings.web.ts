import { simulated } from "./simulated/browser";
import { type SystemSettingsPort } from "./system-settings";

export const systemSettings: SystemSettingsPort = simulated.settings;
