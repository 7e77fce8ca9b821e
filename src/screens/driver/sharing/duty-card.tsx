/*
 * Draws the card on which a driver starts, ends and repairs his shift. `useDuty` supplies the
 * status and the actions; `DutyCard` passes both to `Shift`, which picks the notices and buttons
 * that fit, and passes the actions to the sheet with the notice. The status also goes out to the
 * parent, as a short summary and as a whole, while `help` lets the parent set off the same actions
 * from elsewhere. Until there is a status, the card shows that it is loading.
 */
import { type Ref, useEffect, useEffectEvent, useImperativeHandle, useState } from "react";
import { type DutyStatus, type TrackedTrip } from "../../../tracking";
import { AdaptedText, Button, Card, Notice, SwipeConfirm, type Tone } from "../../../ui/kit";
import { useT } from "../../../ui/theme/i18n";
import { tripInProgressId } from "../trip/trip-in-progress";
import { BackgroundGuide } from "./background-guide";
import { DutyHealthRows } from "./duty-health";
import { DutyNoticeSheet } from "./duty-notice-sheet";
import { DutyTrackingRecovery } from "./duty-recovery";
import { type DutySummary } from "./duty-summary-chip";
import { type WhyUntracked } from "./duty-tracking";
import { Explained } from "./explained";
import { recoveryKind } from "./recovery";
import { SendDiagnostics } from "./send-diagnostics";
import { DutySensorReport } from "./sensor-report";
import { SharingRecovery } from "./sharing-recovery";
import { TrackingBlockerSheet } from "./tracking-blocker-sheet";
import { type Duty, useDuty } from "./use-duty";
import { useTestDriver } from "./use-test-driver";

export interface DutyCardProps {
  subject: string;
  trip?: TrackedTrip;
  /**
   * Called with each new summary, and with null before the next one and when the card goes away.
   */
  onDutyChange?(summary: DutySummary): void;
  /** Called with each status of the shift that could be read. */
  onStatus?(status: DutyStatus): void;
  help?: Ref<Help>;
}

/** Does what helps a driver who isn't tracked, as the card's own buttons do. */
export type Help = (why: WhyUntracked) => unknown;

/** A driver's shift: starts and ends it, and helps when it is not tracked. */
export function DutyCard({ subject, trip, onDutyChange, onStatus, help }: DutyCardProps) {
  const t = useT();
  const tripUnderWay = tripInProgressId(trip);
  const duty = useDuty(subject, tripUnderWay);
  const isTest = useTestDriver(subject);
  const [readingNotice, setReadingNotice] = useState(false);
  const { status, isUnreadable, message } = duty;

  // An unreadable status wins over one that was read before. A shift that is active but not
  // tracked, for example, gives "driver.duty.trackingOff".
  const summary = isUnreadable ? "driver.summary.dutyUnknown" : status && summaryOf(status);
  // As an effect event this calls the latest `onDutyChange` without being a dependency. Otherwise
  // a parent that passes a new function at each render would be told null and the same summary
  // again each time.
  const report = useEffectEvent((value: DutySummary) => onDutyChange?.(value));
  useEffect(() => {
    report(summary);
    // Clears the parent's summary, so that it doesn't keep showing a shift whose card is gone.
    // When a shift starts, the parent hears null first and then the new key.
    return () => report(null);
  }, [summary]);

  // Here the callback is a dependency, so a new `onStatus` function is called with the current
  // status once more. A parent to which repeated statuses matter has to pass a stable function.
  useEffect(() => {
    if (status) onStatus?.(status);
  }, [status, onStatus]);
  // Without a dependency list the handle is set again after each render, so it uses the actions of
  // the latest `duty`.
  useImperativeHandle(help, () => (why) => {
    // The notice only has to be opened, since the driver makes his choice in the sheet. What is
    // left after "start" is a diagnostic reason, which `recoveryKind` turns into an action.
    if (why === "notice") return setReadingNotice(true);
    return why === "start" ? duty.start() : duty.recover(recoveryKind(why));
  });

  // This return has to stay below the hooks, which must run in the same order at each render. The
  // summary is therefore still reported while the recovery replaces the card.
  if (isUnreadable) return <SharingRecovery subject={subject} onRetry={() => void duty.refresh()} />;
  return (
    <Card>
      <AdaptedText heading size="lg" weight="700">
        {t("driver.duty.title")}
      </AdaptedText>
      {status ? (
        <Shift
          subject={subject}
          tripUnderWay={tripUnderWay}
          duty={duty}
          status={status}
          isTest={isTest}
          onReadNotice={() => setReadingNotice(true)}
        />
      ) : (
        <AdaptedText>{t("common.loading")}</AdaptedText>
      )}
      <DutyNoticeSheet visible={readingNotice} duty={duty} onClose={() => setReadingNotice(false)} />
      {(!status || status.noticeRead) && (
        <Explained title={t("driver.sheet.diagnostics.title")} body={t("driver.sheet.diagnostics.body")}>
          <AdaptedText size="sm" tone="muted">
            {t("driver.diagnostics.line")}
          </AdaptedText>
        </Explained>
      )}
      <SendDiagnostics subject={subject} />
      {isTest && <DutySensorReport subject={subject} trip={trip?.id ?? null} />}
      {message && (
        <Notice tone={message === "driver.duty.choiceSaved" ? "success" : "danger"}>{t(message)}</Notice>
      )}
    </Card>
  );
}

