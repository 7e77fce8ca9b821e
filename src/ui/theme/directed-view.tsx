import { View, type ViewProps } from "react-native";
import { useI18n } from "./i18n";

export interface DirectedViewProps extends ViewProps {
  /** For a page in a language of its own; otherwise the app's direction holds. */
  rtl?: boolean;
}

/** Lays out what is in it in the reading direction. Each screen and each modal needs one. */
export function DirectedView({ style, rtl, ...props }: DirectedViewProps) {
  const { isRTL } = useI18n();
  return <View {...props} style={[{ direction: (rtl ?? isRTL) ? "rtl" : "ltr" }, style]} />;
}
