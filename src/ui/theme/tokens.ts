import { type TextStyle } from "react-native";

export const spacing = { xs: 4, sm: 8, md: 16, lg: 24, xl: 32 } as const;
export const radius = { sm: 8, md: 12, lg: 18 } as const;
export const fontSize = { xs: 12, sm: 14, md: 16, lg: 20, xl: 30 } as const;
export const elevation = { flat: 0, card: 2, sheet: 8 } as const;

/** The least height of what can be tapped, chosen for gloves and a moving cab. */
export const minTouchTarget = 56;
export const minDriverActionTarget = 72;
/**
 * The height of a button within a row of text. With the slop around it, a finger has as much room as on other buttons.
 */
export const inlineTarget = 48;
export const inlineSlop = (minTouchTarget - inlineTarget) / 2;

/** Family names of the fonts for languages that the main font doesn't write well. */
export const scriptFonts = { ur: "NotoNaskhArabic", bn: "NotoSansBengali" } as const;

export type FontSize = keyof typeof fontSize;
export type Weight = NonNullable<TextStyle["fontWeight"]>;

export const themeModes = ["light", "oled", "grayscale"] as const;
export type ThemeMode = (typeof themeModes)[number];

/** The appearances to choose from, in the order in which they are shown. */
export const appearanceChoices = [...themeModes, "system"] as const;
export type AppearanceChoice = (typeof appearanceChoices)[number];

const light = {
  background: "#F4F6F9",
  surface: "#FFFFFF",
  subtle: "#E8EDF4",
  headerSurface: "#DCE7F6",
  successSurface: "#DDF2E4",
  warningSurface: "#FDEECB",
  dangerSurface: "#FCE3E0",
  track: "#8896A7",
  border: "#8290A1",
  text: "#101D2E",
  textMuted: "#3B485A",
  primary: "#0B478F",
  onPrimary: "#FFFFFF",
  danger: "#93140E",
  onDanger: "#FFFFFF",
  warning: "#6E4200",
  success: "#08502C",
};

export type Palette = Readonly<Record<keyof typeof light, string>>;

export const palettes: Readonly<Record<ThemeMode, Palette>> = {
  light,
  oled: {
    background: "#000000",
    surface: "#131A22",
    subtle: "#202A36",
    headerSurface: "#14273D",
    successSurface: "#0F3020",
    warningSurface: "#372A0B",
    dangerSurface: "#401916",
    track: "#3B4755",
    border: "#465362",
    text: "#F3F6FA",
    textMuted: "#B5C1CF",
    primary: "#9CC8FF",
    onPrimary: "#06244A",
    danger: "#FFB3AB",
    onDanger: "#4D0B06",
    warning: "#FFD180",
    success: "#8FE3B1",
  },
  grayscale: {
    background: "#F5F5F5",
    surface: "#FFFFFF",
    subtle: "#EBEBEB",
    headerSurface: "#E3E3E3",
    successSurface: "#EFEFEF",
    warningSurface: "#E0E0E0",
    dangerSurface: "#D1D1D1",
    track: "#CCCCCC",
    border: "#C4C4C4",
    text: "#161616",
    textMuted: "#4B4B4B",
    primary: "#2B2B2B",
    onPrimary: "#FFFFFF",
    danger: "#000000",
    onDanger: "#FFFFFF",
    warning: "#333333",
    success: "#474747",
  },
};

/** Without a choice a driver gets light, which reads best in the sun; everybody else follows the phone. */
export function resolveTheme(
  choice: AppearanceChoice | null,
  systemDark: boolean,
  driverDefault: boolean,
): ThemeMode {
  if (choice !== null && choice !== "system") return choice;
  const followsSystem = choice === "system" || !driverDefault;
  return followsSystem && systemDark ? "oled" : "light";
}
