import { fallBackTo } from "../../../async/ignore";
import { type Core } from "../../../core/create";
import { createSqliteKv } from "../../../services/sql/key-value";
import { readBackgroundSettings } from "./background-settings";

/**
 * Asks the driver to let the app work while the phone sleeps. Each driver is asked only once, whatever he says, and anew
 * only if the phone takes back what it allowed, as some do when they are updated. Returns whether the phone showed the
 * question.
 */
export async function requestBatteryExemptionOnce(
  subject: string,
  { services, tracking: { native } }: Pick<Core, "services" | "tracking">,
): Promise<boolean> {
  const isExempt = readBackgroundSettings(native)?.batteryExempt;
  if (isExempt === undefined) return false;
  const store = createSqliteKv(await services.getDb());
  const key = `driver:battery-exemption-asked:${subject}`;
  if (isExempt) {
    // Forgets the question, so that it comes again once the phone is no longer exempt.
    await store.set(key, "");
    return false;
  }
  if (await store.get(key)) return false;
  await store.set(key, new Date(services.phone.clock.now()).toISOString());
  return native.requestBatteryExemption().catch(fallBackTo(false));
}
