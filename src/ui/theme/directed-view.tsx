import { View, type ViewProps } from "react-native";
import { useI18n } from "./i18n";

export interface DirectedViewProps extends ViewProps {
  /** Set for a page in a language of its own; otherwise the app's direction holds. */
  rtl?: boolean;
}

/** Lays out its content in the reading direction. Each screen and each modal needs such a view. */
export function DirectedView({ style, rtl, ...props }: DirectedViewProps) {
  const { isRTL } = useI18n();
  return <View {...props} style={[{ direction: (rtl ?? isRTL) ? "rtl" : "ltr" }, style]} />;
}
