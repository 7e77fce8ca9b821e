import { useSyncExternalStore } from "react";
import { Keyboard } from "react-native";

/** Whether the phone's keyboard covers a part of the screen. */
export function useKeyboardOpen(): boolean {
  return useSyncExternalStore(subscribe, isOpen, isOpen);
}

const isOpen = () => Keyboard.isVisible();

function subscribe(listener: () => void): () => void {
  const shown = Keyboard.addListener("keyboardDidShow", listener);
  const hidden = Keyboard.addListener("keyboardDidHide", listener);
  return () => {
    shown.remove();
    hidden.remove();
  };
}
