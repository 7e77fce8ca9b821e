import { type FindSensorRangeModule } from "../../device/sensor-range-module";
import { type WatchdogCalls } from "../base/native-contract";

/** The phone's watchdog, made harmless where a build lacks it. Failures of one that exists reach the caller. */
export function createWatchdogCalls(find: FindSensorRangeModule): WatchdogCalls {
  return {
    armWatchdog: async ({ subject, consentId, expiresAt, tripId, dutyId, locale, texts }) => {
      const module = find();
      if (!module?.armWatchdog) throw new Error("Android tracking watchdog unavailable");
      await module.armWatchdog(subject, consentId, expiresAt, tripId, dutyId, locale, texts);
    },
    retryEndedWatchdog: async (subject, dutyId, consentId) => {
      const module = find();
      if (!module?.retryEndedWatchdog) throw new Error("Android watchdog recovery unavailable");
      await module.retryEndedWatchdog(subject, dutyId, consentId);
    },
    inspectWatchdog: async (subject) => find()?.inspectWatchdog?.(subject),
    clearWatchdog: async (subject) => find()?.clearWatchdog?.(subject),
    suspendWatchdog: async (subject) => find()?.suspendWatchdog?.(subject),
    clearOrphanedWatchdog: async () => find()?.clearOrphanedWatchdog?.(),
    purgeWatchdogEvents: async (subject) => find()?.purgeWatchdogEvents?.(subject),
    watchdogFix: async (consentId, at) => find()?.watchdogFix?.(consentId, at),
    watchdogNeedsForegroundAfterReboot: async (subject, consentId) =>
      (await find()?.watchdogNeedsForegroundAfterReboot?.(subject, consentId)) ?? false,
    currentWatchdogReason: async (subject, dutyId) =>
      (await find()?.currentWatchdogReason?.(subject, dutyId)) ?? null,
    readTrackingInterruption: async (subject) => (await find()?.readInterruption?.(subject)) ?? null,
    acknowledgeTrackingInterruption: async (subject, id) => find()?.acknowledgeInterruption?.(subject, id),
    onTrackingInterrupted: (listener) => {
      const subscription = find()?.addListener?.("onTrackingInterrupted", listener);
      return subscription ? () => subscription.remove() : null;
    },
  };
}
