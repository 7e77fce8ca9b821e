import { type TrackedTrip } from "../../../tracking/base/grant";
import { useT } from "../../../ui/i18n";
import { Card, T } from "../../../ui/kit";

/** Shares the position for one trip, if the driver wants to. */
export function TrackingCard(_props: { trip: TrackedTrip }) {
  const t = useT();
  return (
    <Card>
      <T heading size="lg" weight="700">
        {t("driver.tracking.title")}
      </T>
    </Card>
  );
}
