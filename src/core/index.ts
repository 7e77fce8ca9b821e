import { config } from "../config";
import { phone } from "../device/phone";
import { openLogoutPage } from "../device/sign-in-page";
import { createCore } from "./create";

/** This phone's. The entry file loads it before any screen: positions need their task. */
export const core = createCore(phone, config, openLogoutPage);
