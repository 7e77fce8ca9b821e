import { type Config } from "../config";
import { type Phone } from "../device/phone";
import { createDriver } from "../driver/create";
import { createServices } from "../services/create";
import { createTracking } from "../tracking/create";
import { createGetDb } from "./database";
import { createSessionKeeper } from "./session-keeper";

export type Core = ReturnType<typeof createCore>;

/**
 * The app below its screens, on one phone. Nothing is read or sent before `session.start()`, but the phone's positions
 * are heard from here on. A second core over the same phone is a restart.
 */
export function createCore(phone: Phone, config: Config, openLogoutPage: () => Promise<unknown>) {
  const services = createServices(phone, config, createGetDb(phone));
  const tracking = createTracking(services);
  const driver = createDriver(services, tracking);
  const session = createSessionKeeper({ services, tracking, driver, openLogoutPage });
  return { phone, services, tracking, driver, session };
}
