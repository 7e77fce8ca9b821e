import { type ReactNode } from "react";
import { useWindowDimensions, View } from "react-native";
import { layout } from "../../../ui/kit";

/** What the texts need beside the button, with letters of normal size. */
const TEXTS_MIN_WIDTH = 150;

/** Texts with a button beside them, or below them where large letters leave no room for both. */
export function TextsBesideButton({ children, button }: { children: ReactNode; button: ReactNode }) {
  const { fontScale } = useWindowDimensions();
  return (
    <View style={layout.wrap}>
      <View style={[layout.rest, { flexBasis: TEXTS_MIN_WIDTH * fontScale }]}>{children}</View>
      {button}
    </View>
  );
}
