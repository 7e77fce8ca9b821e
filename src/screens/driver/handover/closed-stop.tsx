import { type StopStatus } from "@tarvo/domain/delivery/vocabulary";
import { DriverScreen } from "../../../ui/frame/driver-screen";
import { LargeButton } from "../../../ui/kit";
import { useT } from "../../../ui/theme/i18n";
import { goBack, goHome } from "../navigation";

/** Shown in place of a handover form once its stop is closed. */
export function ClosedStop({ status, backLabel }: { status: StopStatus; backLabel: string }) {
  const t = useT();
  return (
    <DriverScreen title={t(`driver.stopStatus.${status}`)} backLabel={backLabel} onBack={goBack}>
      <LargeButton title={t("driver.done")} onPress={goHome} />
    </DriverScreen>
  );
}
