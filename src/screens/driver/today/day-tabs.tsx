/*
 * Turns the dates of the home day into tabs for `TabList`, notes a trip under way on a date other
 * than today, and hands a pressed date back to `home.chooseDay`.
 */
import { type TripEvent } from "@tarvo/domain/delivery/events";
import { useMemo } from "react";
import { useWindowDimensions } from "react-native";
import { hasMovingTrip } from "../../../driver/days";
import { type DriverSnapshot } from "../../../driver/types";
import { useT } from "../../../ui/theme/i18n";
import { TabList } from "./tab-list";
import { type HomeDay } from "./use-home-day";

const NAMES = ["driver.day.yesterday", "driver.day.today", "driver.day.tomorrow"] as const;
/** The narrowest page on which the three days fit into one row, with letters of normal size. */
const ROW_MIN_WIDTH = 270;

interface DayTabsProps {
  state: DriverSnapshot;
  events: readonly TripEvent[];
  home: HomeDay;
}

export function DayTabs({ state, events, home }: DayTabsProps) {
  const { today, days } = state;
  const t = useT();
  const { width, fontScale } = useWindowDimensions();
  const moving = useMemo(
    () => Object.keys(days).filter((date) => hasMovingTrip(days[date], events)),
    [days, events],
  );
  // The label goes by position, so the dates must come in the order of `NAMES`; a fourth one would
  // read as today.
  const tabs = home.dates.map((date, index) => ({
    key: date,
    label: t(NAMES[index] ?? "driver.day.today"),
    note: date !== today && moving.includes(date) && t("driver.tripStatus.in_progress"),
  }));
  // Large letters count as a narrower page: 360 wide at a font scale of 1.5 gives 240, below 270,
  // so the tabs are stacked.
  return (
    <TabList
      tabs={tabs}
      selected={home.date}
      onSelect={home.chooseDay}
      arrangement={width / fontScale < ROW_MIN_WIDTH ? "stack" : "row"}
    />
  );
}
