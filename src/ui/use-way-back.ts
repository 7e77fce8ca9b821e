import { useFocusEffect } from "expo-router";
import { useCallback } from "react";
import { BackHandler, Platform } from "react-native";

/** Lets Android's way back do this while the page is in front, where it would otherwise close the page or the app. */
export function useWayBack(goBack: () => void): void {
  const listen = useCallback(() => {
    if (Platform.OS === "web") return;
    const listener = BackHandler.addEventListener("hardwareBackPress", () => {
      goBack();
      return true;
    });
    return () => listener.remove();
  }, [goBack]);
  useFocusEffect(listen);
}
