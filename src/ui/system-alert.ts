import { Alert } from "react-native";

/** A message of the phone's own, over whatever shows. */
export function systemAlert(title: string, message?: string): void {
  Alert.alert(title, message);
}
