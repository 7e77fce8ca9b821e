/*
 * Turns the reason for an interruption, or a missing watchdog, into a notice and a button. The
 * kind of recovery is chosen here, but the caller carries it out in `onRecover`.
 */
import { type DiagnosticReason } from "@tarvo/domain/delivery/diagnostics";
import { Button, Notice } from "../../../ui/kit";
import { useT } from "../../../ui/theme/i18n";
import { BackgroundGuide } from "./background-guide";
import { Explained } from "./explained";
import { type RecoveryKind, recoveryKind } from "./recovery";

interface DutyTrackingRecoveryProps {
  reason?: DiagnosticReason;
  /** Whether tracking runs without the watchdog that would notice if it stopped. */
  degraded: boolean;
  busy: boolean;
  onRecover(kind: RecoveryKind): void;
}

/** Says why a shift isn't tracked, with a button for what helps. */
export function DutyTrackingRecovery({ reason, degraded, busy, onRecover }: DutyTrackingRecoveryProps) {
  const t = useT();
  // A missing watchdog takes precedence over any reason: the button has the "watchdog" label but
  // asks for a "restart". If there is neither a watchdog problem nor a reason, the notice is left
  // out and the button remains.
  const kind = degraded ? "restart" : recoveryKind(reason);
  return (
    <>
      {degraded ? (
        <Explained title={t("driver.sheet.autoChecks.title")} body={t("driver.sheet.autoChecks.body")}>
          <Notice tone="danger">{t("driver.recovery.watchdog")}</Notice>
        </Explained>
      ) : (
        reason && <Notice tone="danger">{t(`driver.recovery.${reason}`)}</Notice>
      )}
      {!degraded && reason === "background_restricted" && <BackgroundGuide recovery disabled={busy} />}
      <Button
        title={t(`driver.recovery.action.${degraded ? "watchdog" : kind}`)}
        disabled={busy}
        onPress={() => onRecover(kind)}
      />
    </>
  );
}
