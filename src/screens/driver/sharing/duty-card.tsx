import { type TrackedTrip } from "../../../tracking/base/grant";
import { useT } from "../../../ui/i18n";
import { Card, T } from "../../../ui/kit";
import { type DutySummary } from "../trip-progress";

interface DutyCardProps {
  subject: string;
  trip?: TrackedTrip;
  onDutyChange?(summary: DutySummary): void;
}

/** A driver's shift: starts and ends it, and helps when it is not tracked. */
export function DutyCard(_props: DutyCardProps) {
  const t = useT();
  return (
    <Card>
      <T heading size="lg" weight="700">
        {t("driver.duty.title")}
      </T>
    </Card>
  );
}
