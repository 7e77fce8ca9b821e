import { fallBackTo } from "../../../async/ignore";
import { type Core } from "../../../core/create";
import { createSqliteKv } from "../../../services/sql/key-value";
import { readBackgroundSettings } from "./background-settings";

/**
 * Asks the phone to let the app work while it sleeps, once for each driver: whoever said no is not asked again.
 * True when the phone agreed to ask.
 */
export async function requestBatteryExemptionOnce(
  subject: string,
  { services, tracking: { native } }: Pick<Core, "services" | "tracking">,
): Promise<boolean> {
  // Neither a phone that has agreed already nor one that doesn't tell is asked.
  if (readBackgroundSettings(native)?.batteryExempt !== false) return false;
  const store = createSqliteKv(await services.getDb());
  const key = `driver:battery-exemption-asked:${subject}`;
  if ((await store.get(key)) !== null) return false;
  await store.set(key, new Date(services.phone.clock.now()).toISOString());
  return native.requestBatteryExemption().catch(fallBackTo(false));
}
