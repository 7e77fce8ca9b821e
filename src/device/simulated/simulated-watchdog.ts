import {
  type InterruptionReason,
  type NativeInterruption,
  type SensorRangeModule,
} from "../sensor-range-module";
import { type SimulatedLocation } from "./simulated-location";
import { type SimulatedNotices } from "./simulated-notices";
import { type SimulatedPermissions } from "./simulated-permissions";
import { type WorldClock } from "./virtual-clock";

type Texts = Parameters<NonNullable<SensorRangeModule["armWatchdog"]>>[6];

/** What the watchdog knows of one driver; it outlives the process and a restart of the phone. */
interface Watch {
  consentId: string;
  expiresAt: number;
  /** The same moment on a clock that nobody can set. */
  endsAt: number;
  tripId: string | null;
  dutyId: string | null;
  texts: Texts;
  watching: boolean;
  /** True from a restart of the phone until the app is opened. */
  rebooted: boolean;
  signOfLifeAt: number;
  reason: InterruptionReason | null;
}

export interface SimulatedWatchdog {
  /** All calls of the native module that concern the watchdog. */
  calls: Required<Omit<SensorRangeModule, UnrelatedCall>>;
  watch(subject: string): Watch | undefined;
  /** The interruptions that nobody has acknowledged. */
  readonly interruptions: (NativeInterruption & { subject: string })[];
  reboot(): void;
  cameToFront(): void;
  disconnect(): void;
}

type UnrelatedCall =
  | "hasTripServiceNotice"
  | "batteryState"
  | "backgroundSettings"
  | "accelerometerMaxG"
  | "requestBatteryExemption"
  | "openBatterySettings"
  | "openPowerSettings"
  | "keepScreenOn"
  | "openDialer";

const CHECK_EVERY_MS = 60_000;
/** A truck in a steel hall gets no fix for minutes. */
const STALE_MS = 10 * 60_000;
/** A shift that is cut short by less than this gets no notice. */
const CUT_SHORT_MS = 30 * 60_000;
/** Reasons that only follow from another cause, or from the app's own stop. */
const SYMPTOMS: InterruptionReason[] = ["service_stopped", "foreground_notice_missing", "updates_stale"];

