import { type DriverRuntime } from "../../../driver/runtime";
import { useBusy } from "../../../ui/busy";
import { EmptyState } from "../../../ui/kit";
import { useT } from "../../../ui/theme/i18n";

interface TodayTripsEmptyProps {
  /** Whether the phone has a copy of the day; then the day has no trip. */
  cached: boolean;
  refresh: DriverRuntime["refresh"];
}

export function TodayTripsEmpty({ cached, refresh }: TodayTripsEmptyProps) {
  const t = useT();
  const { busy, run } = useBusy();
  // Only the button's title shows that the day is being loaded, since the day often stays as empty as before.
  const title = t(busy ? "common.loading" : "driver.refresh");
  return (
    <EmptyState
      title={t(cached ? "driver.noTrips.title" : "driver.noCache.title")}
      body={t(cached ? "driver.noTrips.body" : "driver.noCache.body")}
      action={{ title, onPress: () => void run(() => refresh(true)) }}
    />
  );
}
