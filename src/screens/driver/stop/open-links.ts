import { Linking } from "react-native";
import { ignore } from "../../../async/ignore";
import { phone } from "../../../device/phone";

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

/** The app's own page in the phone's settings. */
export function openSettings(): void {
  phone.settings.openApp().catch(ignore);
}
