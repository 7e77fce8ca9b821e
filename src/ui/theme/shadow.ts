import { Platform, type ViewStyle } from "react-native";
import { elevation } from "./tokens";

/** Android draws a shadow from the elevation, browsers from the shadow itself. */
const raise = (level: number, boxShadow: string): ViewStyle =>
  Platform.OS === "web" ? { boxShadow } : { elevation: level };

export const cardShadow = raise(elevation.card, "0 1px 4px rgba(0, 0, 0, 0.14)");
/** The shadow of a sheet at the bottom of the screen, cast upwards. */
export const sheetShadow = raise(elevation.sheet, "0 -2px 12px rgba(0, 0, 0, 0.12)");
