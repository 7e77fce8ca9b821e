import { fallBackTo } from "../../../async/ignore";
import { type Core } from "../../../core/create";
import { createSqliteKv } from "../../../services/sql/key-value";
import { readBackgroundSettings } from "./background-settings";

/**
 * Asks the driver to let the app work while the phone sleeps. Each driver is asked only once, so one who said no isn't
 * asked again. Returns whether the phone showed the question.
 */
export async function requestBatteryExemptionOnce(
  subject: string,
  { services, tracking: { native } }: Pick<Core, "services" | "tracking">,
): Promise<boolean> {
  // There is nothing to ask if the phone has agreed already, or doesn't tell whether it has.
  if (readBackgroundSettings(native)?.batteryExempt !== false) return false;
  const store = createSqliteKv(await services.getDb());
  const key = `driver:battery-exemption-asked:${subject}`;
  if ((await store.get(key)) !== null) return false;
  await store.set(key, new Date(services.phone.clock.now()).toISOString());
  return native.requestBatteryExemption().catch(fallBackTo(false));
}
