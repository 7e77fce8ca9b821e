import { AppState } from "react-native";

export interface AppStatePort {
  /** The app is in front and takes touches. */
  isActive(): boolean;
  onChange(listener: (active: boolean) => void): () => void;
}

export const appState: AppStatePort = {
  isActive: () => AppState.currentState === "active",
  onChange: (listener) => {
    const subscription = AppState.addEventListener("change", (state) => listener(state === "active"));
    return () => subscription.remove();
  },
};
