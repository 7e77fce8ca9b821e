import { useFocusEffect, useNavigation } from "expo-router";
import { useCallback, useEffect, useMemo, useSyncExternalStore } from "react";
import { useCore } from "../../../ui/core";
import { createSaveGuard } from "./save-guard";

/** Saves the closing of a stop, delivered or failed, once, for as long as the driver stays on the screen. */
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
      // Told before the screen goes, while a save might still take it for shown.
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
