/*
 * Arms, disarms and inspects the native watch over tracking, with these calls going through
 * `native.safeWatchdog`. `armed` remembers the last order that succeeded, so the same one isn't
 * sent twice, and `state.armFailure` holds back new tries after a failure. Disarming and
 * inspecting forget `armed`, so the next arming reaches the phone again.
 */
import { isDue } from "../../async/backoff";
import { type InterruptionReason } from "../../device/native-tracking";
import { type AppLocale } from "../../i18n/locales";
import { translate } from "../../i18n/translate";
import { type TrackingGrant } from "../base/grant";
import { diagnosticReason, watchdogControlTimeoutMs, type WatchdogTexts } from "../base/native-contract";
import { type Runtime, type StopMode } from "./runtime";

const ARM_AGAIN_MS = 60_000;

export interface WatchdogOps {
  inspectWatchdog(subject: string): Promise<void>;
  armTrackingWatchdog(grant: TrackingGrant, expiresAt?: number): Promise<void>;
  disarmTrackingWatchdog(subject?: string, mode?: StopMode): Promise<void>;
}

/** Sets the phone's own watch over tracking and calls it off. */
export function watchdogOps({ deps, state }: Runtime): WatchdogOps {
  const { native, clock } = deps;
  let armed: { subject: string; consentId: string; expiresAt: number } | null = null;

  async function armTrackingWatchdog(grant: TrackingGrant, expiresAt = grant.expiresAt): Promise<void> {
    const { subject, consentId, dutyId } = grant;
    if (consentId === undefined || expiresAt <= clock.now()) return;
    // The same consent with another expiry is a new order and goes out; only the same pair of both
    // is skipped.
    if (mustWait(grant) || (armed?.consentId === consentId && armed.expiresAt === expiresAt)) return;
    const locale = await deps.locale();
    // A grant whose `tripId` equals its `dutyId` has no trip of its own: with D1 in both, the
    // order says trip null, duty D1.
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
      state.armFailure = { subject, dutyId, retryAt: clock.now() + ARM_AGAIN_MS };
      return;
    }
    state.armFailure = null;
    armed = { subject, consentId, expiresAt };
    state.nextHeartbeatAt = 0;
  }

  // A failure holds back only the same driver and duty, so a new duty is armed at once.
  function mustWait({ subject, dutyId }: TrackingGrant): boolean {
    const failure = state.armFailure;
    if (failure?.subject !== subject || failure.dutyId !== dutyId) return false;
    return !isDue(failure.retryAt, clock.now(), ARM_AGAIN_MS);
  }

  async function disarmTrackingWatchdog(subject?: string, mode: StopMode = "end"): Promise<void> {
    // Must be read before `armed` is cleared below, or a call without a subject would lose the
    // driver it is about.
    const target = subject ?? armed?.subject ?? state.armFailure?.subject;
    const concernsFailure = subject === undefined || subject === state.armFailure?.subject;
    // Only a real end forgets the failure; after an interruption or an orphan the wait before the
    // next try goes on.
    if (mode === "end" && concernsFailure) state.armFailure = null;
    armed = null;
    state.nextHeartbeatAt = 0;
    const disarm = () => {
      if (mode === "orphan") return native.clearOrphanedWatchdog();
      // An interruption for which no driver is known falls through to clearing, which gets the
      // subject as the caller gave it, or null.
      if (mode === "interruption" && target !== undefined) return native.suspendWatchdog(target);
      return native.clearWatchdog(subject ?? null);
    };
    await native.safeWatchdog(target ?? null, disarm, watchdogControlTimeoutMs);
  }

  return {
    armTrackingWatchdog,
    disarmTrackingWatchdog,
    inspectWatchdog: async (subject) => {
      // What it tells now is over as soon as the phone records again: then it is armed anew.
      armed = null;
      await native.safeWatchdog(subject, () => native.inspectWatchdog(subject));
    },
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
