import { isDue } from "../../../async/backoff";
import { ignore } from "../../../async/ignore";
import { type Statements } from "../../../device/database";
import { type InterruptionReason } from "../../../device/sensor-range-module";
import { type AppLocale } from "../../../i18n/locales";
import { translate } from "../../../i18n/translate";
import { type SharedDeps } from "../../base/contracts";
import { type DutyRecord } from "../../base/duty-record";
import { createEndedWatchdogs, type EndedWatchdog } from "../../base/ended-watchdog";
import { type TrackingGrant } from "../../base/grant";
import { diagnosticReason, watchdogControlTimeoutMs, type WatchdogTexts } from "../../base/native-contract";

const ARM_AGAIN_MS = 60_000;
const HEARTBEAT_EVERY_MS = 60_000;

/** "orphan": the phone records without a stored grant. */
export type StopMode = "end" | "interruption" | "orphan";

export type Watchdog = ReturnType<typeof createWatchdog>;

/** Starts the phone's own check of the recording, tells it once a minute that positions come, and ends it. */
export function createWatchdog({ appState, clock, locale: readLocale, native }: SharedDeps) {
  let armed: { subject: string; consentId: string; expiresAt: number } | null = null;
  /** The duty or trip whose watchdog couldn't be armed, and when that may be tried again. */
  let failure: { subject: string; dutyId: string | undefined; retryAt: number } | null = null;
  let nextHeartbeatAt = 0;
  /** The consent for which the phone has said that the driver needn't open the app after a restart. */
  let openedConsent: string | null = null;

  const ended = createEndedWatchdogs({
    clock,
    cleanUp: async ({ subject, dutyId, consentId }) => {
      const retry = () => native.retryEndedWatchdog(subject, dutyId, consentId).then(() => true);
      return (await native.safeWatchdog(subject, retry, watchdogControlTimeoutMs)) === true;
    },
  });

  async function arm(grant: TrackingGrant, expiresAt = grant.expiresAt): Promise<void> {
    const { subject, consentId, dutyId } = grant;
    if (consentId === undefined || expiresAt <= clock.now()) return;
    if (mustWait(grant) || (armed?.consentId === consentId && armed.expiresAt === expiresAt)) return;
    const locale = await readLocale();
    const order = {
      subject,
      consentId,
      expiresAt,
      locale,
      tripId: grant.tripId === dutyId ? null : grant.tripId,
      dutyId: dutyId ?? null,
      texts: watchdogTexts(locale),
    };
    const isArmed = await native.safeWatchdog(
      subject,
      () => native.armWatchdog(order).then(() => true),
      watchdogControlTimeoutMs,
    );
    if (!isArmed) {
      failure = { subject, dutyId, retryAt: clock.now() + ARM_AGAIN_MS };
      return;
    }
    failure = null;
    armed = { subject, consentId, expiresAt };
    nextHeartbeatAt = 0;
  }

  const hasFailed = ({ subject, dutyId }: Pick<TrackingGrant, "subject" | "dutyId">) =>
    failure?.subject === subject && failure.dutyId === dutyId;

  const mustWait = (grant: TrackingGrant) =>
    failure !== null && hasFailed(grant) && !isDue(failure.retryAt, clock.now(), ARM_AGAIN_MS);

  async function disarm(subject?: string, mode: StopMode = "end"): Promise<void> {
    const target = subject ?? armed?.subject ?? failure?.subject;
    const concernsFailure = subject === undefined || subject === failure?.subject;
    if (mode === "end" && concernsFailure) failure = null;
    armed = null;
    nextHeartbeatAt = 0;
    const call = () => {
      if (mode === "orphan") return native.clearOrphanedWatchdog();
      if (mode === "interruption" && target !== undefined) return native.suspendWatchdog(target);
      return native.clearWatchdog(subject ?? null);
    };
    await native.safeWatchdog(target ?? null, call, watchdogControlTimeoutMs);
  }

  return {
    arm,
    disarm,
    /** Whether this duty's recording goes on without a watchdog. */
    isMissing: ({ subject, id }: DutyRecord) => hasFailed({ subject, dutyId: id }),
    /** Lets the next `arm` try at once. */
    armSoon: ({ subject, id }: DutyRecord) => {
      if (failure && hasFailed({ subject, dutyId: id })) failure.retryAt = 0;
    },

    /** Has the phone look now, so that the driver learns what is in the way. */
    inspect: async (subject: string): Promise<void> => {
      // Forgotten here, so that the watchdog is armed anew, and its notification ends, once the phone records again.
      armed = null;
      await native.safeWatchdog(subject, () => native.inspectWatchdog(subject));
    },
    /** What the watchdog tells the driver; null when nothing is wrong, undefined when it can't be asked. */
    readReason: ({ subject, id }: DutyRecord): Promise<InterruptionReason | null | undefined> =>
      native.safeWatchdog(subject, () => native.currentWatchdogReason(subject, id)),

    sendHeartbeat: ({ subject, consentId }: TrackingGrant, at: number): void => {
      const now = clock.now();
      if (consentId === undefined || !isDue(nextHeartbeatAt, now, HEARTBEAT_EVERY_MS)) return;
      nextHeartbeatAt = now + HEARTBEAT_EVERY_MS;
      void native.safeWatchdog(subject, () => native.watchdogFix(consentId, at));
    },

    /**
     * Whether the driver has opened the app since the phone's last restart, as he must before it records in the
     * background.
     */
    wasOpenedSinceRestart: async ({ subject, consentId }: TrackingGrant): Promise<boolean> => {
      if (appState.isActive() || consentId === undefined || consentId === openedConsent) return true;
      const ask = () => native.watchdogNeedsForegroundAfterReboot(subject, consentId);
      if ((await native.safeWatchdog(subject, ask, watchdogControlTimeoutMs)) !== false) return false;
      openedConsent = consentId;
      return true;
    },

    /**
     * Notes a grant or duty that has ended, since it must not be watched any more, even if the phone can't be told at
     * once.
     */
    rememberEnded: (tx: Statements, watchdog: EndedWatchdog): Promise<void> =>
      ended.rememberEndedWatchdog(tx, watchdog).catch(ignore),
    cleanUpEnded: ended.retryWatchdogCleanup,
  };
}

function watchdogTexts(locale: AppLocale): WatchdogTexts {
  const openApp = translate(locale, "driver.watchdog.openTarvo");
  const reasons = Object.entries(diagnosticReason).map(([reason, name]) => [
    reason,
    `${translate(locale, `driver.recovery.${name}`)} · ${openApp}`,
  ]);
  return {
    ...(Object.fromEntries(reasons) as Record<InterruptionReason, string>),
    channel: translate(locale, "driver.watchdog.channel"),
    title: translate(locale, "driver.watchdog.title"),
  };
}
