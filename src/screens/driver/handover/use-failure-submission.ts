import { useFocusEffect, useNavigation } from "expo-router";
import { useCallback, useEffect, useMemo, useSyncExternalStore } from "react";
import { useCore } from "../../../ui/core";
import { createSaveGuard } from "./save-guard";

/**
 * Saves the closing of a stop once, delivered or failed, unless the driver leaves the screen before anything is stored.
 */
export function useFailureSubmission(subject: string, tripId: string, stopId: string) {
  const { savesInFlight } = useCore().driver;
  const navigation = useNavigation();
  const guard = useMemo(
    () =>
      createSaveGuard(JSON.stringify([subject, tripId, stopId]), savesInFlight, () => navigation.isFocused()),
    [savesInFlight, subject, tripId, stopId, navigation],
  );

  useFocusEffect(useCallback(() => guard.leave, [guard]));
  useEffect(
    () =>
      // The guard learns that the driver leaves before the screen is gone, since a save that ends in between would take
      // the driver for present.
      navigation.addListener("beforeRemove", () => {
        if (guard.phase() === "saving") guard.leave();
      }),
    [navigation, guard],
  );

  return {
    phase: useSyncExternalStore(guard.subscribe, guard.phase, guard.phase),
    busy: useSyncExternalStore(guard.subscribe, guard.isBusy, guard.isBusy),
    submit: guard.submit,
  };
}
