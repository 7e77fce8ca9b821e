import { useEffect, useState } from "react";
import { type TranslationKey } from "../../../i18n/en";
import { useCore } from "../../../ui/core";
import { IconChip } from "../../../ui/kit";
import { useT } from "../../../ui/theme/i18n";

/** The state of a driver's shift; false if he doesn't share by duty, null while the state is unknown. */
export type DutySummary =
  | false
  | null
  | Extract<
      TranslationKey,
      "driver.duty.on" | "driver.duty.trackingOff" | "driver.duty.off" | "driver.summary.dutyUnknown"
    >;

const CHECKING_MS = 8_000;

export function DutySummaryChip({ status }: { status: DutySummary }) {
  const t = useT();
  if (status === false) return null;
  if (status === null) return <CheckingChip />;
  const icon =
    status === "driver.duty.on" ? "check" : status === "driver.duty.trackingOff" ? "exclamation" : "ring";
  return <IconChip icon={icon} label={t(status)} />;
}

/** Says that the shift's state is being looked up, and after a while that it is unknown. */
function CheckingChip() {
  const t = useT();
  const { clock } = useCore().phone;
  const [waited, setWaited] = useState(false);
  useEffect(() => clock.after(CHECKING_MS, () => setWaited(true)), [clock]);
  return waited ? (
    <IconChip label={t("driver.summary.dutyUnknown")} icon="?" />
  ) : (
    <IconChip label={t("driver.summary.dutyChecking")} icon="…" />
  );
}
