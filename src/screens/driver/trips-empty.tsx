import { type DriverRuntime } from "../../driver/runtime";
import { EmptyState } from "../../ui/empty-state";
import { useT } from "../../ui/i18n";

interface TodayTripsEmptyProps {
  /** There is a copy of the day, and it holds no trip. */
  cached: boolean;
  refresh: DriverRuntime["refresh"];
}

export function TodayTripsEmpty({ cached, refresh }: TodayTripsEmptyProps) {
  const t = useT();
  return (
    <EmptyState
      title={t(cached ? "driver.noTrips.title" : "driver.noCache.title")}
      body={t(cached ? "driver.noTrips.body" : "driver.noCache.body")}
      action={{ title: t("driver.refresh"), onPress: () => void refresh(true) }}
    />
  );
}
