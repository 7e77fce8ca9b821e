/*
 * Brings a possible crash to the driver's attention through vibration, listeners in the app, and
 * two notifications: one at once and one when the time to answer has run out. Both notifications
 * go to the channel that `requestPermissions` sets up, so that has to run first. Their ids come
 * from the crash id alone, which lets `clear` withdraw them without any record of what was shown.
 */
import { DRIVING_SAFETY } from "@tarvo/domain/delivery/safety";
import { fallBackTo, ignore } from "../../../async/ignore";
import { type TranslationKey } from "../../../i18n/en";
import { sharedLocale } from "../../../i18n/locales";
import { translate } from "../../../i18n/translate";
import { type SharedDeps } from "../../base/contracts";

const CHANNEL = "trip-safety";
/** In turn, how long the phone waits and how long it vibrates. */
const VIBRATION = [0, 600, 250, 600];

const reminderOf = (crashId: string) => `${crashId}-reminder`;

export type CrashNotice = ReturnType<typeof createCrashNotice>;

/** Asks a driver after a crash whether help is needed, also when the phone lies in a pocket. */
export function createCrashNotice({ notifications, motionSensors, locale: readLocale }: SharedDeps) {
  const listeners = new Set<() => void>();

  async function crashCopy(): Promise<{ title: string; body: string }> {
    const locale = await readLocale().catch(fallBackTo(null));
    // A locale that can't be read is null here and gives the text in both languages, so a failed
    // read never leaves the question without words.
    const isShared = locale === null || sharedLocale(locale) === locale;
    const text = (key: TranslationKey) => (isShared ? inBothLanguages(key) : translate(locale, key));
    return { title: text("driver.safety.question"), body: text("driver.safety.openToAnswer") };
  }

  async function requestMotion(): Promise<void> {
    const { deviceMotion } = await motionSensors();
    if (!deviceMotion || !(await deviceMotion.isAvailable())) return;
    if (!(await deviceMotion.hasPermission())) await deviceMotion.requestPermission();
  }

  return {
    requestPermissions: async (): Promise<boolean> => {
      const { title } = await crashCopy();
      await notifications.setChannel({ id: CHANNEL, name: title, vibrationPattern: VIBRATION });
      if (!(await notifications.hasPermission()) && !(await notifications.requestPermission())) return false;
      // Motion access is extra: if asking for it fails, the result is still true, since
      // notifications are allowed by then.
      await requestMotion().catch(ignore);
      return true;
    },

    announce: async (crashId: string): Promise<void> => {
      // Loops over a copy, so a listener may remove itself or add another during the call.
      // Listeners and vibration come before the first `await`, so they don't depend on the text or
      // the notifications.
      for (const listener of [...listeners]) listener();
      notifications.vibrate(VIBRATION);
      notifications.showInForeground();
      const content = { ...(await crashCopy()), data: { kind: "tripSafety", crashId } };
      await notifications.show(crashId, content, { channelId: CHANNEL });
      await notifications.show(reminderOf(crashId), content, {
        channelId: CHANNEL,
        afterSeconds: DRIVING_SAFETY.answerMs / 1000,
      });
    },

    /** Calls `listener` at every new crash. */
    onCrash: (listener: () => void) => {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },

    clear: async (crashId: string): Promise<void> => {
      // The reminder is both cancelled and dismissed, since it may still be pending or may already
      // be on the screen.
      await Promise.all([
        notifications.cancel(reminderOf(crashId)),
        notifications.dismiss(crashId),
        notifications.dismiss(reminderOf(crashId)),
      ]);
    },
  };
}

/** The text in Arabic and English, each in its own writing direction, for whoever finds the phone. */
function inBothLanguages(key: TranslationKey): string {
  return `\u2067${translate("ar", key)}\u2069 • \u2066${translate("en", key)}\u2069`;
}
