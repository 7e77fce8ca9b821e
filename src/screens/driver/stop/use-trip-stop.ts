import { type TripDetail, type TripStop } from "@tarvo/domain/delivery/trips";
import { useState } from "react";
import { type DriverRuntime } from "../../../driver/runtime";
import { type TranslationKey } from "../../../i18n/en";
import { openDriver } from "../navigation";
import { useStopActions } from "./use-stop-actions";

const FAILURES = { save: "driver.saveFailed", map: "driver.stop.mapFailed" } as const;

/** The buttons of one stop of a trip, and the screen's last error, which the next button clears. */
export function useTripStop(
  runtime: DriverRuntime,
  trip: Pick<TripDetail, "id" | "status">,
  stop: TripStop | null,
) {
  const [message, setMessage] = useState<TranslationKey | null>(null);
  const handOver =
    (mode: "deliver" | "fail") =>
    ({ id }: TripStop) =>
      openDriver("handover", { trip: trip.id, stop: id, mode });
  const buttons = useStopActions({
    runtime,
    trip,
    stop,
    onDeliver: handOver("deliver"),
    onFail: handOver("fail"),
    onStart: () => setMessage(null),
    onError: (kind) => setMessage(FAILURES[kind]),
  });
  return { ...buttons, message, setMessage };
}
