import { View } from "react-native";
import { type DirectedViewProps } from "./directed-view";
import { useI18n } from "./i18n";

/** A browser knows the direction as an attribute, not as a style. */
export function DirectedView({ rtl, ...props }: DirectedViewProps) {
  const { isRTL } = useI18n();
  const direction = { dir: (rtl ?? isRTL) ? "rtl" : "ltr" };
  return <View {...props} {...direction} />;
}
