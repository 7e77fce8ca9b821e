import { View, type ViewProps } from "react-native";
import { useI18n } from "./i18n";

/** A browser knows the direction as an attribute, not as a style. */
export function DirectedView(props: ViewProps) {
  const { isRTL } = useI18n();
  const direction = { dir: isRTL ? "rtl" : "ltr" };
  return <View {...props} {...direction} />;
}
