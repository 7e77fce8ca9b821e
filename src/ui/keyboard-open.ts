import { useEffect, useState } from "react";
import { Keyboard } from "react-native";

/**
 * Whether the phone's keyboard covers a part of the screen. Each page begins with the keyboard closed, since React
 * Native still takes it for open when Android has closed it together with the app's screen.
 */
export function useKeyboardOpen(): boolean {
  const [open, setOpen] = useState(false);
  useEffect(() => {
    const shown = Keyboard.addListener("keyboardDidShow", () => setOpen(true));
    const hidden = Keyboard.addListener("keyboardDidHide", () => setOpen(false));
    return () => {
      shown.remove();
      hidden.remove();
    };
  }, []);
  return open;
}
