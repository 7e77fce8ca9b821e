import { type DiagnosticReason } from "@tarvo/domain/delivery/diagnostics";
import { useCore } from "../../../ui/core";
import { Button, Notice } from "../../../ui/kit";
import { useT } from "../../../ui/theme/i18n";
import { BackgroundGuide } from "./background-guide";
import { Explained } from "./explained";
import { recoveryKind } from "./recovery";

interface DutyTrackingRecoveryProps {
  reason?: DiagnosticReason;
  /** Whether tracking runs without the watchdog that would notice if it stopped. */
  degraded: boolean;
  busy: boolean;
  /** Starts tracking, or its watchdog, once more. */
  onRetry(): void;
  onAction(action: () => Promise<unknown>): void;
}

/** Says why a shift isn't tracked, with a button for what helps. */
export function DutyTrackingRecovery({
  reason,
  degraded,
  busy,
  onRetry,
  onAction,
}: DutyTrackingRecoveryProps) {
  const t = useT();
  const { phone, tracking } = useCore();
  const kind = degraded ? "watchdog" : recoveryKind(reason);
  const press = () => {
    if (kind === "location") onAction(tracking.enableTrackingServices);
    else if (kind === "app") onAction(phone.settings.openApp);
    else onRetry();
  };
  return (
    <>
      {degraded ? (
        <Explained title={t("driver.sheet.autoChecks.title")} body={t("driver.sheet.autoChecks.body")}>
          <Notice tone="danger">{t("driver.recovery.watchdog")}</Notice>
        </Explained>
      ) : (
        reason && <Notice tone="danger">{t(`driver.recovery.${reason}`)}</Notice>
      )}
      {kind === "battery" && <BackgroundGuide recovery disabled={busy} />}
      <Button
        title={t(`driver.recovery.action.${kind === "battery" ? "restart" : kind}`)}
        disabled={busy}
        onPress={press}
      />
    </>
  );
}
