import { createContext, useContext } from "react";
import { View } from "react-native";
import { type DirectedViewProps } from "./directed-view";
import { useI18n } from "./i18n";

const Direction = createContext<"rtl" | "ltr" | null>(null);

/**
 * A view with a text direction of its own. In a browser the direction is an attribute, not a style, and a view with
 * that attribute redraws all of its content with itself, so it is left out where the surroundings have the same
 * direction.
 */
export function DirectedView({ rtl, ...props }: DirectedViewProps) {
  const { isRTL } = useI18n();
  // Unknown surroundings of a right-to-left app get the attribute, since only that reaches everything in the view.
  const surroundings = useContext(Direction) ?? (isRTL ? null : "ltr");
  const dir = (rtl ?? isRTL) ? "rtl" : "ltr";
  if (dir === surroundings) return <View {...props} />;
  const attribute = { dir };
  return (
    <Direction value={dir}>
      <View {...props} {...attribute} />
    </Direction>
  );
}
