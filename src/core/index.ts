import { config } from "../config";
import { phone } from "../device/phone";
import { openLogoutPage } from "../device/sign-in-page";
import { createCore } from "./create";

/**
 * The app on this phone. The entry file loads this module before any screen, since the task that receives positions
 * must be known from the start.
 */
export const core = createCore(phone, config, openLogoutPage);
