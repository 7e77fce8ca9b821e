import { createContext, useContext } from "react";
import { View } from "react-native";
import { type DirectedViewProps } from "./directed-view";
import { useI18n } from "./i18n";

const Direction = createContext<"rtl" | "ltr" | null>(null);

/**
 * A browser knows the direction as an attribute, not as a style. A view with that attribute redraws all that is in it
 * whenever it is drawn itself: so there is none where the surroundings read the same way.
 */
export function DirectedView({ rtl, ...props }: DirectedViewProps) {
  const { isRTL } = useI18n();
  // From right to left only an attribute tells it to everything in the view.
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
