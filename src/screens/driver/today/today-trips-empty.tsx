import { type DriverRuntime } from "../../../driver/runtime";
import { useBusy } from "../../../ui/busy";
import { EmptyState } from "../../../ui/kit";
import { useT } from "../../../ui/theme/i18n";

interface TodayTripsEmptyProps {
  /** There is a copy of the day, and it holds no trip. */
  cached: boolean;
  refresh: DriverRuntime["refresh"];
}

export function TodayTripsEmpty({ cached, refresh }: TodayTripsEmptyProps) {
  const t = useT();
  const { busy, run } = useBusy();
  // Often the day is as empty as before; only this shows that it was asked for.
  const title = t(busy ? "common.loading" : "driver.refresh");
  return (
    <EmptyState
      title={t(cached ? "driver.noTrips.title" : "driver.noCache.title")}
      body={t(cached ? "driver.noTrips.body" : "driver.noCache.body")}
      action={{ title, onPress: () => void run(() => refresh(true)) }}
    />
  );
}
