import { type TripDetail } from "@tarvo/domain/delivery/trips";
import { useNavigation } from "expo-router";
import { useState } from "react";
import { ignore } from "../../../async/ignore";
import { parseOdometer } from "../../../driver/odometer";
import { type DriverRuntime } from "../../../driver/runtime";
import { finishEvents } from "../../../driver/steps";
import { type TranslationKey } from "../../../i18n/en";
import { useBusy } from "../../../ui/busy";
import { useCore } from "../../../ui/core";
import { savedStateFeedback } from "../feedback";
import { useLocate } from "../location/use-locate";
import { goHome } from "../navigation";

const LOCATE_MS = 3_000;

/** Ends a trip on the phone; the server learns of it as soon as there is a network. */
export function useFinishTrip({ enqueue, newId }: DriverRuntime, trip: TripDetail) {
  const { clock, notifications } = useCore().phone;
  const navigation = useNavigation();
  const gps = useLocate();
  const { busy, run } = useBusy();
  const [message, setMessage] = useState<TranslationKey | null>(null);

  const finish = (odometer: string) =>
    run(async () => {
      setMessage(null);
      const fix = await gps.locate(LOCATE_MS);
      const end = { trip, odometer: parseOdometer(odometer), fix, now: clock.now(), newId };
      try {
        await enqueue({ events: finishEvents(end).map((body) => ({ body, holdUntil: null })) });
      } catch (error) {
        ignore(error);
        setMessage("driver.saveFailed");
        return;
      }
      savedStateFeedback(notifications);
      if (navigation.isFocused()) goHome();
    });
  return { busy, gps, message, finish };
}
