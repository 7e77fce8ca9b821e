import { AdaptedText } from "../../../ui/kit";
import { useT } from "../../../ui/theme/i18n";
import { DispatchButton, EmergencyButtons, useDispatchCalls } from "../dispatch/dispatch-calls";

/** The buttons with which a driver calls for help after a crash. */
export function CrashCalls({ subject, trip }: { subject: string; trip: string }) {
  const t = useT();
  const calls = useDispatchCalls(subject, trip, null);
  return (
    <>
      <EmergencyButtons {...calls} />
      <AdaptedText size="sm">{t("driver.safety.emergencyRegions")}</AdaptedText>
      <DispatchButton {...calls} />
    </>
  );
}
