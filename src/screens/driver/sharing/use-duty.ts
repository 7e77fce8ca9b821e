/*
 * Joins the polled status of a driver's shift with the actions that change it, and turns failures
 * into one message key for the screen. Starting, ending, recovering and the crash test go through
 * one helper, which runs the action, reads the status again and checks it. Storing the notice
 * choice takes its own path, since it must say whether it worked. All of them share the busy flag
 * and the message, which is cleared when an action begins.
 */
import { useState } from "react";
import { ignore } from "../../../async/ignore";
import { type TranslationKey } from "../../../i18n/en";
import { type DutyStatus, NoticeStagingFull } from "../../../tracking";
import { useBusy } from "../../../ui/busy";
import { useCore } from "../../../ui/core";
import { useI18n } from "../../../ui/theme/i18n";
import { requestBatteryExemptionOnce } from "./battery-exemption";
import { type RecoveryKind } from "./recovery";
import { useDutyStatus } from "./use-duty-status";

export type NoticeChoice = "read" | "not_now";

/** A driver's shift as the tracking services see it, and what the driver can do about it. */
export function useDuty(subject: string, tripUnderWay: string | null) {
  const { locale } = useI18n();
  const core = useCore();
  const { tracking } = core;
  const { busy, run } = useBusy();
  const [message, setMessage] = useState<TranslationKey | null>(null);
  const { status, isUnreadable, safetyCount, refresh, setStatus } = useDutyStatus(subject, tripUnderWay);

  /** Changes the shift, then reads its status, since only the status tells whether the change worked. */
  const act = (action: () => Promise<unknown>, succeeded: (status: DutyStatus) => boolean = () => true) =>
    run(async () => {
      setMessage(null);
      try {
        await action();
        const next = await refresh();
        // A null status means that the read failed or was overtaken. That proves nothing about the
        // action, so no message is set.
        if (next && !succeeded(next)) setMessage("driver.tracking.unavailable");
        return next;
      } catch (error) {
        ignore(error);
        setMessage("driver.tracking.unavailable");
        return null;
      }
    });

  const start = async () => {
    const next = await act(
      () => tracking.startDriverDuty(subject, tripUnderWay ?? undefined),
      ({ active }) => active,
    );
    // Waits for a status that confirms both the shift and its tracking. The request isn't awaited
    // and its failure is ignored, so it can't delay or spoil the start.
    if (next?.active && next.tracking) requestBatteryExemptionOnce(subject, core).catch(ignore);
  };
  const end = () =>
    act(
      () => tracking.stopDriverDuty(subject),
      ({ active }) => !active,
    );
  const recover = (kind: RecoveryKind) => {
    // This case and the next pass no check of the status, so only a thrown error gives a message.
    // The retry below must also lead to tracking with its watchdog available.
    if (kind === "location") return act(tracking.enableTrackingServices);
    if (kind === "app") return act(core.phone.settings.openApp);
    return act(
      () => tracking.retryDriverDuty(subject),
      (next) => next.tracking && !next.watchdogUnavailable,
    );
  };
  const testCrash = (trip: string) =>
    act(async () => {
      // The helper has cleared the message by now and sets no other unless something throws, so
      // this one stays.
      if (!(await tracking.simulateSafety(subject, trip))) setMessage("driver.safety.waitFix");
    });

  /** Stores the driver's choice about the notice. Returns whether that worked. */
  const chooseNotice = (choice: NoticeChoice) =>
    run(async () => {
      setMessage(null);
      try {
        await tracking.recordDutyNoticeChoice(subject, locale, choice);
      } catch (error) {
        setMessage(error instanceof NoticeStagingFull ? "driver.duty.choiceFull" : "driver.saveFailed");
        return false;
      }
      // Shows the choice at once, without waiting for a read; a status that is unknown stays null.
      setStatus((before) => before && afterChoice(before, choice));
      setMessage("driver.duty.choiceSaved");
      // Reads the status anew, so that a read that began before the choice doesn't count any more.
      void refresh();
      return true;
    });

  return {
    status,
    isUnreadable,
    safetyCount,
    message,
    busy,
    refresh,
    start,
    end,
    recover,
    testCrash,
    chooseNotice,
  };
}

export type Duty = ReturnType<typeof useDuty>;

/**
 * Works out the status that follows from a choice. "not_now" also sets active and tracking to
 * false, while "read" leaves both as they were.
 */
function afterChoice(status: DutyStatus, choice: NoticeChoice): DutyStatus {
  if (choice === "read") return { ...status, noticeRead: true, deferred: undefined };
  return { ...status, noticeRead: false, deferred: true, active: false, tracking: false };
}
