import { type TripEvent } from "@tarvo/domain/delivery/events";
import { type TripDetail } from "@tarvo/domain/delivery/trips";
import { useMemo, useState } from "react";
import { firstHomeDay, selectedHomeDay, viewTrips } from "../../../driver/days";
import { activeTrip } from "../../../driver/trips";
import { type DriverSnapshot } from "../../../driver/types";
import { shiftDate } from "../../../i18n/saudi-time";
import { useCore } from "../../../ui/core";

const NO_TRIPS: readonly TripDetail[] = [];

/**
 * The day and the trip on show. The driver's choice counts until midnight, and longer while the trip that he chose is
 * under way.
 */
export function useHomeDay({ today, days }: DriverSnapshot, events: readonly TripEvent[]) {
  const { clock } = useCore().phone;
  const [choice, setChoice] = useState(() => firstHomeDay(today, days, events));
  const [tripId, setTripId] = useState<string | null>(null);
  const dates = [shiftDate(today, -1), today, shiftDate(today, 1)] as const;

  const chosenDay = days[choice.date];
  const chosenTrips = useMemo(() => viewTrips(chosenDay, events), [chosenDay, events]);
  const date = selectedHomeDay({
    today,
    days: dates,
    choice,
    trips: chosenTrips,
    tripId,
    now: clock.now(),
  });
  const chooseDay = (chosen: string) => {
    setChoice({ date: chosen, on: today });
    setTripId(null);
  };
  // Forgets a choice that midnight has ended, since it must not come back.
  if (choice.on !== today && date === today) setChoice({ date: today, on: today });

  const day = days[date];
  const trips = useMemo(() => viewTrips(day, events) ?? NO_TRIPS, [day, events]);
  const trip = trips.find(({ id }) => id === tripId) ?? activeTrip(trips);
  return { dates, date, day, trips, trip, chooseDay, chooseTrip: setTripId };
}

export type HomeDay = ReturnType<typeof useHomeDay>;