interface ShiftProps {
  subject: string;
  /**
   * Null when no trip is under way, which hides the driving safety part.
   */
  tripUnderWay: string | null;
  duty: Duty;
  status: DutyStatus;
  isTest: boolean;
  onReadNotice(): void;
}

function Shift({ subject, tripUnderWay, duty, status, isTest, onReadNotice }: ShiftProps) {
  const t = useT();
  const { busy } = duty;
  const { active, tracking, noticeRead, deferred, watchdogUnavailable = false } = status;
  // Tracking works here, but without its watchdog. The status notice then still says that the
  // shift is on, in the success tone, and the recovery appears below it.
  const isDegraded = tracking && watchdogUnavailable;
  return (
    <>
      {!noticeRead && !tracking && (
        <Button
          title={t(deferred ? "driver.duty.reviewNotice" : "driver.profile.notice")}
          onPress={onReadNotice}
        />
      )}
      <Notice tone={toneOf(status)}>{t(summaryOf(status))}</Notice>
      {active && noticeRead && (!tracking || isDegraded) && (
        <DutyTrackingRecovery
          reason={status.interruptionReason}
          degraded={isDegraded}
          busy={busy}
          onRecover={(kind) => void duty.recover(kind)}
        />
      )}
      {!active && <BackgroundGuide />}
      {active && (
        <SwipeConfirm
          title={t("driver.duty.end")}
          swipeLabel={t("driver.duty.swipeEnd")}
          busy={busy}
          onConfirm={duty.end}
        />
      )}
      {!active && noticeRead && (
        <Button
          title={t("driver.duty.start")}
          variant="secondary"
          disabled={busy}
          onPress={() => void duty.start()}
        />
      )}
      {active && <DutyHealthRows subject={subject} />}
      <TrackingBlockerSheet
        subject={subject}
        active={active && tracking}
        tripActive={tripUnderWay !== null}
      />
      {active && tripUnderWay !== null && (
        <DrivingSafety trip={tripUnderWay} duty={duty} canTest={tracking && isTest} />
      )}
    </>
  );
}

interface DrivingSafetyProps {
  trip: string;
  duty: Duty;
  /** Whether the driver may try out the question that follows a crash. */
  canTest: boolean;
}

function DrivingSafety({ trip, duty, canTest }: DrivingSafetyProps) {
  const t = useT();
  // A count of 0 is shown, too; only null, for a count that isn't known, hides the line.
  const { safetyCount, busy } = duty;
  return (
    <>
      {safetyCount !== null && (
        <AdaptedText size="sm">{t("driver.safety.queueCount", { count: safetyCount })}</AdaptedText>
      )}
      {canTest && (
        <Button
          title={t("driver.safety.test")}
          variant="secondary"
          disabled={busy}
          onPress={() => void duty.testCrash(trip)}
        />
      )}
    </>
  );
}

/**
 * Checks `active` first, so `tracking` means nothing once the shift is off. `toneOf` takes the
 * same order, and the two must stay in step, or the text and its colour would disagree.
 */
function summaryOf({ active, tracking }: DutyStatus) {
  if (!active) return "driver.duty.off";
  return tracking ? "driver.duty.on" : "driver.duty.trackingOff";
}

function toneOf({ active, tracking }: DutyStatus): Tone {
  if (!active) return "plain";
  return tracking ? "success" : "danger";
}
