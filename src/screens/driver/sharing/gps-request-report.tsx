/*
 * Shows how the phone is recording positions and a history of what it did. `useDutyRequest` polls
 * both and stores them in one state, which the row components only turn into text. `afterRead` and
 * `afterAbsence` decide what is shown while the phone gives no answer, which depends on whether it
 * has ever given one.
 */
import { useCallback, useEffect, useState } from "react";
import { fallBackTo } from "../../../async/ignore";
import { riyadhTimestamp } from "../../../i18n/saudi-time";
import { type GpsTrace, type NativeDutyRequest } from "../../../tracking";
import { useCore } from "../../../ui/core";
import { AdaptedText } from "../../../ui/kit";
import { type PolledRead } from "../../../ui/polling";
import { useT } from "../../../ui/theme/i18n";
import { usePolling } from "../../../ui/use-polling";

/**
 * Both the polling interval and the longest time that a read may take before it counts as failed.
 */
const READ_MS = 5_000;

/** "stale" means that the phone has told how it records, but doesn't any more. */
type ShownRequest = NativeDutyRequest | { kind: "loading" | "stale" };

/** Shows how the phone records positions for a shift now, and what it did lately. */
export function NativeDutyRequestReport({ subject }: { subject: string }) {
  const { request, trace } = useDutyRequest(subject);
  return (
    <>
      <NativeDutyRequestRows report={request} />
      <GpsHistory trace={trace} />
    </>
  );
}

export function NativeDutyRequestRows({ report }: { report: ShownRequest }) {
  const t = useT();
  return (
    <>
      <AdaptedText weight="700">{t("driver.gps.title")}</AdaptedText>
      {report.kind === "request" ? (
        <RequestRows request={report} />
      ) : (
        <AdaptedText size="sm">
          {t(report.kind === "loading" ? "common.loading" : `driver.gps.${report.kind}`)}
        </AdaptedText>
      )}
    </>
  );
}

function RequestRows({ request }: { request: Extract<NativeDutyRequest, { kind: "request" }> }) {
  const t = useT();
  // `fastReason` is null when there is none, and its line is then left out.
  const { mode, changedAt, reason, fastReason, wakeArmed } = request;
  return (
    <>
      <AdaptedText size="sm">{t("driver.gps.mode", { mode: t(`driver.gps.mode.${mode}`) })}</AdaptedText>
      <AdaptedText size="sm">{t("driver.gps.lastChange", { time: useTime(changedAt) })}</AdaptedText>
      <AdaptedText size="sm">
        {t("driver.gps.reason", { reason: t(`driver.gps.reason.${reason}`) })}
      </AdaptedText>
      {fastReason !== null && (
        <AdaptedText size="sm">
          {t("driver.gps.fastReason", { reason: t(`driver.gps.fastReason.${fastReason}`) })}
        </AdaptedText>
      )}
      <AdaptedText size="sm">
        {t("driver.gps.wake", { armed: t(wakeArmed ? "driver.gps.armed" : "driver.gps.notArmed") })}
      </AdaptedText>
    </>
  );
}

export function GpsHistory({ trace }: { trace: GpsTrace | null }) {
  const t = useT();
  // Worked out before the early return, because `useTime` is a hook and must run at each render,
  // even without a trace.
  const lastFix = useTime(trace?.lastFixAt ?? null);
  if (!trace) return <AdaptedText size="sm">{t("driver.gps.history.none")}</AdaptedText>;
  const { fixes, within25, over25, unknownAccuracy, events } = trace;
  return (
    <>
      <AdaptedText weight="700">{t("driver.gps.history.title")}</AdaptedText>
      <AdaptedText size="sm">
        {t("driver.gps.history.fixes", {
          n: fixes,
          good: within25,
          poor: over25,
          unknown: unknownAccuracy,
        })}
      </AdaptedText>
      <AdaptedText size="sm">{t("driver.gps.history.last", { time: lastFix })}</AdaptedText>
      {[...events].reverse().map(({ at, request, action, outcome, mode, reason }, index) => (
        <AdaptedText key={index} size="sm">
          {t("driver.gps.history.row", {
            time: riyadhTimestamp(at),
            request,
            action: t(`driver.gps.history.${action}`),
            outcome: t(`driver.gps.history.${outcome}`),
            mode: t(mode === "none" ? "driver.gps.history.off" : `driver.gps.mode.${mode}`),
            reason: t(
              reason === "options_changed" || reason === "unregistered"
                ? `driver.gps.history.${reason}`
                : `driver.gps.reason.${reason}`,
            ),
          })}
        </AdaptedText>
      ))}
    </>
  );
}

/**
 * A hook only because it needs the translation for an unknown time, so it can't be called in a
 * condition or a loop. The history rows call `riyadhTimestamp` directly for that reason.
 */
function useTime(ms: number | null): string {
  const t = useT();
  return ms === null ? t("driver.safety.sensorUnknown") : riyadhTimestamp(ms);
}

interface DutyRequestState {
  request: ShownRequest;
  trace: GpsTrace | null;
  /** Whether the phone has told at least once how it records. */
  seen: boolean;
}

const UNREAD: DutyRequestState = { request: { kind: "loading" }, trace: null, seen: false };

function useDutyRequest(subject: string): DutyRequestState {
  const { phone, tracking } = useCore();
  const [state, setState] = useState(UNREAD);
  const read = useCallback<PolledRead<void>>(
    async (isCurrent) => {
      // Belongs to this one read. Once it is set, an answer that still arrives is dropped, and the
      // state set by the timer stays.
      let isLate = false;
      // Without this timer a call that never settles would leave the last answer on the screen as
      // if it still held.
      const stopWaiting = phone.clock.after(READ_MS, () => {
        isLate = true;
        if (isCurrent()) setState((before) => afterRead(before, { kind: "unavailable" }, null));
      });
      // Each call has its own fallback, so a failure of one doesn't lose the result of the other.
      // If only the trace fails, the request is still shown, with no history.
      const [request, trace] = await Promise.all([
        tracking.readDutyRequest(subject).catch(fallBackTo({ kind: "unavailable" } as const)),
        tracking.readGpsTrace(subject).catch(fallBackTo(null)),
      ]);
      // Stopped as soon as both answers are there, or the timer would later replace them with
      // "unavailable".
      stopWaiting();
      if (!isLate && isCurrent()) setState((before) => afterRead(before, request, trace));
    },
    [phone.clock, subject, tracking],
  );
  usePolling(read, READ_MS);
  // When the app's state changes, the answer on the screen may no longer hold, so it is marked at
  // once instead of at the next read.
  useEffect(() => phone.appState.onChange(() => setState(afterAbsence)), [phone.appState]);
  return state;
}

/**
 * An answer of a kind other than "unavailable" is taken over and sets `seen` for good.
 * "unavailable" is shown as it is if the phone has never answered, but as "stale" if it has. The
 * trace is replaced in both cases, so a read that times out also clears the history.
 */
function afterRead({ seen }: DutyRequestState, request: NativeDutyRequest, trace: GpsTrace | null) {
  if (request.kind !== "unavailable") return { request, trace, seen: true };
  return { request: seen ? { kind: "stale" as const } : request, trace, seen };
}

/**
 * Keeps the trace and `seen`, and replaces only the request: with "stale" after an earlier answer,
 * otherwise with "loading".
 */
function afterAbsence(before: DutyRequestState): DutyRequestState {
  return { ...before, request: { kind: before.seen ? "stale" : "loading" } };
}
