import { Linking } from "react-native";
import { ignore } from "../../../async/ignore";
import { useCore } from "../../../ui/core";

/** Opens the first link that the phone has an app for, and says whether there was one. */
export async function openFirst(links: readonly string[]): Promise<boolean> {
  for (const link of links) {
    try {
      await Linking.openURL(link);
      return true;
    } catch (error) {
      // No app opens this link, but one may open the next link.
      ignore(error);
    }
  }
  return false;
}

/**
 * Saves the departure, then opens the map: in this order, since the map takes the driver out of the app. Returns what
 * failed.
 */
export async function openStopMap(
  save: () => Promise<void>,
  open: () => Promise<boolean>,
): Promise<"save" | "map" | null> {
  try {
    await save();
  } catch (error) {
    ignore(error);
    return "save";
  }
  return (await open()) ? null : "map";
}

/** Returns a function that opens the app's own page in the phone's settings. */
export function useAppSettings(): () => void {
  const { settings } = useCore().phone;
  return () => void settings.openApp().catch(ignore);
}
