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
      // The next one may open.
      ignore(error);
    }
  }
  return false;
}

/** Saves first: the driver leaves the app for the map. Gives what failed. */
export async function openStopMap(
  save: (() => Promise<void>) | null,
  open: () => Promise<boolean>,
): Promise<"save" | "map" | null> {
  try {
    await save?.();
  } catch (error) {
    ignore(error);
    return "save";
  }
  return (await open()) ? null : "map";
}

/** Leads to the app's own page in the phone's settings. */
export function useAppSettings(): () => void {
  const { settings } = useCore().phone;
  return () => void settings.openApp().catch(ignore);
}
