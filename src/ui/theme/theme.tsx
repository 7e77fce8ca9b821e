import { StatusBar } from "expo-status-bar";
import { createContext, type ReactNode, useContext, useMemo } from "react";
import { useColorScheme } from "react-native";
import { ignore } from "../../async/ignore";
import { type Preferences, useStoredChoice } from "./stored-choice";
import {
  type AppearanceChoice,
  appearanceChoices,
  type Palette,
  palettes,
  resolveTheme,
  type ThemeMode,
} from "./tokens";

interface Appearance {
  mode: ThemeMode;
  /** The appearance that the picker shows as selected. */
  choice: AppearanceChoice;
  select(choice: AppearanceChoice): void;
}

const AppearanceContext = createContext<Appearance | null>(null);

export function useAppearance(): Appearance {
  const appearance = useContext(AppearanceContext);
  if (!appearance) throw new Error("useAppearance requires ThemeProvider");
  return appearance;
}

/** The colours of the appearance in force. */
export function useTheme(): Palette {
  return palettes[useAppearance().mode];
}

interface ThemeProviderProps {
  preferences: Preferences;
  /** Whether the user is a driver, for whom the app is light unless he chooses otherwise. */
  driverDefault?: boolean;
  children: ReactNode;
}

export function ThemeProvider({ preferences, driverDefault = false, children }: ThemeProviderProps) {
  const { choice, choose } = useStoredChoice(preferences, "theme", parseChoice);
  const mode = resolveTheme(choice, useColorScheme() === "dark", driverDefault);

  const appearance = useMemo<Appearance>(
    () => ({
      mode,
      choice: choice ?? (driverDefault ? "light" : "system"),
      // If the choice can't be stored, it still applies until the app ends.
      select: (next) => void choose(next).catch(ignore),
    }),
    [mode, choice, driverDefault, choose],
  );
  return (
    <AppearanceContext.Provider value={appearance}>
      <StatusBar style={mode === "oled" ? "light" : "dark"} />
      {children}
    </AppearanceContext.Provider>
  );
}

function parseChoice(stored: string | null): AppearanceChoice | null {
  return appearanceChoices.find((choice) => choice === stored) ?? null;
}
