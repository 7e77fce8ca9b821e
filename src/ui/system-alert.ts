import { Alert } from "react-native";

/** Shows a message in the phone's own window, over whatever is on the screen. */
export function systemAlert(title: string, message?: string): void {
  Alert.alert(title, message);
}