export function createSimulatedWatchdog(phone: {
  clock: WorldClock;
  uuid: () => string;
  location: SimulatedLocation;
  permissions: SimulatedPermissions;
  notices: SimulatedNotices;
  isRestricted: () => boolean;
}): SimulatedWatchdog {
  const { clock, location, permissions, notices } = phone;
  const watches = new Map<string, Watch>();
  const interruptions: SimulatedWatchdog["interruptions"] = [];
  let listeners = new Set<() => void>();
  let cancelCheck: (() => void) | null = null;

  /** The gravest trouble of a watch. A trip needs neither a precise position nor one "all the time". */
  const findTrouble = ({ dutyId, rebooted, signOfLifeAt }: Watch): InterruptionReason | null => {
    const updates = location.updates();
    const silence = Math.min(location.silenceMs(), clock.elapsed() - signOfLifeAt);
    const approximate = permissions.location === "approximate";
    const onDuty = dutyId !== null;
    const troubles: [boolean, InterruptionReason][] = [
      [rebooted, "rebooted"],
      [permissions.location !== "granted" && !approximate, "permission_revoked"],
      [onDuty && permissions.backgroundLocation !== "granted", "permission_revoked"],
      [onDuty && approximate, "approximate_location"],
      [permissions.notifications !== "granted", "notification_disabled"],
      [!location.enabled, "location_disabled"],
      [phone.isRestricted(), "background_restricted"],
      [updates === null, "service_stopped"],
      [updates !== null && location.noticeShows(updates.task) === false, "foreground_notice_missing"],
      [silence >= STALE_MS, "updates_stale"],
    ];
    return troubles.find(([present]) => present)?.[1] ?? null;
  };

  const inspect = (subject: string) => {
    const watch = watches.get(subject);
    if (watch && clock.elapsed() >= watch.endsAt) {
      clear(subject);
      // Wakes the app's timers, which stand still where no position comes.
      return void location.deliver([]).catch(() => undefined);
    }
    if (!watch?.watching) return;
    const reason = findTrouble(watch);
    // A driver who was told of the restart needn't be told that nothing has run since then.
    const isOldNews = watch.reason === "rebooted" && reason !== null && SYMPTOMS.includes(reason);
    if (reason === watch.reason || isOldNews) return;
    if (reason !== null) return tell(subject, watch, reason);
    watch.reason = null;
    notices.dismiss(noticeOf(subject));
  };

  const tell = (subject: string, watch: Watch, reason: InterruptionReason) => {
    watch.reason = reason;
    const { dutyId, tripId, texts } = watch;
    interruptions.push({ subject, id: phone.uuid(), atMs: clock.now(), reason, dutyId, tripId });
    notices.post({
      identifier: noticeOf(subject),
      channelId: texts.channel,
      title: texts.title,
      body: texts[reason],
      data: {},
    });
    for (const listener of [...listeners]) listener();
  };

  const checkRegularly = () => {
    cancelCheck?.();
    cancelCheck = null;
    if (watches.size === 0) return;
    cancelCheck = clock.after(CHECK_EVERY_MS, () => {
      for (const subject of [...watches.keys()]) inspect(subject);
      checkRegularly();
    });
  };

  const clear = (subject: string) => {
    watches.delete(subject);
    notices.dismiss(noticeOf(subject));
    checkRegularly();
  };

  return {
    watch: (subject) => watches.get(subject),
    interruptions,
    reboot: () => {
      for (const watch of watches.values()) watch.rebooted = true;
    },
    cameToFront: () => {
      for (const [subject, watch] of [...watches]) {
        if (watch.rebooted) inspect(subject);
        watch.rebooted = false;
      }
    },
    disconnect: () => void (listeners = new Set()),
    calls: {
      armWatchdog: async (subject, consentId, expiresAt, tripId, dutyId, _locale, texts) => {
        notices.dismiss(noticeOf(subject));
        const signOfLifeAt = clock.elapsed();
        const endsAt = clock.elapsed() + expiresAt - clock.now();
        const order = { consentId, expiresAt, endsAt, tripId, dutyId, texts, signOfLifeAt };
        watches.set(subject, { ...order, watching: true, rebooted: false, reason: null });
        checkRegularly();
      },
      inspectWatchdog: async (subject) => inspect(subject),
      clearWatchdog: async (subject) => {
        for (const [watched, watch] of [...watches]) {
          if (subject !== null && subject !== watched) continue;
          const isOver = clock.now() >= watch.expiresAt;
          const isCutShort = isOver && watch.reason === null && watch.endsAt - clock.elapsed() > CUT_SHORT_MS;
          if (!isCutShort) {
            clear(watched);
            continue;
          }
          watch.watching = false;
          tell(watched, watch, "service_stopped");
        }
      },
      suspendWatchdog: async (subject) => {
        const watch = watches.get(subject);
        if (!watch?.watching) return;
        watch.watching = false;
        const found = findTrouble(watch);
        const cause = found && !SYMPTOMS.includes(found) ? found : (watch.reason ?? "service_stopped");
        if (cause !== watch.reason) tell(subject, watch, cause);
        checkRegularly();
      },
      clearOrphanedWatchdog: async () => {
        for (const [subject, { watching }] of [...watches]) if (watching) clear(subject);
      },
      retryEndedWatchdog: async (subject, dutyId, consentId) => {
        const watch = watches.get(subject);
        const isEnded =
          watch &&
          (consentId === null ? dutyId !== null && watch.dutyId === dutyId : watch.consentId === consentId);
        if (isEnded) clear(subject);
      },
      purgeWatchdogEvents: async (subject) => {
        const others = interruptions.filter((one) => one.subject !== subject);
        interruptions.splice(0, interruptions.length, ...others);
      },
      watchdogNeedsForegroundAfterReboot: async (subject, consentId) => {
        const watch = watches.get(subject);
        return watch?.consentId === consentId && watch.rebooted;
      },
      currentWatchdogReason: async (subject, dutyId) => {
        const watch = watches.get(subject);
        return watch?.dutyId === dutyId ? watch.reason : null;
      },
      watchdogFix: async (consentId) => {
        for (const watch of watches.values())
          if (watch.consentId === consentId) watch.signOfLifeAt = clock.elapsed();
      },
      readInterruption: async (subject) => {
        const found = interruptions.find((one) => one.subject === subject);
        if (!found) return null;
        const { subject: _driver, ...interruption } = found;
        return interruption;
      },
      acknowledgeInterruption: async (subject, id) => {
        const index = interruptions.findIndex((one) => one.subject === subject && one.id === id);
        if (index >= 0) interruptions.splice(index, 1);
      },
      addListener: (_event, listener) => {
        listeners.add(listener);
        return { remove: () => void listeners.delete(listener) };
      },
    },
  };
}

const noticeOf = (subject: string) => `watchdog:${subject}`;
