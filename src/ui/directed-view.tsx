import { View, type ViewProps } from "react-native";
import { useI18n } from "./i18n";

/** Lays out what is in it in the reading direction. Each screen and each modal needs one. */
export function DirectedView({ style, ...props }: ViewProps) {
  const { isRTL } = useI18n();
  return <View {...props} style={[{ direction: isRTL ? "rtl" : "ltr" }, style]} />;
}
